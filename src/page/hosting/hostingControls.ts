// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

/** Makes the scheduler and draws the lists. */
export function mountHosting(page: BattlePage): void {}

/** The buttons of the host menu, the lists and the kept battle. */
export function wireHosting(page: BattlePage): void {}

export function allHosts(page: BattlePage): void {}
