import type { Actor, BattleState, DangerZone, Formation } from '../../records/battleTypes';
import { contains, footprint, type ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import { isShort } from '../../rules/distances';
import { hazards as honouredHazards } from '../../rules/navigation/hazardOrderRules';
import { respectedZones } from './dangerZones';
import { protectedLauncher, shelters } from './shelter';

/** So near to its outline counts as inside a hazard: for somebody who stands there, and for his goal. */
export const STANDING_PAD = 20;
export const GOAL_PAD = 25;
/** An actor nearer to its goal than this has arrived. */
const ARRIVED = 60;

/** How much larger than the fire area the dangerous ground is. On the march one dares to come nearer. */
export function factor({ kind, hits }: DangerZone, moving = false): number {
  if (kind === 'rocket') return moving ? 0.8 * 0.8 : 0.8 * 1.05;
  if (hits < 2) return 2;
  return moving ? 0.7 : 1.05;
}

/** The dangerous ground of a zone. Callers share the record: marks on it are seen by all of them. */
export function hazard(s: BattleState, zone: DangerZone, moving = false): ZoneFootprint {
  const ground = footprint(zone, factor(zone, moving));
  ground.exclusions ??= shelters(s);
  return ground;
}

/** The dangerous grounds as obstacles that no route may cross. */
export function commandHazards(s: BattleState, list: readonly DangerZone[], moving = true): ZoneFootprint[] {
  const grounds: ZoneFootprint[] = [];
  for (const zone of list) {
    const ground = hazard(s, zone, moving);
    ground.hard = true;
    ground.margin = 0;
    ground.halfRadiusRule = true;
    grounds.push(ground);
  }
  return grounds;
}

/** What the routes of an actor have to avoid. */
export function hazardObstacles(s: BattleState, u: Actor): ZoneFootprint[] {
  if (protectedLauncher(u)) return [];
  const grounds = hazardsFor(s, u);
  if (grounds.length === 0) return grounds;
  const escaping = Boolean(u.reaction?.hazard);
  return grounds.filter((ground) => {
    if (ground.id === u.hazardPassThrough) return false;
    return !(escaping && contains(ground, u, STANDING_PAD));
  });
}

/** Whether an escape goes on, because the ground is still under fire; otherwise it is over. */
export function keepsEscaping(s: BattleState, u: Actor): boolean {
  const { reaction } = u;
  if (!reaction?.hazard) return false;
  const grounds = hazardsFor(s, u);
  if (insideAny(grounds, u, STANDING_PAD) || insideAny(grounds, reaction.resumeGoal, GOAL_PAD)) {
    reaction.until = s.elapsed + 0.25;
    return true;
  }
  u.hazardPassThrough = null;
  u.posture = u.coverState ? 'prone' : 'standing';
  return false;
}

export function travelling(s: BattleState, u: Actor): boolean {
  return isOnTheMarch(u, u.formationId ? s.formations.find(({ id }) => id === u.formationId) : undefined);
}

/** Members of a formation travel as long as it does; others, until they have arrived. */
export function isOnTheMarch(u: Actor, f: Formation | undefined): boolean {
  if (!f) return Boolean(u.goal) && !isShort(u.goal.x - u.x, u.goal.y - u.y, ARRIVED);
  return !f.hold && (f.stage === 'advance' || f.stage === 'rush' || f.stage === 'defend_move');
}

export function insideAny(
  grounds: readonly ZoneFootprint[],
  point: { x: number; y: number },
  pad: number,
): boolean {
  for (const ground of grounds) if (contains(ground, point, pad)) return true;
  return false;
}

function hazardsFor(s: BattleState, u: Actor): ZoneFootprint[] {
  const list = respectedZones(s, u);
  if (list.length === 0) return [];
  const grounds = commandHazards(s, list, travelling(s, u));
  return s.dangerRadius ? honouredHazards(s, u, grounds) : grounds;
}
