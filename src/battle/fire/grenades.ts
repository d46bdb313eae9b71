import type { Actor, BattleState } from '../../records/battleTypes';
import { due } from '../../rules/dueTime';
import { aimReady } from './aiming';
import { bestCrowd } from './grenadeCrowds';
import { launch } from './launchProjectile';
import type { TargetList } from './targetList';

/** Throws a grenade into a crowd of enemy soldiers, or at one who lies close by; true when it flies. */
export function throwGrenade(s: BattleState, a: Actor, targets: TargetList): boolean {
  if (!due(s.elapsed, a.nextGrenadeScan) || a.type !== 'infantry') return false;
  if (!a.alive || a.grenades <= 0 || a.demolition || !due(s.elapsed, a.grenadeReadyAt)) return false;
  a.nextGrenadeScan = s.elapsed + 0.6;
  const target = bestCrowd(targets, a.team, a.x, a.y);
  return target !== null && aimReady(s, a, target) && launch(s, a, target, 'grenade');
}
