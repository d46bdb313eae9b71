// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState } from '../../battle/state/battleTypes';
import type { BattlePage } from '../pageState';

export function hostList(page: BattlePage): BattleState[] {
  return [];
}

export function visibleHosts(page: BattlePage): BattleState[] {
  return [];
}

export function renderDelegated(page: BattlePage): void {}
