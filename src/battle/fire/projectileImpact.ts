/*
 * Works out what happens when a shot arrives. `impactProjectile` first deals with the shots that
 * end early, at shelter, at a shield or by sticking, and then `strike` deals one `Blow` to actors,
 * contacts, laboratories and barracks in turn. All of them are measured from `p.target`, which
 * must therefore be up to date by then. A sticky bomb comes through twice: the first time it only
 * lights its fuse, the second time it goes off.
 */
import { countImpact } from '../../ai/danger/impacts';
import { shielded } from '../../ai/danger/shelter';
import { SPECIAL } from '../../ai/machines/machineCatalogue';
import { interceptingShield } from '../../ai/machines/shieldIntercept';
import type { Actor, BattleState, Projectile } from '../../records/battleTypes';
import { ground, heightAt } from '../../rules/battlefield/groundHeight';
import { findBetween, newFound } from '../../rules/collision/nearestPlace';
import { WEAPONS, type Weapon } from '../../rules/combat/weaponTable';
import { isWithin, squaredDistance } from '../../rules/distances';
import { pose } from '../../rules/weapons/shotFlight';
import { targetPoint } from '../../rules/weapons/weaponPose';
import { emit } from '../events/eventLog';
import { damageBase } from '../match/barracksCapture';
import { damageResearch } from '../research/laboratories';
import { tacticalApi } from '../serviceTables';
import { cleanDead } from '../state/battleCleanup';
import { armored, teamOf } from './combatTargets';
import { type Blow, hitVictim } from './hitVictim';
import { type ImpactSpace, impactIndex, impactsRunning } from './impactSpace';

/** Seconds from the moment a sticky bomb sticks until it goes off. */
const FUSE = 3;

/** Lets a shot strike, once; true when it has taken effect on the ground or on a shield. */
export function impactProjectile(s: BattleState, p: Projectile): boolean {
  if (p.impacted) return false;
  // Set before the early exits, so a shot that is stopped or has no weapon also counts as struck
  // and is not tried again. Only `stick` takes it back.
  p.impacted = true;
  p.impactedAt = s.elapsed;
  // A saved battle may hold shots of a weapon that is no more.
  const weapon: Weapon | undefined = WEAPONS[p.kind];
  if (!weapon) return false;
  if (isShell(p) && shielded(s, p.target)) {
    p.intercepted = true;
    return false;
  }
  countImpact(s, p, tacticalApi);
  rideAlong(s, p);
  const space = impactIndex(s);
  const shield: Actor | null = interceptingShield(s, p, space.shields);
  if (shield) {
    // With `||` a weapon of damage 0 still costs the shield 18, or 36 at a multiplier of 2. A
    // `fixedDamage` of 0 stays 0, because `??` replaces only null and undefined.
    wearShield(s, p, shield, (p.fixedDamage ?? (weapon.damage || 18)) * (p.damageMultiplier ?? 1));
    return true;
  }
  if (p.kind === 'sticky' && !p.fuse) {
    stick(s, p);
    return false;
  }
  strike(s, p, space, blowOf(p, weapon));
  // During a pass the dead stay where they are, since later impacts still use the same index;
  // `projectilePass` removes them at its end.
  if (!impactsRunning(s)) cleanDead(s);
  return true;
}

/** Keeps a charge on the vehicle that carries it. */
export function rideAlong(s: BattleState, p: Projectile): void {
  // When the carrier is no longer in the index, the charge keeps its last position and goes off
  // there.
  const carrier = p.attachedTo ? s.actorIndex.get(p.attachedTo) : undefined;
  if (carrier) p.target = targetPoint(carrier, ground);
}

function isShell(p: Projectile): boolean {
  return p.kind === 'artillery' || p.kind === 'rocket';
}

function wearShield(s: BattleState, p: Projectile, shield: Actor, damage: number): void {
  // A shield that has not been hit yet may have no value of its own and starts from the catalogue.
  // The result stops at 0, so a hit of 18 on a remaining 10 meets the test for a lost shield
  // exactly.
  const strength = shield.shieldHp ?? SPECIAL.middle_east.shieldHp ?? 0;
  shield.shieldHp = Math.max(0, strength - damage);
  if (shield.shieldHp === 0) {
    shield.shieldActive = false;
    shield.shieldLostAt = s.elapsed;
  }
  emit(s, 'shield_impact', { projectileId: p.id, position: { x: shield.x, y: shield.y }, kind: p.kind });
}

/** The bomb stays on its target, or on the ground, and strikes a second time when its fuse has burnt down. */
function stick(s: BattleState, p: Projectile): void {
  // Taken from the flight as it was, so it must come before `from`, `start` and `duration` are
  // overwritten. It is the pose 0.12 seconds before the end: at a duration of 0.6 the fraction is
  // 0.8, and for very short flights it stops at 0.
  p.stickyTail = pose(p, Math.max(0, 1 - 0.12 / p.duration), ground);
  p.fuse = true;
  p.impacted = false;
  const target = p.accurate && p.targetId ? s.actorIndex.get(p.targetId) : undefined;
  p.attachedTo = target?.alive ? target.id : null;
  if (target?.alive) p.target = targetPoint(target, ground);
  else p.target = { ...p.target, z: heightAt(p.target.x, p.target.y) + 4 };
  // The fuse is a flight that goes nowhere: both ends are the same point and it lasts `FUSE`
  // seconds, so `fly` brings the bomb back here when the time is up.
  p.from = { ...p.target };
  p.start = s.elapsed;
  p.duration = FUSE;
}

/**
 * A shell of era 2030 reaches half as far again, 60 instead of 40 for example. A sticky bomb
 * spares its own side even if the shot is marked for friendly fire.
 */
function blowOf(p: Projectile, weapon: Weapon): Blow {
  return {
    weapon,
    damage: (p.fixedDamage ?? weapon.damage) * (p.damageMultiplier ?? 1),
    radius: weapon.radius * (isShell(p) && p.era === '2030' ? 1.5 : 1),
    friendlyFire: p.kind !== 'sticky' && (weapon.friendlyFire || p.friendlyFire === true),
  };
}

function strike(s: BattleState, p: Projectile, space: ImpactSpace, blow: Blow): void {
  // Chosen before anybody is hurt, so the death of one victim cannot change who else is hit.
  const victims = victimsOf(s, p, space, blow);
  const onArmor = victims.some((a) => armored(a) && isWithin(a, p.target, 18));
  emit(s, 'impact', {
    projectileId: p.id,
    kind: p.kind,
    era: p.era,
    position: p.target,
    material: onArmor ? 'armor' : 'ground',
  });
  for (const victim of victims) hitVictim(s, p, victim, blow);
  hitContacts(s, p, blow);
  hitLaboratories(s, p, blow);
  hitBarracks(s, p, blow);
}

/** Only in use while the victims of an impact are looked for. */
const inReach = newFound();

/** Everybody in the radius, in list order; of a weapon for single targets the aimed one, else the nearest. */
function victimsOf(s: BattleState, p: Projectile, { actors, grid }: ImpactSpace, blow: Blow): Actor[] {
  findBetween(grid, p.target, 0, blow.radius, inReach);
  const hit: number[] = [];
  for (let i = 0; i < inReach.count; i++) {
    const place = inReach.places[i];
    if (canBeHit(s, p, actors[place], blow)) hit.push(place);
  }
  // The search yields places by cell. The comparison is needed because a plain sort would compare
  // them as text and put 10 before 9.
  if (hit.length > 1) hit.sort((a, b) => a - b);
  const victims = hit.map((place) => actors[place]);
  return blow.weapon.singleTarget && victims.length > 1 ? [singleVictim(p, victims)] : victims;
}

/**
 * The dead are asked for because they can remain in the index during a pass. Shelter is checked
 * again for each actor, as a shell that lands just outside the circle can reach somebody within
 * it.
 */
function canBeHit(s: BattleState, p: Projectile, a: Actor, blow: Blow): boolean {
  if (!a.alive || a.airborne || a.type === 'aircraft') return false;
  if (a.team === p.team && !blow.friendlyFire) return false;
  return !(isShell(p) && shielded(s, a));
}

/**
 * The aimed actor wins at any distance within the radius. Among equally near ones the first in the
 * list is kept, because an equal distance is skipped.
 */
function singleVictim(p: Projectile, victims: readonly Actor[]): Actor {
  let [nearest] = victims;
  let least = Number.POSITIVE_INFINITY;
  for (const a of victims) {
    if (a.id === p.targetId) return a;
    const distance = squaredDistance(a, p.target);
    if (distance >= least) continue;
    least = distance;
    nearest = a;
  }
  return nearest;
}

function hitContacts(s: BattleState, p: Projectile, { weapon, damage, friendlyFire }: Blow): void {
  for (const contact of s.contacts) {
    if (!contact.active || (teamOf(contact) === p.team && !friendlyFire)) continue;
    if (!isWithin(contact, p.target, weapon.radius)) continue;
    contact.health = Math.max(0, contact.health - damage);
    if (contact.health === 0) contact.active = false;
  }
}

/** How much of the damage the walls of a laboratory take. */
const LABORATORY_SHARE: Partial<Record<Projectile['kind'], number>> = {
  demolition: 1,
  drone_bomb: 1,
  sticky: 1,
  machine_sniper: 0.05,
  cannon: 0.05,
  antitank: 0.05,
};

function hitLaboratories(s: BattleState, p: Projectile, { weapon, damage, friendlyFire }: Blow): void {
  // Kinds that are not in the table do nothing to laboratories. Only an explicit false in
  // `canDamageLabs` forbids the damage; a shot without the field is let through.
  const share = LABORATORY_SHARE[p.kind];
  if (!share || p.canDamageLabs === false) return;
  for (const lab of s.research) {
    if (lab.team === p.team && !friendlyFire) continue;
    if (isWithin(lab, p.target, weapon.radius)) damageResearch(s, lab.id, damage * share);
  }
}

function hitBarracks(s: BattleState, p: Projectile, { damage, radius }: Blow): void {
  if (!s.matchEnabled) return;
  for (const base of s.bases) {
    if (s.finale || !base.active || base.team === p.team) continue;
    // A barracks is hit from at least 42 away, however small the blast: a radius of 36 counts as
    // 42, one of 60 stays 60. Its own side's barracks is passed over even with friendly fire.
    if (isWithin(base, p.target, Math.max(42, radius))) damageBase(s, base.id, damage, p.kind);
  }
}
