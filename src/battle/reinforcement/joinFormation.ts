// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, Era, Formation } from '../state/battleTypes';

export function reinforcementRecipient(
  s: BattleState,
  groupEra: Era,
  targetId?: string | null,
): Formation | undefined {
  return undefined;
}

export function updateReinforcementJoining(s: BattleState): void {}

export function settleReinforcementJoining(s: BattleState): void {}

export function promoteReinforcement(s: BattleState, f: Formation): boolean {
  return false;
}

export function claimFormationNumber(s: BattleState, f: Formation): number {
  return 0;
}
