// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Point } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function cameraInput(page: BattlePage, kind: 'map' | 'zoom' | 'gesture' | 'formation' = 'map'): void {}

export function interruptOpening(page: BattlePage): void {}

export function setZoom(page: BattlePage, value: number, anchor?: Point, entry = false): void {}

export function focusSelected(page: BattlePage): void {}

export function toggleMapMode(page: BattlePage): void {}
