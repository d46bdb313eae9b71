// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { OrderPlacement } from './orderPlacement';

export function retainMobileFacing(overlay: OrderPlacement, clock?: () => number): void {}
