import type { Actor, BattleState, DamageContext, Projectile } from '../../records/battleTypes';
import { WEAPONS, type Weapon } from '../../rules/combat/weaponTable';
import { isWithin } from '../../rules/distances';
import { damageUnit } from '../damage/damageUnit';
import { emit } from '../events/eventLog';
import { random } from '../state/battleRandom';
import { isPerson } from './combatTargets';

/** What a shot does where it strikes. */
export interface Blow {
  weapon: Weapon;
  damage: number;
  radius: number;
  /** Whether it also harms the side that fired. */
  friendlyFire: boolean;
}

/** Hurts one actor in the radius of an impact. */
export function hitVictim(s: BattleState, p: Projectile, victim: Actor, blow: Blow): void {
  const context: DamageContext = {
    kind: p.kind,
    sourceTeam: p.team,
    sourceKnown: p.sourceKnown,
    impact: p.target,
  };
  if (p.kind === 'lab_cannon' && p.fixedDamage === undefined) {
    hitByLaboratory(s, p, victim, context);
    return;
  }
  const escort = screeningArmor(s, p, victim);
  if (escort) {
    damageUnit(s, escort, blow.damage, context);
    emit(s, 'armor_cover_intercepted', { unitId: victim.id, vehicleId: escort.id });
    return;
  }
  const chance = lethalChance(p, victim);
  const lethal = chance > 0 && random(s) < chance;
  // The blast catches every member of a scout team.
  const people = blow.weapon.blast && victim.type === 'scout' ? (victim.members ?? 1) : 1;
  context.allowCover = !lethal;
  damageUnit(s, victim, lethal ? victim.hp : blow.damage * people, context);
}

/** A laboratory's gun kills a soldier or takes a set share of a vehicle, and never hits a bystander. */
function hitByLaboratory(s: BattleState, p: Projectile, victim: Actor, context: DamageContext): void {
  if (!p.accurate || victim.id !== p.targetId) return;
  const blindRange = WEAPONS.lab_cannon.personnelBlindRange;
  if (p.personnelFatal && !victim.flying && isWithin(victim, p.from, blindRange)) return;
  let amount = victim.hp;
  if (!p.personnelFatal) {
    const share = victim.maxHp * (p.armorFraction ?? 0);
    // The last hit must not leave a rounding error of life.
    if (Math.abs(share - victim.hp) > 1e-8) amount = share;
  }
  context.allowCover = false;
  damageUnit(s, victim, amount, context);
}

/** The soldier's own vehicle, when it stands between him and the shooter of a light weapon. */
function screeningArmor(s: BattleState, p: Projectile, victim: Actor): Actor | null {
  if (p.kind !== 'direct' && p.kind !== 'vehicle_mg' && p.kind !== 'sniper') return null;
  if (victim.type !== 'infantry' || !victim.escortId) return null;
  const escort = s.actorIndex.get(victim.escortId);
  if (!escort?.alive || !isWithin(victim, escort, 90)) return null;
  const dx = victim.x - p.from.x;
  const dy = victim.y - p.from.y;
  const length = dx * dx + dy * dy;
  const along = ((escort.x - p.from.x) * dx + (escort.y - p.from.y) * dy) / length;
  if (!(along > 0 && along < 1)) return null;
  const onLine = { x: p.from.x + dx * along, y: p.from.y + dy * along };
  return isWithin(escort, onLine, 16) ? escort : null;
}

/** Soldiers may kill a person outright with a rifle at close range, or with a grenade. */
function lethalChance(p: Projectile, victim: Actor): number {
  if (p.sourceType !== 'infantry' || !isPerson(victim)) return 0;
  const prone = victim.posture === 'prone';
  if (p.kind === 'direct') return isWithin(victim, p.from, prone ? 60 : 120) ? 0.8 : 0;
  if (p.kind !== 'grenade') return 0;
  const close = isWithin(victim, p.from, 120);
  if (prone) return close ? 0.8 : 0;
  return close ? 0 : 0.3;
}
