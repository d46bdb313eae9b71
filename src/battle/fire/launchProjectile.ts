// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, Area, BattleState, Contact, LabBattery, Point, WeaponKind } from '../state/battleTypes';

export function launch(
  s: BattleState,
  shooter: Actor | LabBattery | Contact,
  aim: Point & { id?: string; radius?: number },
  kind: WeaponKind,
  at: number = s.elapsed,
): boolean {
  return false;
}

export function scatterImpact(s: BattleState, area: Area): Point {
  return area;
}
