// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor } from '../../battle/state/battleTypes';
import type { BattlePage } from '../../page/pageState';

export function drawActor(page: BattlePage, actor: Actor): void {}
