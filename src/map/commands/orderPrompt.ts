// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function updateInput(page: BattlePage): void {}

export function syncMobileAiming(page: BattlePage): void {}

/** The body's `fireAim` mark, which the prompt and the HUD pass keep in step. */
export function markFireAim(page: BattlePage): void {}
