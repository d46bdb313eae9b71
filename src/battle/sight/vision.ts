/*
 * Works out what each team can see. `visibilityQuery` gathers a team's observers (living actors,
 * fallen ones whose sight lasts, the barracks, flyover trails and labs at work) and turns them
 * into one test for points. `updateVision` asks that test for both teams and stores the answers in
 * `known` for team 0 and `enemyKnown` for team 1, so the flags hold the state of the last pass.
 * `observed` answers for a single point and team 0 directly, without building the list.
 */
import { illuminated, skyTrails } from '../../ai/flyovers/flightCourse';
import type { BattleState, DeathVision, Lab, Point, Team } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { WEAPONS } from '../../rules/combat/weaponTable';
import { isWithin } from '../../rules/distances';
import { BASES, RESEARCH_SECONDS } from '../state/battleTables';
import { livingActors } from '../state/forces';
import { coverageQuery, type Observer } from './coverageGrid';

export type { Observer } from './coverageGrid';

export const BARRACKS_VISION = 180;
const FLYOVER_VISION = 380;

/** Decides anew who is seen by whom: a sighting lasts until the next look. */
export function updateVision(s: BattleState): void {
  const actors = livingActors(s);
  const seenByLeft = visibilityQuery(s, 0, actors);
  const seenByRight = visibilityQuery(s, 1, actors);
  for (const contact of s.contacts) contact.known = contact.active && seenByLeft(contact);
  for (const a of actors) {
    // A helicopter counts as exposed only while `revealedUntil` lies after the present time; unset
    // reads as 0 and keeps it hidden. Its own team knows it regardless.
    const exposed = a.modernRole !== 'helicopter' || (a.revealedUntil ?? 0) > s.elapsed;
    a.known = a.team === 0 || (exposed && seenByLeft(a));
    a.enemyKnown = a.team === 1 || (exposed && seenByRight(a));
  }
  for (const lab of s.research) markSite(lab, seenByLeft, seenByRight);
  for (const base of s.bases) markSite(base, seenByLeft, seenByRight);
}

/** Whether the left side sees the point now. For many points at once `visibilityQuery` is quicker. */
export function observed(s: BattleState, point: Point): boolean {
  if (illuminated(s, point, WIDTH, HEIGHT)) return true;
  // Range comes before the line of sight, so `clearSight` is asked only about points within reach.
  const sees = (observer: Point, range: number) =>
    range > 0 && isWithin(observer, point, range) && s.physicsRuntime.clearSight(s, observer, point);
  return (
    sees(BASES[0], BARRACKS_VISION) ||
    livingActors(s).some((a) => a.team === 0 && sees(a, a.visionRange)) ||
    retainedVision(s, 0).some((sight) => sees(sight, sight.visionRange)) ||
    s.research.some((lab) => lab.team === 0 && looksOut(lab) && sees(lab, labVisionRange(lab)))
  );
}

/** A test for points that the team sees now; only the given actors look out for it. */
export function visibilityQuery(
  s: BattleState,
  team: Team = 0,
  actors: readonly Observer[] = livingActors(s),
): (point: Point) => boolean {
  const observers: Observer[] = [];
  for (const a of actors) if (a.team === team) observers.push(a);
  for (const sight of retainedVision(s, team)) observers.push(sight);
  // The barracks looks out even when the actor list is empty.
  const { x, y } = BASES[team];
  observers.push({ x, y, team, visionRange: BARRACKS_VISION });
  for (const point of skyTrails(s, WIDTH, HEIGHT, team)) {
    observers.push({ x: point.x, y: point.y, team, visionRange: FLYOVER_VISION, skyTrail: true });
  }
  for (const lab of s.research) {
    if (lab.team !== team || !looksOut(lab)) continue;
    observers.push({ x: lab.x, y: lab.y, team, visionRange: labVisionRange(lab) });
  }
  return coverageQuery(s, observers);
}

/** What the team's fallen observers still see. */
export function retainedVision(s: BattleState, team: Team): DeathVision[] {
  // Sight ends exactly at `expiresAt`, and a battle without the list yields an empty array.
  return s.deathVision?.filter((sight) => sight.team === team && sight.expiresAt > s.elapsed) ?? [];
}

export function labVisionRange(lab: Lab): number {
  // Completed research widens the range by 30 percent, but the lab adds sight only while
  // `looksOut` holds.
  return WEAPONS.lab_cannon.visionRange * (lab.research >= RESEARCH_SECONDS ? 1.3 : 1);
}

function looksOut(lab: Lab): boolean {
  return lab.health > 0 && lab.status === 'researching';
}

function markSite(
  site: Point & { team: Team; known?: boolean; enemyKnown?: boolean },
  seenByLeft: (point: Point) => boolean,
  seenByRight: (point: Point) => boolean,
): void {
  site.known = site.team === 0 || seenByLeft(site);
  site.enemyKnown = site.team === 1 || seenByRight(site);
}
