// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, Area, BattleState } from '../state/battleTypes';

export function relocateRocket(s: BattleState, launcher: Actor): void {}

export function rocketAmmo(s: BattleState, launcher: Actor): number {
  return 0;
}

export function requestRocketFire(s: BattleState, launcher: Actor, area: Area): void {}

export function startRocketSalvo(s: BattleState, launcher: Actor, area: Area): boolean {
  return false;
}

export function stopRocketFire(launcher: Actor): boolean {
  return false;
}

export function selectRocket(s: BattleState, id: string): boolean {
  return false;
}

export function tickRocket(s: BattleState, launcher: Actor): void {}
