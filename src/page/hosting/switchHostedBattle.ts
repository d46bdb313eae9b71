// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../../battle/state/battleTypes';
import type { BattlePage } from '../pageState';

export function switchHost(page: BattlePage, match: BattleState, takeover: boolean): void {}

export function endHost(page: BattlePage, match: BattleState): void {}
