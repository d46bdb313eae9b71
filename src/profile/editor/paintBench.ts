import type { PersonalPaint } from '../../records/battleTypes';

/** The paint on which the player works; nothing of it is saved yet. */
export interface PaintBench {
  readonly paint: PersonalPaint;
  /** Whatever shows something of the paint. */
  readonly followers: (() => void)[];
}

const scheduled = new WeakSet<PaintBench>();

/** Sliders report more often than the screen shows a picture: all is drawn once for each. */
export function showChange(bench: PaintBench): void {
  if (scheduled.has(bench)) return;
  scheduled.add(bench);
  requestAnimationFrame(() => {
    scheduled.delete(bench);
    for (const follow of bench.followers) follow();
  });
}
