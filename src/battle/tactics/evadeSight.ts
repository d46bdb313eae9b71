/*
 * Makes a formation with the shape 避战 run from the nearest enemy that one of its members can see,
 * and brings it back when none is left in sight. Each call looks for the threat anew; `evading`
 * and `evasionGoal` on the formation carry the flight from one call to the next. The order's own
 * task and goal stay untouched, so there is something to return to.
 */
import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { nearest } from '../../rules/battlefield/pathGrid';
import { clamp } from '../../rules/clamp';
import { isWithin, squaredDistance } from '../../rules/distances';
import { formationMembers } from '../state/forces';
import { assignFormation } from '../stations/formationStations';
import { enterStage } from './contactCycle';

/** How far a formation flees from the nearest enemy in sight. */
const FLIGHT = 600;
const SIGHT_MARGIN = 60;
const EDGE = 50;

/** A formation that shuns battle runs from enemies in sight. True while it does. */
export function evadeSight(s: BattleState, f: Formation, center: Point, enemies: readonly Actor[]): boolean {
  if (f.shape !== '避战' || f.explicit || f.officerTactics || s.personalProfiles) return false;
  const threat = nearestThreat(s, f, center, enemies);
  if (threat) flee(s, f, center, threat);
  else if (f.evading) stopFleeing(s, f, center);
  return threat !== null;
}

/**
 * Nearness is measured from the centre, sight from the single members. The distance is compared
 * first, which spares the sight check for enemies farther off than the best so far.
 */
function nearestThreat(s: BattleState, f: Formation, center: Point, enemies: readonly Actor[]): Actor | null {
  const members = formationMembers(s, f);
  let threat: Actor | null = null;
  let shortest = Number.POSITIVE_INFINITY;
  for (const enemy of enemies) {
    const distance = squaredDistance(enemy, center);
    // Of two at the same distance the later one counts.
    if (distance > shortest || !isSeen(members, enemy)) continue;
    threat = enemy;
    shortest = distance;
  }
  return threat;
}

function isSeen(members: readonly Actor[], enemy: Actor): boolean {
  for (const u of members) {
    if (isWithin(enemy, u, u.visionRange + SIGHT_MARGIN)) return true;
  }
  return false;
}

function flee(s: BattleState, f: Formation, center: Point, threat: Point): void {
  // Points from the threat through the centre. With the centre at x 1500 and the enemy at 1800 on
  // the same height, the flight leads to x 900.
  const angle = Math.atan2(center.y - threat.y, center.x - threat.x);
  const refuge = nearest(
    {
      x: clamp(center.x + Math.cos(angle) * FLIGHT, EDGE, WIDTH - EDGE),
      y: clamp(center.y + Math.sin(angle) * FLIGHT, EDGE, HEIGHT - EDGE),
    },
    'vehicle',
  );
  const old = f.evading ? f.evasionGoal : null;
  // A refuge that shifted by no more than 200 is not worth new stations; the members keep running
  // to the old one. A goal left from an earlier flight is ignored, because `old` is null unless
  // the formation is evading.
  if (old && isWithin(refuge, old, 200)) return;
  f.evading = true;
  f.evasionGoal = { x: refuge.x, y: refuge.y };
  enterStage(s, f, 'rush');
  assignFormation(s, f, f.evasionGoal);
}

function stopFleeing(s: BattleState, f: Formation, center: Point): void {
  f.evading = false;
  enterStage(s, f, f.hold ? 'defend_hold' : 'rush');
  // A holding formation goes back to its anchor, or stays around its centre if it has none;
  // another one heads for its goal again.
  assignFormation(s, f, f.hold ? (f.defenseAnchor ?? center) : f.goal);
}
