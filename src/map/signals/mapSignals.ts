// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { BattlePage } from '../../page/pageState';
import type { MapMarker } from '../markers/mapMarkers';
import type { MarkerEntry, MarkerRecord } from './signalState';

export function mapSignal(page: BattlePage, data: MarkerRecord): void {}

export function removeMapSignal(page: BattlePage, key: string): boolean {
  return false;
}

export function clearMapSignals(page: BattlePage): void {}

export function updateSignalGeometry(
  page: BattlePage,
  entry: MarkerEntry,
  values: Partial<MapMarker>,
): void {}
