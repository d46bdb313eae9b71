// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function fullyVisible(page: BattlePage): boolean {
  return true;
}

export function revealMarkers(page: BattlePage): void {}

export function markerOpacity(page: BattlePage, now?: number): number {
  return 1;
}
