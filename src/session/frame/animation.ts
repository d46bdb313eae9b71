import { rocketMarkerOpacity } from '../../map/orders/rocketAreaMarks';
import { markerOpacity } from '../../page/fullView';
import type { BattlePage } from '../../page/pageState';

/** Page ms for which a mark moves after it was placed, or after its last point. */
const NEW_MARK = 3000;
const COMPLETED_MARK = 1000;

/** Whether the next frame will look different from this one. */
export function isAnimating(page: BattlePage, now: number): boolean {
  const { state, camera, paused } = page;
  return (
    (!paused && (state.phase === 'running' || Boolean(state.localSession && state.networkOpening))) ||
    page.stroke !== null ||
    camera.tapAnimation !== null ||
    page.orderPlacement.draft !== null ||
    page.pointers.size > 0 ||
    (page.badgeOrderSelected && now < page.badgeChoicesUntil) ||
    (camera.is3D && page.scene?.cloudAnimating === true) ||
    markerOpacity(page, now) > 0 ||
    hasMovingMarks(page, now)
  );
}

function hasMovingMarks(page: BattlePage, now: number): boolean {
  for (const { completedAt } of page.fireNumberMarks.values()) {
    if (completedAt && now - completedAt < COMPLETED_MARK) return true;
  }
  for (const [id, mark] of page.rocketMarkers) {
    if ((mark.completedAt || now - mark.at < NEW_MARK) && rocketMarkerOpacity(page, id) > 0) return true;
  }
  return false;
}
