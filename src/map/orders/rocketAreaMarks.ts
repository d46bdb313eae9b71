// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function showRocketArea(page: BattlePage, id: string, point: Point, number: number): void {}

export function rocketMarkerOpacity(page: BattlePage, id: string): number {
  return 0;
}

export function rocketMarkerStamp(page: BattlePage, id: string): number {
  return 0;
}

export function clearFireMarks(page: BattlePage): void {}
