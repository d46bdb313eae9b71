// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Wreck } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function drawWreck(page: BattlePage, wreck: Wreck): void {}
