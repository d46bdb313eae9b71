// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era, EraControls, Formation, Team } from '../../battle/state/battleTypes';

export function commandView(
  s: BattleState,
  team: Team,
  formations?: Formation[],
  controls?: Record<Era, EraControls>,
): BattleState {
  return s;
}

export function sync(s: BattleState, view: BattleState): void {}
