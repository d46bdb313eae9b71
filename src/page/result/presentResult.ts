// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from '../pageState';

export function presentResult(page: BattlePage): void {}
