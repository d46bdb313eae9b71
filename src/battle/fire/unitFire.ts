/*
 * Lets the battle's actors attack, once per step through unitFire or on demand through
 * fireFormation and fireUnit. The step builds one target list and one assault plan and hands both
 * to each actor, whose attacks are tried in order until one comes about, with the aimed shot last.
 * That shot goes through fireUnit, which tests readiness and target itself, so callers may pass
 * null or a target that has become invalid. Each shot writes nextShotAt, and the direct weapon
 * stays silent until then.
 */
import type { Actor, BattleState, Formation } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { directWeapon } from '../../rules/combat/combatDamage';
import { hasAutocannon } from '../../rules/combat/vehicleRoles';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { random } from '../state/battleRandom';
import { defendingInfantry } from '../state/soldierDuties';
import { aimReady } from './aiming';
import { assaultArmor } from './armorAssault';
import { chooseTarget } from './chooseTarget';
import { activeTarget, armored, combatTargets, isPerson, knownTo, targetById } from './combatTargets';
import { demolition, sendHome } from './demolition';
import { type AssaultPlan, planAssaults } from './demolitionSquads';
import { fightAsDog } from './dogAssault';
import { throwGrenade } from './grenades';
import { launch } from './launchProjectile';
import type { Target, TargetList } from './targetList';

/** Lets every soldier and vehicle use its weapons. */
export function unitFire(s: BattleState): void {
  const targets = combatTargets(s);
  const plan = planAssaults(s);
  for (const a of s.units) fight(s, a, targets, plan);
  for (const a of s.scouts) fight(s, a, targets, plan);
  for (const a of s.autonomous) fight(s, a, targets, plan);
  for (const a of s.enemies) {
    if (a.type === 'vehicle' || a.type === 'infantry') fight(s, a, targets, plan);
  }
}

/** Everybody in the formation fires at what is best for him now. */
export function fireFormation(s: BattleState, f: Formation): void {
  // Built for the first member that is ready, so a formation that is still reloading costs no
  // target search.
  let targets: TargetList | null = null;
  for (const a of s.units) {
    if (a.formationId !== f.id || !isReady(s, a)) continue;
    targets ??= combatTargets(s);
    fireUnit(s, a, chooseTarget(a, targets));
  }
}

/** Fires one shot of the unit's direct weapon, if everything allows it. */
export function fireUnit(s: BattleState, a: Actor, target: Target | null): void {
  if (!target || !isReady(s, a)) return;
  if (!activeTarget(target) || !knownTo(target, a.team) || !isWithin(a, target, a.attackRange)) return;
  if (holdsFire(a, target) || !aimReady(s, a, target)) return;
  launch(s, a, target, directWeapon(a));
  reload(s, a);
}

/** What a unit does in one step: the first of its attacks that comes about. */
function fight(s: BattleState, a: Actor, targets: TargetList, plan: AssaultPlan): void {
  if (!a.alive) return;
  // A modernRole ends the matter here: dogs attack, the others do nothing in this pass, and
  // isReady refuses them the direct weapon too.
  if (a.modernRole) {
    if (a.modernRole === 'dog') fightAsDog(s, a, targets, plan);
    return;
  }
  if (a.type === 'infantry' && fightAtCloseQuarters(s, a, targets, plan)) return;
  if (a.targetId && s.elapsed >= a.nextShotAt) fireUnit(s, a, targetById(s, targets, a.targetId));
}

function fightAtCloseQuarters(s: BattleState, a: Actor, targets: TargetList, plan: AssaultPlan): boolean {
  const inSquad = plan.members.size > 0 && plan.members.has(a.id);
  // A soldier outside the squads gives up his own demolition for enemy soldiers in range. The goal
  // is read before the order is cleared, because sendHome still needs it.
  if (a.demolition && !inSquad && hasSoldiersToFight(s, a, targets)) {
    const { goal } = a.demolition;
    a.demolition = null;
    sendHome(s, a, goal);
  }
  if ((a.demolition || inSquad) && demolition(s, a, plan)) return true;
  if (throwGrenade(s, a, targets)) return true;
  // False lets fight go on to the aimed shot.
  if (!a.armorTargetId && !a.armorAssault) return false;
  const hasTarget = targetById(s, targets, a.targetId) !== null;
  return assaultArmor(s, a, targetById(s, targets, a.armorTargetId), hasTarget);
}

/** Defenders see to the enemy's soldiers before they go for a building of their own accord. */
function hasSoldiersToFight(s: BattleState, a: Actor, targets: TargetList): boolean {
  const target = targetById(s, targets, a.targetId);
  if (!target || !isPerson(target) || !activeTarget(target) || !knownTo(target, a.team)) return false;
  return isWithin(a, target, a.attackRange) && defendingInfantry(s, a);
}

/** Soldiers go on firing while they evade, vehicles don't. */
function isReady(s: BattleState, a: Actor): boolean {
  if (!a.alive || s.elapsed < a.nextShotAt || a.modernRole) return false;
  return !a.reaction || movementProfile(a) === 'infantry';
}

/**
 * Light infantry and scouts spare both armour and laboratories, engineers only laboratories.
 * Machine gunners count as light infantry, since only the antitank role is excepted.
 */
function holdsFire(a: Actor, target: Target): boolean {
  const lightInfantry = a.type === 'infantry' && a.role !== 'antitank';
  if (armored(target)) return lightInfantry || a.type === 'scout';
  if (target.labId) return lightInfantry || a.type === 'scout' || a.type === 'engineer';
  return false;
}

function reload(s: BattleState, a: Actor): void {
  if (a.type === 'infantry' && a.role === 'machinegun') {
    if (due(s.elapsed, a.burstUntil)) a.burstUntil = s.elapsed + 3 + 3 * random(s);
    continueBurst(s, a, 0.15);
  } else if (a.type === 'vehicle' && hasAutocannon(a.role)) {
    if (due(s.elapsed, a.burstUntil)) a.burstUntil = s.elapsed + 2;
    continueBurst(s, a, 0.4);
  } else {
    // Spreads reloads by up to 3 percent either way: 4 seconds at factor 1 become 3.88 to 4.12.
    a.nextShotAt = s.elapsed + a.reloadSeconds * a.reloadFactor * (0.97 + 0.06 * random(s));
  }
}

function continueBurst(s: BattleState, a: Actor, interval: number): void {
  a.nextShotAt = s.elapsed + interval;
  // A shot that would fall at or past the end of the burst waits a whole reload more. An
  // autocannon whose burst runs from 10 to 12 and that fires at 11.7 gets 12.1; with reloadSeconds
  // 4 that becomes 16.1, by which time a new burst is due.
  if (a.nextShotAt >= (a.burstUntil ?? 0)) a.nextShotAt += a.reloadSeconds;
}
