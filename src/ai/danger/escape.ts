import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { contains, radiusAt, type ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import { bearing } from '../../rules/bearings';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { TacticalApi } from '../battleServices';
import { escapePoint, type Fugitive, weavingPath } from './escapePoint';
import { GOAL_PAD } from './hazards';
import { reactionNoise, runTo } from './panic';

/** Longest time until somebody notices the danger. */
const DELAY = 0.8;
const MODERN_DELAY = 0.15;
/** Seconds between two escape plans, and for which a new one holds. */
const PERIOD = 1.4;
const RUN = 0.4;
/** The part of a shelled area that counts as its middle. */
const SHELLED_CENTER = 0.72;
/** An actor going this near to its escape point needs no new route. */
const SAME_GOAL = 35;
/** Everybody throws himself down by turns of so many seconds, this part of the time. */
const PRONE_TURN = 2;
const PRONE_SHARE = 0.65;
/** Machines weave only for so long after they were hit. */
const SHELL_SHOCK = 3;

/** Whether the actor has noticed the zone, and its last escape plan is old enough. */
export function isReadyToEscape(s: BattleState, a: Actor, zone: ZoneFootprint, travels: boolean): boolean {
  const id = zone.id ?? '';
  if (a.hazardPending?.id !== id) {
    const delay = a.era === '2030' ? MODERN_DELAY : DELAY;
    a.hazardPending = { id, at: s.elapsed + reactionNoise(a.id, id.length) * delay };
  }
  if (s.elapsed < a.hazardPending.at) return false;
  const changedPace = a.reaction?.hazard && a.reaction.travelling !== travels;
  return changedPace || due(s.elapsed, a.nextHazardPlan);
}

export function escapeHazard(s: BattleState, fugitive: Fugitive, api: TacticalApi): void {
  const { a, zone, goal, travels, formation } = fugitive;
  const ordered = Boolean(a.commandActive);
  const blocked = contains(zone, goal, GOAL_PAD);
  const central = isCentral(a, zone);
  a.nextHazardPlan = s.elapsed + PERIOD;
  const onwards = travels && (!blocked || ordered);
  const point = escapePoint(fugitive, onwards ? bearing(a, goal) : bearing(zone, a));
  if (!point) return;

  a.reaction = {
    until: s.elapsed + RUN,
    resumeGoal: a.reaction?.resumeGoal ?? { x: a.goal.x, y: a.goal.y },
    resumeRush: a.reaction?.resumeRush ?? Boolean(a.avoidVision),
    hazard: true,
    travelling: travels,
    waiting: blocked,
  };
  if (formation) {
    formation.hazardDisturbed = true;
    formation.lastHazardAt = s.elapsed;
  }
  const crosses = travels && (ordered ? blocked : central && !blocked);
  a.hazardPassThrough = crosses ? (zone.id ?? null) : null;
  changePosture(s, a, travels && central);
  if (a.type === 'rocket') a.supportStage = 'evading';
  if (a.blocked || !isWithin(a.goal, point, SAME_GOAL)) runTo(s, a, point, api);
  if (!ordered && crosses && isNervous(s, a)) weave(a, point);
}

function isCentral(a: Actor, zone: ZoneFootprint): boolean {
  const reach = radiusAt(zone, bearing(zone, a)) * (zone.kind === 'rocket' ? 1 : SHELLED_CENTER);
  return Math.hypot(a.x - zone.x, a.y - zone.y) < reach;
}

function changePosture(s: BattleState, a: Actor, underFire: boolean): void {
  if (a.type !== 'infantry' && a.type !== 'scout') return;
  const lies = underFire && reactionNoise(a.id, Math.floor(s.elapsed / PRONE_TURN)) < PRONE_SHARE;
  a.posture = lies ? 'prone' : 'standing';
}

function isNervous(s: BattleState, a: Actor): boolean {
  if (a.era === '1970') return true;
  return a.bombardedAt !== undefined && s.elapsed - a.bombardedAt <= SHELL_SHOCK;
}

function weave(a: Actor, point: Point): void {
  const path = weavingPath(a, point);
  if (!path) return;
  a.path = path;
  a.pathIndex = 0;
  a.needsPath = false;
}
