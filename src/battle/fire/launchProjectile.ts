/*
 * Turns a decision to fire into a projectile in the battle. A launch first settles whether the
 * shot is possible, then fixes the point of impact by scatter, miss or lead, creates the
 * projectile, lets defences answer shells and rockets, and finally records and reports the shot.
 * The helpers change the target point, the shooter and the projectile in place, so their order
 * matters. Random numbers are drawn only where a kind of shot needs them.
 */
import { warnOfLaunch } from '../../ai/danger/impacts';
import { exposure } from '../../ai/machines/exposure';
import type {
  Area,
  BattleState,
  GroundPoint,
  Lab,
  Point,
  Point3,
  Projectile,
  WeaponKind,
} from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { ground, heightAt } from '../../rules/battlefield/groundHeight';
import { clamp } from '../../rules/clamp';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { noise } from '../../rules/formations/stableNoise';
import { defend } from '../../rules/weapons/shotFlight';
import { actorHeight, targetPoint, weaponPose } from '../../rules/weapons/weaponPose';
import { emit } from '../events/eventLog';
import { random } from '../state/battleRandom';
import { ARTILLERY_RADIUS, RESEARCH_SECONDS, ROCKET_RADIUS } from '../state/battleTables';
import { createProjectile } from './createProjectile';
import { flightTime } from './flightTimes';
import type { Aim, Shooter } from './shooter';

/** Shots and places of impact stay this far from the edges of the map. */
const EDGE = 15;

/**
 * Every shot of a battle begins here. False, and nothing has changed, when the target can't be seen or the
 * shooter has no grenade or charge ready.
 */
export function launch(
  s: BattleState,
  shooter: Shooter,
  aim: Aim,
  kind: WeaponKind,
  at: number = s.elapsed,
): boolean {
  if (aim.modernRole === 'helicopter' && due(s.elapsed, aim.revealedUntil)) return false;
  // This has to be the last refusal, since it already takes the grenade or charge.
  if (!takeFromStock(s, shooter, kind)) return false;

  const area = targetArea(aim, kind);
  const target: GroundPoint = area ? scatterImpact(s, area) : targetPoint(aim, ground);
  if (area) shooter.heading = Math.atan2(area.y - shooter.y, area.x - shooter.x);
  if (kind === 'drone_bomb') target.z = heightAt(target.x, target.y) + 4;
  // Area weapons, charges, grenades and drone bombs make no roll: they count as accurate and draw
  // nothing here.
  const aimed = !area && kind !== 'demolition' && kind !== 'grenade' && kind !== 'drone_bomb';
  const accurate = !aimed || hits(s, shooter, aim, kind);
  const guided = accurate && (kind === 'sticky' || kind === 'micro_missile' || kind === 'small_missile');
  // A miss is moved off the enemy's present place. Only unguided hits are led, so a target point
  // is never both.
  if (!accurate) goAstray(s, target, kind);
  const duration = flightTime(shooter, kind);
  if (aimed && accurate && !guided) leadTarget(target, aim, duration);

  // The start may lie slightly before the present when a burst makes up rounds within a step.
  // Stock and combat times still go by the battle's clock.
  const shot = { kind, area, target, accurate, guided, start: at, duration };
  const projectile = createProjectile(s, shooter, aim, shot);
  s.projectiles.push(projectile);
  // A copy, so that a later change to the shooter's aim point can't shift the target of this shot.
  shooter.aimPoint = copyOf(target);
  shooter.aimKind = kind;
  const pose = weaponPose(shooter, target, ground, kind);
  const muzzle = kind === 'drone_bomb' ? bombBay(shooter) : pose.muzzle;
  projectile.muzzle = muzzle;
  if (kind === 'artillery' || kind === 'rocket') defendAgainst(s, projectile);
  warnOfLaunch(s, projectile);

  // Only the first shot of the battle sets this; later ones leave it alone.
  s.firstCombatAt ??= s.elapsed;
  shooter.shotsFired = (shooter.shotsFired ?? 0) + 1;
  shooter.lastCombatAt = s.elapsed;
  shooter.lastCombatContact = { x: aim.x, y: aim.y };
  emit(s, 'weapon_fired', {
    sourceTeam: projectile.team,
    projectileId: projectile.id,
    unitId: shooter.id,
    sourceType: shooter.type,
    sourceRole: shooter.role,
    labUpgraded: projectile.labUpgraded,
    modernRole: shooter.modernRole,
    era: shooter.era,
    kind,
    scheduledAt: at,
    position: { x: shooter.x, y: shooter.y },
    muzzle: { ...muzzle },
    aimPitch: pose.pitch,
    aimHeading: pose.heading,
    area,
    target,
  });
  return true;
}

/** Written out, because copies of a whole record come in shapes without number, and everybody aims in every step. */
function copyOf({ x, y, z }: GroundPoint): GroundPoint {
  // Without a height the key is left out altogether, not set to undefined.
  return z === undefined ? { x, y } : { x, y, z };
}

/** A random point of the area, spread evenly; its centre when hardly any of it lies on the map. */
function scatterImpact(s: BattleState, area: Area): Point {
  for (let attempt = 0; attempt < 100; attempt++) {
    const angle = random(s) * 2 * Math.PI;
    // The root makes up for outer rings being larger: a draw of 0.25 gives half the radius, and
    // that inner circle holds just a quarter of the area. Each failed attempt uses up two more
    // numbers.
    const distance = Math.sqrt(random(s)) * area.radius;
    const x = area.x + Math.cos(angle) * distance;
    const y = area.y + Math.sin(angle) * distance;
    if (x >= EDGE && x <= WIDTH - EDGE && y >= EDGE && y <= HEIGHT - EDGE) return { x, y };
  }
  return { x: area.x, y: area.y };
}

/**
 * A missing count refuses like zero. Both weapons change stock and waiting time together, 3 s for
 * grenades and 6 s for charges; other kinds pass without any limit here.
 */
function takeFromStock(s: BattleState, shooter: Shooter, kind: WeaponKind): boolean {
  const now = s.elapsed;
  if (kind === 'grenade') {
    if (!shooter.grenades || !due(now, shooter.grenadeReadyAt)) return false;
    shooter.grenades--;
    shooter.grenadeReadyAt = now + 3;
  } else if (kind === 'demolition') {
    if (!shooter.charges || !due(now, shooter.chargeReadyAt)) return false;
    shooter.charges--;
    shooter.chargeReadyAt = now + 6;
  }
  return true;
}

function targetArea(aim: Aim, kind: WeaponKind): Area | null {
  if (kind !== 'artillery' && kind !== 'rocket') return null;
  // A radius given with the aim takes precedence over the standard one of the weapon.
  const radius = aim.radius ?? (kind === 'rocket' ? ROCKET_RADIUS : ARTILLERY_RADIUS);
  return { x: aim.x, y: aim.y, radius };
}

function hits(s: BattleState, shooter: Shooter, aim: Aim, kind: WeaponKind): boolean {
  // Compared with null because false is a decision too: the laboratory has already settled this
  // round, and no number is drawn.
  if (kind === 'lab_cannon' && shooter.forcedHit != null) return shooter.forcedHit;
  return random(s) < (shooter.accuracy ?? 0.72) * exposure(aim);
}

function goAstray(s: BattleState, target: Point, kind: WeaponKind): void {
  const angle = random(s) * 2 * Math.PI;
  // A weapon without a radius of its own misses by 41 to 71, one with 36 by 61 to 91. Close to the
  // edge of the map the clamp can shorten that.
  const distance = (WEAPONS[kind]?.radius ?? 16) + 25 + random(s) * 30;
  target.x = clamp(target.x + Math.cos(angle) * distance, EDGE, WIDTH - EDGE);
  target.y = clamp(target.y + Math.sin(angle) * distance, EDGE, HEIGHT - EDGE);
}

/**
 * Assumes that the target keeps its speed and heading for the whole flight: at 20 for half a
 * second it is met 10 further on. Without a speed the point stays put.
 */
function leadTarget(target: Point, aim: Aim, duration: number): void {
  const way = (aim.currentSpeed ?? 0) * duration;
  const heading = aim.heading ?? 0;
  target.x += Math.cos(heading) * way;
  target.y += Math.sin(heading) * way;
}

function bombBay(shooter: Shooter): Point3 {
  return { x: shooter.x, y: shooter.y, z: actorHeight(shooter, ground) };
}

/** Barracks shoot down every shell that would land near them, finished laboratories about every third. */
function defendAgainst(s: BattleState, p: Projectile): void {
  // A base in reach settles the matter, so no number is drawn and no laboratory is asked.
  const base = s.bases.find((site) => isWithin(site, p.target, 200));
  if (base) {
    defend(p, base, ground, noise, 200);
    return;
  }
  const lab = s.research.find(
    (site) => site.team !== p.team && isFinished(site) && isWithin(site, p.target, 300),
  );
  // Only the first matching laboratory gets a try, and the roll is made only if there is one.
  if (lab && random(s) < 0.35) defend(p, lab, ground, noise, 300);
}

function isFinished(lab: Lab): boolean {
  // The same threshold as for the upgraded gun, so both abilities begin together; a destroyed
  // laboratory loses them.
  return lab.status === 'researching' && lab.health > 0 && lab.research >= RESEARCH_SECONDS;
}
