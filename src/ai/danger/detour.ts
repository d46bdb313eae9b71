import type { Actor, BattleState } from '../../records/battleTypes';
import { routeInside } from '../../rules/battlefield/battlefieldOutline';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { segmentClear, type ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import { due } from '../../rules/dueTime';
import { safePlan } from '../../rules/navigation/safeRoutes';
import type { TacticalApi } from '../battleServices';
import { STANDING_PAD } from './hazards';

/** Seconds until an actor's way is looked at again. */
const PERIOD = 2;
/** Planned routes may pass a hazard this near. */
const ROUTE_PAD = 4;

/** Leads an actor round the hazard on its way. Where there is no way round, only a player's order crosses it. */
export function detour(s: BattleState, a: Actor, hazards: readonly ZoneFootprint[], api: TacticalApi): void {
  const crossed = crossedHazard(s, a, hazards, ROUTE_PAD);
  if (!crossed) return;
  const type = s.collisionMode === 'none' ? 'ghost' : movementProfile(a);
  const { reachable, points } = safePlan(s.nav, a, a.goal, type, hazards);
  if (reachable) {
    a.path = routeInside(points);
    a.pathIndex = 0;
    a.needsPath = false;
    a.blocked = false;
    leavePlanQueue(s, a);
  } else if (a.commandActive) {
    a.hazardPassThrough = crossed.id;
    planAnew(s, a, api);
  }
}

/** Asks for a new route when the next leg of the present one leads through a hazard. */
export function avoidCrossing(
  s: BattleState,
  a: Actor,
  hazards: readonly ZoneFootprint[],
  api: TacticalApi,
): void {
  if (!crossedHazard(s, a, hazards, STANDING_PAD)) return;
  planAnew(s, a, api);
}

/** At once, also in the middle of an escape. */
function planAnew(s: BattleState, a: Actor, api: TacticalApi): void {
  api.routeTo(s, a, a.goal, Boolean(a.avoidVision), true);
}

function crossedHazard(
  s: BattleState,
  a: Actor,
  hazards: readonly ZoneFootprint[],
  pad: number,
): ZoneFootprint | null {
  if (!due(s.elapsed, a.nextHazardRoute)) return null;
  const waypoint = a.path[a.pathIndex] ?? a.goal;
  for (const zone of hazards) {
    if (segmentClear(a, waypoint, zone, pad)) continue;
    a.nextHazardRoute = s.elapsed + PERIOD;
    return zone;
  }
  return null;
}

function leavePlanQueue(s: BattleState, a: Actor): void {
  if (s.queued.delete(a.id)) s.planQueue = s.planQueue.filter((id) => id !== a.id);
}
