const NAME = 'orvane-recording ';

/** Tells the other pages of this device that somebody records it, until the answer is called or this page is gone. */
export function hold(id: string): () => void {
  let release = () => {};
  const recorded = new Promise<void>((done) => {
    release = done;
  });
  // Where a browser has no locks, or refuses them, the others take the recording for ended.
  globalThis.navigator?.locks?.request(NAME + id, () => recorded).catch(() => {});
  return release;
}

/** The recordings that some page of this device is still writing. */
export async function heldIds(): Promise<string[]> {
  const locks = await globalThis.navigator?.locks?.query().catch(() => null);
  return (locks?.held ?? []).flatMap(({ name }) => (name?.startsWith(NAME) ? name.slice(NAME.length) : []));
}
