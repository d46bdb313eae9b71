// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, WeaponKind } from '../state/battleTypes';

export function updateCapture(s: BattleState, dt: number): void {}

export function damageBase(s: BattleState, id: string, damage: number, kind?: WeaponKind): boolean {
  return false;
}
