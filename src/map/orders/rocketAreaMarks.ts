import { ROCKET_RADIUS } from '../../battle/state/battleTables';
import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { fireAreaFrame } from '../../page/presentation/fireAreaMarks';
import type { Point } from '../../records/battleTypes';

/** Marks where a launcher will fire. `number` counts the launchers of its batch that still wait, itself included. */
export function showRocketArea(page: BattlePage, id: string, { x, y }: Point, number: number): void {
  const point = { x, y, radius: ROCKET_RADIUS };
  page.rocketMarkers.set(id, { point, number, at: performance.now(), completedAt: null });
  if (number === 1) completeRocketMarks(page);
  wake(page);
}

/** No launcher of the batch waits any longer: the open marks flash and fade. */
export function completeRocketMarks(page: BattlePage): void {
  for (const mark of page.rocketMarkers.values()) mark.completedAt ??= performance.now();
}

export function rocketMarkerOpacity(page: BattlePage, id: string): number {
  const mark = page.rocketMarkers.get(id);
  return mark ? fireAreaFrame(mark, 'rocket', performance.now()).alpha : 0;
}

/** Changes whenever the mark looks different. */
export function rocketMarkerStamp(page: BattlePage, id: string): number {
  const mark = page.rocketMarkers.get(id);
  if (!mark) return 0;
  const { alpha, flash, numberAlpha } = fireAreaFrame(mark, 'rocket', performance.now());
  return Math.round(alpha * 32) + 33 * Math.round(flash * 32) + 1089 * numberAlpha;
}

/** Forgets the marks of another battle. */
export function clearFireMarks(page: BattlePage): void {
  page.fireNumberMarks.clear();
  page.rocketMarkers.clear();
}
