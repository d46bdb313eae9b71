/** Ends something once: the first reason counts, and whoever listens hears of it after everything is let go. */
export function closeOnce(
  release: (reason: string) => void,
  closed?: (reason: string) => void,
): { readonly isClosed: boolean; close(reason: string): void } {
  let isClosed = false;
  return {
    get isClosed() {
      return isClosed;
    },
    close(reason) {
      if (isClosed) return;
      isClosed = true;
      release(reason);
      try {
        closed?.(reason);
      } catch (error) {
        // It is closed all the same.
        console.error(error);
      }
    },
  };
}
