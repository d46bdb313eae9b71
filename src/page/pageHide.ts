// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

export function onPageHide(page: BattlePage): void {}

/** After a return from the browser's page cache. */
export function onPageShow(page: BattlePage, event: PageTransitionEvent): void {}
