import type { Actor, BattleState, DangerZone, Point } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { nearest } from '../../rules/battlefield/pathGrid';
import { plainHash } from '../../rules/battlefield/plainHash';
import { contains, footprint } from '../../rules/battlefield/zoneFootprints';
import type { TacticalApi } from '../battleServices';
import { travelling } from './hazards';
import { protectedLauncher, shielded } from './shelter';

/** Panic reaches so many times as far as the danger itself. */
const REACH = 3;
const LONGEST_DELAY = 0.8;
const DASH = 90;
const DASH_SECONDS = 1.8;

/** The first shell frightens enemies who stand around it and expect nothing. */
export function spreadPanic(s: BattleState, zone: DangerZone, api: TacticalApi): void {
  const { x, y, radius, id } = zone;
  const outline = footprint({ x, y, radius, id: `${id}:panic` }, REACH);
  for (const a of api.livingActors(s)) {
    if (a.team === zone.team || a.flying || a.airborne || !contains(outline, a)) continue;
    if (protectedLauncher(a) || shielded(s, a) || travelling(s, a)) continue;
    const delay = LONGEST_DELAY * reactionNoise(a.id, s.eventSequence);
    a.panicPending = { at: s.elapsed + delay, zoneId: id };
  }
}

/** A short run in any direction. */
export function dash(s: BattleState, a: Actor, api: TacticalApi): void {
  const angle = api.random(s) * 2 * Math.PI;
  a.panicPending = null;
  if (a.reaction?.hazard) return;
  a.reaction = {
    until: s.elapsed + DASH_SECONDS,
    resumeGoal: { x: a.goal.x, y: a.goal.y },
    resumeRush: Boolean(a.avoidVision),
  };
  const aim = { x: a.x + DASH * Math.cos(angle), y: a.y + DASH * Math.sin(angle) };
  runTo(s, a, nearest(aim, movementProfile(a)), api);
}

/** He leaves whatever he was doing, and keeps away from known strongpoints. */
export function runTo(s: BattleState, a: Actor, p: Point, api: TacticalApi): void {
  api.routeTo(s, a, p, true, true);
}

/** How an actor differs from the others in its reactions to shelling, in [0, 1). */
export function reactionNoise(id: string, salt: number): number {
  return plainHash(id, salt) / 4294967296;
}
