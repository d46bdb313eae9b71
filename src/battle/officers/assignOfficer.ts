// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, OwnerId } from '../state/battleTypes';

export function assignOfficer(s: BattleState, id: string, takeover = false): boolean {
  return false;
}

export function recallOfficers(s: BattleState, owner?: OwnerId): boolean {
  return false;
}
