// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../../page/pageState';

export function drawMarch(page: BattlePage, now: number): void {}
