// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

/** Refreshes the readouts, and presents a new result. */
export function updateUI(page: BattlePage): void {}
