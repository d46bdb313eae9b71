import type { Actor, BattleState, Formation, JointSector, Point, Team } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';
import { isWithin } from '../../rules/distances';
import { knownTo } from '../fire/combatTargets';
import { isTravelling } from '../motion/journey';
import { reachablePlace, routeTo } from '../motion/routeRequests';
import { formationMembers } from '../state/forces';
import { carriesOrder } from '../state/orderInForce';
import { isAway } from './jointDefenseLine';
import { jointPoint } from './jointLineFrame';

/** Enemies further than this from the line don't threaten a sector yet. */
const THREAT_REACH = 420;
/** Seconds without a threat after which the reserve goes home. */
const RESERVE_SECONDS = 8;
/** A vehicle this near to its place in the line is there. */
const AT_HOME = 20;

interface ThreatenedSector {
  sector: JointSector;
  count: number;
  sumY: number;
}

/** Once a second: a formation that has reached its sector holds it, and its reserve armour helps neighbours. */
export function jointTactics(s: BattleState, f: Formation): void {
  const members = formationMembers(s, f);
  if (!f.hold && hasSettled(members)) holdSector(f, members);
  const threatened = mostThreatened(s, f);
  for (const u of members) {
    if (u.tacticalRole !== 'line_reserve' || isAway(u)) continue;
    if (threatened) supportSector(s, f, u, threatened);
    else comeHome(s, u);
  }
}

function hasSettled(members: readonly Actor[]): boolean {
  let settled = 0;
  for (const u of members) {
    if (u.reaction?.hazard) return false;
    if (!isTravelling(u) && !u.blocked) settled++;
  }
  return members.length > 0 && settled >= members.length * 0.75;
}

function holdSector(f: Formation, members: readonly Actor[]): void {
  f.hold = true;
  f.stage = 'defend_hold';
  for (const u of members) u.commandActive = carriesOrder(f);
}

/** The own or a neighbouring sector with most enemies in front of it, if there are any. */
function mostThreatened(s: BattleState, f: Formation): ThreatenedSector | null {
  const own = f.jointSector;
  if (!own) return null;
  const neighbours: ThreatenedSector[] = [];
  for (const { era, jointSector: sector } of s.formations) {
    if (era !== f.era || !sector || Math.abs(sector.index - own.index) > 1) continue;
    neighbours.push({ sector, count: 0, sumY: 0 });
  }
  const team = s.commandTeam ?? 0;
  for (const enemy of s.enemies) countThreat(neighbours, f, enemy, team);
  for (const scout of s.scouts) if (scout.team !== team) countThreat(neighbours, f, scout, team);
  let worst: ThreatenedSector | null = null;
  for (const entry of neighbours) if (entry.count > (worst?.count ?? 0)) worst = entry;
  return worst;
}

function countThreat(neighbours: ThreatenedSector[], f: Formation, enemy: Actor, team: Team): void {
  if (enemy.alive === false || enemy.airborne || !knownTo(enemy, team)) return;
  const { x, y } = jointPoint(enemy, f.jointTransform, true);
  for (const entry of neighbours) {
    const { lineX, startY, endY } = entry.sector;
    if (Math.abs(x - lineX) > THREAT_REACH || y < startY || y > endY) continue;
    entry.count++;
    entry.sumY += y;
  }
}

function supportSector(s: BattleState, f: Formation, u: Actor, threatened: ThreatenedSector): void {
  const { sector, sumY, count } = threatened;
  const y = clamp(sumY / count, sector.startY + 35, sector.endY - 35);
  const place = jointPoint({ x: sector.lineX - 90, y }, f.jointTransform);
  const job = u.reserveSupport;
  if (!job || job.returning || isFar(u.goal, place)) routeTo(s, u, place);
  u.reserveSupport = { sectorId: sector.id, lastThreat: s.elapsed, returning: false };
}

function isFar(a: Point, b: Point): boolean {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  return dx * dx + dy * dy > 70 * 70;
}

function comeHome(s: BattleState, u: Actor): void {
  const job = u.reserveSupport;
  if (!job || s.elapsed - job.lastThreat <= RESERVE_SECONDS) return;
  if (job.returning && isTravelling(u)) return;
  if (job.returning && isHome(s, u)) {
    u.reserveSupport = null;
    return;
  }
  job.returning = true;
  routeTo(s, u, u.jointHome);
}

/** It may also stand still because something has stopped it on its way. */
function isHome(s: BattleState, u: Actor): boolean {
  return !u.jointHome || isWithin(u, reachablePlace(s, u, u.jointHome), AT_HOME);
}
