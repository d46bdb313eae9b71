import type { Actor, ArmorAssaultJob, BattleState } from '../../records/battleTypes';
import { standingPlace } from '../../rules/battlefield/standingPlace';
import { isShort } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { aimReady } from './aiming';
import { escortFights } from './chooseTarget';
import { knownTo } from './combatTargets';
import { beside, halt, retreatCharge, sendHome } from './demolition';
import { launch } from './launchProjectile';
import type { Target } from './targetList';

const GRENADE_REACH = 38;
const CHARGE_REACH = 18;
/** Seconds to fix a charge to a vehicle. */
const PLANTING = 2;

/**
 * A soldier without an anti-tank weapon attacks armour at close quarters, with a grenade or a charge; true
 * while he is busy with it. The role is an argument because robot dogs fight as riflemen.
 */
export function assaultArmor(
  s: BattleState,
  a: Actor,
  target: Target | null,
  hasDirectTarget: boolean,
  role = a.role,
): boolean {
  if (a.type !== 'infantry' || !a.alive || role === 'antitank') return false;
  const distracted = hasDirectTarget && !escortFights(s, a);
  if (distracted || a.reaction || !target?.alive || !knownTo(target, a.team)) {
    dropArmorAssault(s, a);
    return false;
  }
  const dx = target.x - a.x;
  const dy = target.y - a.y;
  // A pack of dogs asks in every step, mostly about a vehicle far away, and that is plain without a root.
  const distance = isShort(dx, dy, a.visionRange + 1) ? Math.hypot(dx, dy) : Number.POSITIVE_INFINITY;
  if (distance > a.visionRange) {
    dropArmorAssault(s, a);
    return false;
  }
  if (!due(s.elapsed, a.armorReadyAt) || (a.grenades <= 0 && a.charges <= 0)) return false;

  const job = jobAgainst(a, target);
  const aimed = aimReady(s, a, target);
  a.combatUntil = s.elapsed + 9;
  if (a.lastContact?.x !== target.x || a.lastContact.y !== target.y) {
    a.lastContact = { x: target.x, y: target.y };
  }
  a.posture = 'crouched';
  a.combatBehavior = distance <= CHARGE_REACH ? 'plant_armor_charge' : 'approach_armor';
  if (distance <= GRENADE_REACH && !prefersCharge(a, role)) {
    return !aimed || throwAt(s, a, target, job);
  }
  if (distance > CHARGE_REACH) {
    approach(s, a, target, job);
    return true;
  }
  return plantCharge(s, a, target, job);
}

/** Gives the assault up, if there is one, and goes back to where it began. */
export function dropArmorAssault(s: BattleState, a: Actor): void {
  const job = a.armorAssault;
  if (!job) return;
  a.armorAssault = null;
  if (!a.reaction) sendHome(s, a, job.home);
}

function jobAgainst(a: Actor, target: Target): ArmorAssaultJob {
  const running = a.armorAssault;
  if (running?.targetId === target.id) return running;
  const { x, y } = running?.home ?? a.goal;
  const job = { targetId: target.id, home: { x, y }, nextRoute: 0, startedAt: null };
  a.armorAssault = job;
  return job;
}

/** Every third soldier behind a vehicle carries his charge forward, the others keep to grenades. */
function prefersCharge(a: Actor, role: Actor['role']): boolean {
  if (a.charges <= 0) return false;
  return a.grenades <= 0 || role === 'field_engineer' || (a.escortSlot ?? 0) % 3 === 0;
}

function throwAt(s: BattleState, a: Actor, target: Target, job: ArmorAssaultJob): boolean {
  if (!launch(s, a, target, 'grenade')) return false;
  a.armorReadyAt = s.elapsed + 3;
  a.armorAssault = null;
  a.combatBehavior = 'withdraw_after_grenade';
  sendHome(s, a, job.home);
  return true;
}

function approach(s: BattleState, a: Actor, target: Target, job: ArmorAssaultJob): void {
  job.startedAt = null;
  a.moveSpeed = 38;
  if (s.elapsed < job.nextRoute) return;
  job.nextRoute = s.elapsed + 1.2;
  // The middle of a cell of the route grid may be out of reach of the vehicle.
  routeTo(s, a, standingPlace(beside(target, a, 12), 'infantry'));
}

function plantCharge(s: BattleState, a: Actor, target: Target, job: ArmorAssaultJob): boolean {
  halt(s, a);
  a.posture = 'prone';
  job.startedAt ??= s.elapsed;
  if (s.elapsed - job.startedAt < PLANTING) return true;
  if (!launch(s, a, target, 'demolition')) return false;
  a.armorReadyAt = s.elapsed + 6;
  a.armorAssault = null;
  retreatCharge(s, a, target, job.home);
  emit(s, 'armor_charge_planted', { unitId: a.id, targetId: target.id });
  return true;
}
