/*
 * Checks at intervals who stands in dangerous ground, has his goal there or would cross it, and
 * hands him on to an escape, a panic dash or a detour. One tick drops expired zones, then passes
 * through the living actors, and last looks at disturbed formations, so that these see the
 * reactions just set. Grounds are worked out once per tick for each combination of era and
 * movement and shared among the actors.
 */
import type { Actor, BattleState, Formation, Point } from '../../records/battleTypes';
import { contains, type ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import { due } from '../../rules/dueTime';
import { hazards as honouredHazards } from '../../rules/navigation/hazardOrderRules';
import type { TacticalApi } from '../battleServices';
import { dangerousZones, dropExpiredZones } from './dangerZones';
import { avoidCrossing, detour } from './detour';
import { escapeHazard, isReadyToEscape } from './escape';
import { commandHazards, GOAL_PAD, insideAny, isOnTheMarch, STANDING_PAD } from './hazards';
import { dash } from './panic';
import { protectedLauncher } from './shelter';

const PERIOD = 0.2;
/** A formation gathers again when nobody in it has had to run for so long. */
const CALM = 2;

/** Looks who stands in danger or is about to walk into it, and moves him. */
export function watchHazards(s: BattleState, api: TacticalApi): void {
  if (!due(s.elapsed, s.nextDangerCheck)) return;
  // Counted from the present time and not from the planned one, so a late tick isn't followed by
  // several checks to catch up.
  s.nextDangerCheck = s.elapsed + PERIOD;
  dropExpiredZones(s);
  const formations = new Map<string | null | undefined, Formation>();
  // The first formation with an id wins, as it does with the `find` in `travelling`.
  for (const f of s.formations) if (!formations.has(f.id)) formations.set(f.id, f);
  const known: KnownHazards = [];
  // Asked with the wider view of 2030, so an empty list lets the loop skip the work for both eras.
  const calm = dangerousZones(s, true).length === 0;
  for (const a of api.livingActors(s)) {
    if (a.airborne || (a.flying && a.era !== '2030') || protectedLauncher(a)) continue;
    if (calm && !a.panicPending) {
      forgetDanger(a);
      continue;
    }
    const formation = formations.get(a.formationId);
    const travels = isOnTheMarch(a, formation);
    watchActor(s, a, hazardsFor(s, known, a, travels), travels, formation, api);
  }
  for (const f of s.formations) if (f.hazardDisturbed) regroupWhenCalm(s, f, api);
}

/** The hazards of this tick, as each era sees them from a standstill and on the march. */
type KnownHazards = ZoneFootprint[][];

function hazardsFor(s: BattleState, known: KnownHazards, a: Actor, travels: boolean): ZoneFootprint[] {
  const warned = a.era === '2030';
  // Slots 0 and 1 are for actors without warning, 2 and 3 for those of 2030; the odd ones are for
  // the march. A travelling actor of 2030 uses 2 + 1 = 3.
  const index = (warned ? 2 : 0) + (travels ? 1 : 0);
  known[index] ??= commandHazards(s, dangerousZones(s, warned), travels);
  // With `dangerRadius` set the result depends on the actor, so it is worked out for each one and
  // not stored in the shared slot.
  return s.dangerRadius ? honouredHazards(s, a, known[index]) : known[index];
}

function watchActor(
  s: BattleState,
  a: Actor,
  hazards: readonly ZoneFootprint[],
  travels: boolean,
  formation: Formation | undefined,
  api: TacticalApi,
): void {
  // A commanded actor loses his panic before the test below, so that it can't keep him from the
  // early return.
  if (a.commandActive && a.panicPending) a.panicPending = null;
  if (hazards.length === 0 && !a.panicPending) {
    forgetDanger(a);
    return;
  }
  const threatened =
    a.reaction?.hazard || insideAny(hazards, a, STANDING_PAD) || insideAny(hazards, a.goal, GOAL_PAD);
  if (!threatened) {
    // Panic waits with him: it breaks out only where there is danger.
    detour(s, a, hazards, api);
    return;
  }
  if (a.panicPending && s.elapsed >= a.panicPending.at) dash(s, a, api);

  // During a reaction `a.goal` is only the place he runs to; what counts is where he wanted to go.
  // This also holds right after the dash above, which stores the former goal.
  const goal = a.reaction?.resumeGoal ?? a.goal;
  const around = firstAround(hazards, a);
  // He is out of the fire but his former goal isn't, so he stays where he is instead of starting
  // another escape.
  const waitsOutside = a.reaction?.hazard && !around && insideAny(hazards, goal, GOAL_PAD);
  if (waitsOutside) return;
  // The ground he stands in comes before the one around his goal. The goal is tested here with 20,
  // but above with 25: one that lies 22 outside the outline counts as threatened yet finds no
  // zone, and only the crossing is looked at.
  const zone = around ?? firstAround(hazards, goal);
  if (!zone) {
    forgetDanger(a);
    if (!a.reaction) avoidCrossing(s, a, hazards, api);
  } else if (isReadyToEscape(s, a, zone, travels)) {
    escapeHazard(s, { a, zone, hazards, goal, travels, formation }, api);
  }
}

/**
 * Leaves the reaction alone; `keepsEscaping` decides when that is over. Without the pass-through
 * mark the zone is an obstacle to his routes again.
 */
function forgetDanger(a: Actor): void {
  if (a.hazardPending) a.hazardPending = null;
  if (a.hazardPassThrough) a.hazardPassThrough = null;
}

function firstAround(hazards: readonly ZoneFootprint[], point: Point): ZoneFootprint | undefined {
  for (const zone of hazards) if (contains(zone, point, STANDING_PAD)) return zone;
  return undefined;
}

/** Its members go back to their stations once nobody has to run any more. */
function regroupWhenCalm(s: BattleState, f: Formation, api: TacticalApi): void {
  // Exactly two seconds are not enough. A formation without a recorded time counts from the start
  // of the battle.
  if (s.elapsed - (f.lastHazardAt ?? 0) <= CALM) return;
  for (const a of api.livingActors(s)) {
    if (a.team === 0 && a.formationId === f.id && a.reaction?.hazard) return;
  }
  // Keeps the next ticks from regrouping again until something disturbs the formation anew.
  f.hazardDisturbed = false;
  api.regroup(s, f);
}
