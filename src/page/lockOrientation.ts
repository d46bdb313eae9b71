type Orientation = 'landscape' | 'portrait';
type LockableOrientation = ScreenOrientation & { lock?(orientation: Orientation): Promise<void> };

/** Turns the screen, where the browser can and the page may. */
export async function lockOrientation(orientation: Orientation): Promise<void> {
  try {
    await (screen.orientation as LockableOrientation | undefined)?.lock?.(orientation);
  } catch {
    // Refused: the player turns his hand.
  }
}
