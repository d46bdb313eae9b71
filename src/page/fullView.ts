import type { BattlePage } from './pageState';
import { fogMask } from './presentation/fogViews';

const SHOWN_MS = 3000;
const FADE_MS = 800;

/** Whether the player sees the whole field: before the fight, in its first seconds, and once it is decided. */
export function fullyVisible(page: BattlePage): boolean {
  const { state } = page;
  if (state.isReplay) return fogMask(state) === 0;
  return (
    Boolean(state.network?.spectator || state.result) ||
    state.finale?.reason === 'barracks_destroyed' ||
    state.phase === 'deployment' ||
    state.phase === 'targeting' ||
    state.elapsed < 5
  );
}

/** Shows the annotations of the map in full; they fade after a while. */
export function revealMarkers(page: BattlePage): void {
  page.markerShownAt = performance.now();
}

export function markerOpacity(page: BattlePage, now = performance.now()): number {
  return Math.min(1, Math.max(0, 1 - (now - page.markerShownAt - SHOWN_MS) / FADE_MS));
}
