/*
 * Tells from the fields of page and battle which battles the computer leads and which are still
 * being fought.
 */
import type { BattlePage } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';

export function hostList(page: BattlePage): readonly BattleState[] {
  return page.hosting?.matches ?? [];
}

/** Also the battle on display when the computer has it. */
export function visibleHosts(page: BattlePage): BattleState[] {
  const hosted = hostList(page);
  const { state } = page;
  // A new array either way, so callers may change it without touching the scheduler's list.
  return isHandedOver(state) && !hosted.includes(state) ? [state, ...hosted] : [...hosted];
}

export function isHandedOver(state: BattleState): boolean {
  return Boolean(state.delegated) && isFought(state);
}

export function isFought({ phase, result, isReplay }: BattleState): boolean {
  return phase === 'running' && !result && !isReplay;
}
