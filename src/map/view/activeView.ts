// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

/** Keeps the drawing in step when the camera goes from the flat map to the 3D view or back. */
export function syncActiveView(page: BattlePage): void {}
