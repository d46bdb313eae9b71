// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

import type { BattlePage } from '../../page/pageState';
import type { MarkerKind } from '../markers/mapMarkers';
import type { MarkerDraft } from './signalState';

/** The marker layer, the bar with its buttons and swatches, the draft point and the cancel button. */
export function mountMarkerBar(page: BattlePage): void {}

export function chooseMarker(page: BattlePage, kind: MarkerKind): void {}

export function submitMarker(page: BattlePage, draft: MarkerDraft): void {}

export function updateMarkerPoint(page: BattlePage): void {}

export function endMarkerPlacement(page: BattlePage): void {}
