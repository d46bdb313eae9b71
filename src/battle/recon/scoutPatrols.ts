// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, BattleState, ScoutSlot, Team } from '../state/battleTypes';

export function staffBlocked(s: BattleState, team: Team): boolean {
  return false;
}

export function dispatchPatrol(s: BattleState, slot: ScoutSlot, team: Team = 0): Actor | null {
  return null;
}

export function resumePatrols(s: BattleState): void {}

export function replenishPatrol(s: BattleState, scout: Actor): void {}

export function scoutHandoffs(s: BattleState): void {}

/** Takes scouts who have come home off the field. */

export function recoverScouts(s: BattleState): void {}
