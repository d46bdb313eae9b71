import type { Actor, BattleState, Point, Team } from '../../records/battleTypes';
import { passable } from '../../rules/battlefield/passability';
import { squaredDistance } from '../../rules/distances';
import { activeTarget, armored, teamOf } from '../fire/combatTargets';
import type { Target } from '../fire/targetList';
import { routeTo } from '../motion/routeRequests';

/** Seconds between two flights of a launcher, and how far it runs. */
const EVASION_PERIOD = 3;
const EVASION_DISTANCE = 440;

/** Guns get the enemies that they must fight off, and launchers run from theirs. Nobody need see them. */
export function supportDefense(s: BattleState, support: readonly Actor[], targets: readonly Target[]): void {
  for (const team of [0, 1] as const) {
    const weapons = support.filter((u) => u.team === team && u.alive);
    if (weapons.length === 0) continue;
    const near = enemiesNear(weapons, team, targets);
    const guns = weapons.filter((u) => u.type === 'artillery');
    for (const u of weapons) if (u.type === 'rocket') protectLauncher(s, u, near);
    if (guns.length > 0) shareOutEnemies(guns, near);
  }
}

/**
 * What comes at the weapons of a team over the ground. A look at the rectangle around all of them spares the
 * distances to nearly every target.
 */
function enemiesNear(weapons: readonly Actor[], team: Team, targets: readonly Target[]): Target[] {
  let left = Number.POSITIVE_INFINITY;
  let right = Number.NEGATIVE_INFINITY;
  let top = Number.POSITIVE_INFINITY;
  let bottom = Number.NEGATIVE_INFINITY;
  for (const { x, y, visionRange } of weapons) {
    left = Math.min(left, x - visionRange);
    right = Math.max(right, x + visionRange);
    top = Math.min(top, y - visionRange);
    bottom = Math.max(bottom, y + visionRange);
  }
  const near: Target[] = [];
  for (const t of targets) {
    if (teamOf(t) === team) continue;
    // Nearly all targets are actors, and only they are left out by this: numbers read from several kinds of record
    // make garbage.
    if (t.alive && (t.x < left || t.x > right || t.y < top || t.y > bottom)) continue;
    if (!t.labId && !t.flying && isInSight(weapons, t) && activeTarget(t)) near.push(t);
  }
  return near;
}

function isInSight(weapons: readonly Actor[], t: Target): boolean {
  for (const weapon of weapons) {
    if (squaredDistance(weapon, t) <= weapon.visionRange * weapon.visionRange) return true;
  }
  return false;
}

function protectLauncher(s: BattleState, u: Actor, near: readonly Target[]): void {
  u.defenseTargetId = null;
  if (u.manualPrepare || u.salvo || u.pendingFireArea) return;
  if (s.elapsed < (u.manualFireGraceUntil ?? 0) || s.elapsed < (u.nextEvadeAt ?? 0)) return;
  const threats = near.filter((t) => squaredDistance(u, t) < u.visionRange * u.visionRange);
  if (threats.length === 0) return;
  u.nextEvadeAt = s.elapsed + EVASION_PERIOD;
  const refuge = findRefuge(u, threats);
  if (!refuge) return;
  routeTo(s, u, refuge);
  u.supportStage = 'evading';
  u.moveSpeed = 38;
}

/** The place round the launcher whose nearest enemy is furthest away. */
function findRefuge(u: Actor, threats: readonly Target[]): Point | null {
  let best: Point | null = null;
  let most = Number.NEGATIVE_INFINITY;
  for (let i = 0; i < 16; i++) {
    const angle = (i * Math.PI) / 8;
    const place = {
      x: u.x + Math.cos(angle) * EVASION_DISTANCE,
      y: u.y + Math.sin(angle) * EVASION_DISTANCE,
    };
    if (!passable(place.x, place.y, 'vehicle')) continue;
    let room = Number.POSITIVE_INFINITY;
    for (const t of threats) room = Math.min(room, squaredDistance(place, t));
    if (room <= most) continue;
    most = room;
    best = place;
  }
  return best;
}

/** Armour near one gun is everybody's business; other enemies are fought by the gun next to them alone. */
function shareOutEnemies(guns: readonly Actor[], near: readonly Target[]): void {
  const armor: Target[] = [];
  const personnel = new Map<Actor, Target>();
  for (const t of near) {
    const gun = nearestGun(guns, t);
    if (!gun) continue;
    if (armored(t)) {
      armor.push(t);
      continue;
    }
    const present = personnel.get(gun);
    if (!present || squaredDistance(gun, t) < squaredDistance(gun, present)) personnel.set(gun, t);
  }
  for (const gun of guns) {
    gun.defenseTargetId = (nearestOf(armor, gun) ?? personnel.get(gun))?.id ?? null;
  }
}

/** Of the guns that have the target in their range of sight; on a tie the first by id. */
function nearestGun(guns: readonly Actor[], t: Target): Actor | null {
  let best: Actor | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const gun of guns) {
    const distance = squaredDistance(gun, t);
    if (distance > gun.visionRange * gun.visionRange || distance > least) continue;
    if (best && distance === least && gun.id > best.id) continue;
    best = gun;
    least = distance;
  }
  return best;
}

function nearestOf(targets: readonly Target[], gun: Actor): Target | null {
  let best: Target | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const t of targets) {
    const distance = squaredDistance(gun, t);
    if (distance >= least) continue;
    best = t;
    least = distance;
  }
  return best;
}
