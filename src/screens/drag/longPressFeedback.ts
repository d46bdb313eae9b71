/** ms */
const PULSE = 20;

/** The player feels that his long press has taken hold of something. */
export function longPressFeedback(): void {
  try {
    const host = globalThis.OrvaneAndroid;
    if (host?.longPressFeedback) host.longPressFeedback();
    else navigator.vibrate?.(PULSE);
  } catch {
    // It is felt or not; the drag goes on.
  }
}
