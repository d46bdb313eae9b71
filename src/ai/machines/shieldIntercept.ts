import type { Actor, BattleState, Projectile, WeaponKind } from '../../records/battleTypes';
import { SPECIAL } from './machineCatalogue';

/** What flies straight; shells, missiles and bombs come from above. */
const STOPPABLE = new Set<WeaponKind>([
  'direct',
  'vehicle_mg',
  'sniper',
  'machine_sniper',
  'crawler_round',
  'lab_cannon',
  'cannon',
  'antitank',
  'defense_cannon',
]);

/** Half the width of a shield. */
const REACH = 22.5;

/**
 * The first shield car that the shot meets with its shield towards the shooter, between two fractions of its way.
 */
export function interceptingShield(
  _s: BattleState,
  p: Projectile,
  cars: readonly Actor[],
  maxT = 1,
  minT = 0,
): Actor | null {
  if (p.intercepted || !STOPPABLE.has(p.kind)) return null;
  const { from, target } = p;
  const dx = target.x - from.x;
  const dy = target.y - from.y;
  const squaredLength = dx * dx + dy * dy;
  if (squaredLength === 0) return null;
  let first: Actor | null = null;
  let firstAt = Infinity;
  for (const car of cars) {
    if (car.team === p.team || !raisesShield(car)) continue;
    const at = ((car.x - from.x) * dx + (car.y - from.y) * dy) / squaredLength;
    if (at < minT || at > maxT || at >= firstAt || !faces(car, from.x, from.y)) continue;
    const aside = from.x + dx * at - car.x;
    const ahead = from.y + dy * at - car.y;
    if (aside * aside + ahead * ahead > REACH * REACH) continue;
    first = car;
    firstAt = at;
  }
  return first;
}

function raisesShield(a: Actor): boolean {
  if (a.modernRole !== 'shield' || !a.shieldActive || a.alive === false) return false;
  return (a.shieldHp ?? SPECIAL.middle_east.shieldHp ?? 0) > 0;
}

function faces(car: Actor, x: number, y: number): boolean {
  const heading = car.shieldHeading ?? 0;
  return (x - car.x) * Math.cos(heading) + (y - car.y) * Math.sin(heading) > 0;
}
