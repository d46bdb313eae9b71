// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { OrderPlacement } from './orderPlacement';

export function shrinkPlacementDots(overlay: OrderPlacement): void {}

export function restorePlacementControls(overlay: OrderPlacement, clock?: () => number): void {}
