// @ts-nocheck The planning of the groups is being written.
import { commandView } from '../../network/model/commandView';
import { copy } from '../state/battleRandom';
import type { Actor, BattleState, EnemyGroup, Formation } from '../state/battleTypes';

/** The battle as the computer commands it: the right side's actors, and its groups as the formations. */
export function aiView(s: BattleState): BattleState {
  s.aiControls ??= copy(s.eraControls);
  // Groups without a plan have no goal, and nobody looks at a formation that has none.
  return commandView(s, 1, s.enemyGroups as Formation[], s.aiControls);
}

export function planGroup(
  s: BattleState,
  f: EnemyGroup,
  difficulty: number,
  spotted: readonly Actor[],
): void {}
