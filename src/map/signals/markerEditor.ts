// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from './signalState';

export function canEditMapSignals(page: BattlePage): boolean {
  return false;
}

export function ownMarkerAt(page: BattlePage, point: Point): MarkerEntry | null {
  return null;
}

export function editMapSignal(page: BattlePage, entry: MarkerEntry, point: Point): void {}

export function positionMarkerEditor(page: BattlePage, entry: MarkerEntry, point: Point): void {}

export function hideMarkerEditor(page: BattlePage): void {}

export function scheduleMarkerEditorFade(page: BattlePage, entry: MarkerEntry): void {}
