import type { Actor, BattleState, Point, ScoutSlot, Team } from '../../records/battleTypes';
import { isShort, isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { noise } from '../../rules/formations/stableNoise';
import { emit } from '../events/eventLog';
import { routeTo } from '../motion/routeRequests';
import { supplyEra } from '../research/supplyEra';
import { BASES } from '../state/battleTables';
import { livingActors } from '../state/forces';
import { addScout } from './createScout';

/** From this 2030 wave on, a team has no scouts left to send. */
const LAST_WAVE = 6;
const REPLACEMENT_PERIOD = 60;
/** A scout so near to the post has taken it over. */
const AT_POST = 35;
const RETRY_PERIOD = 3;
/** Routes to a barracks end on a ring around it; whoever never left that ring comes all the way back. */
const HOME_RADIUS = 235;
const STILL_HOME_RADIUS = 25;

/** Whether nobody can leave a team's barracks: it is lost, or enemies stand around it. */
export function staffBlocked(s: BattleState, team: Team): boolean {
  const base = s.bases[team];
  if (base.capturedBy != null) return true;
  const { x, y, captureRadius } = base;
  for (const a of livingActors(s)) {
    if (a.team === team || a.airborne || a.flying || a.type === 'aircraft') continue;
    if (isShort(a.x - x, a.y - y, captureRadius)) return true;
  }
  return false;
}

/** Sends a scout from the barracks to a sector's post. */
export function dispatchPatrol(s: BattleState, slot: ScoutSlot, team: Team = 0): Actor | null {
  if (hasNoScoutsLeft(s, team)) return null;
  if (staffBlocked(s, team)) {
    slot.scoutId = null;
    slot.needsReplacement = true;
    return null;
  }
  const scout = addScout(s, gate(s, slot, team), slot, 'barracks', supplyEra(s, team), team);
  scout.patrolSlot = slot.id;
  slot.scoutId = scout.id;
  slot.needsReplacement = false;
  emit(s, 'scout_dispatched', { unitId: scout.id, sector: slot.id, team });
  return scout;
}

/** Once a minute the barracks fill the posts that have lost their scouts. */
export function resumePatrols(s: BattleState): void {
  if (s.elapsed < (s.nextScoutReplacement ?? REPLACEMENT_PERIOD)) return;
  s.nextScoutReplacement = s.elapsed + REPLACEMENT_PERIOD;
  for (const team of [0, 1] as const) {
    if (hasNoScoutsLeft(s, team) || staffBlocked(s, team)) continue;
    for (const slot of slotsOf(s, team)) if (slot.needsReplacement) dispatchPatrol(s, slot, team);
  }
}

/** A scout was hit: somebody else is to take his post. If he lives, he waits there for his relief. */
export function replenishPatrol(s: BattleState, scout: Actor): void {
  if (!scout.patrolSlot || (scout.alive && hasNoScoutsLeft(s, scout.team))) return;
  const slot = findSlot(s, scout.team, scout.patrolSlot);
  if (slot?.scoutId !== scout.id) return;
  scout.patrolSlot = null;
  slot.scoutId = null;
  slot.needsReplacement = true;
  if (!scout.alive) return;
  scout.source = 'awaiting_relief';
  scout.reliefForSlot = slot.id;
  routeTo(s, scout, slot);
}

/** Relieved scouts go home, and scouts who got stuck try again. */
export function scoutHandoffs(s: BattleState): void {
  for (const scout of s.scouts) {
    if (!scout.alive) continue;
    if (scout.source === 'awaiting_relief') awaitRelief(s, scout);
    keepGoing(s, scout);
  }
}

/** Takes scouts who have come home off the field. */
export function recoverScouts(s: BattleState): void {
  if (!s.scouts.some(isHome)) return;
  s.scouts = s.scouts.filter((scout) => {
    if (!isHome(scout)) return true;
    s.actorIndex.delete(scout.id);
    if (scout.team === 0) s.recoveredScoutPeople += scout.members ?? 1;
    return false;
  });
}

function hasNoScoutsLeft(s: BattleState, team: Team): boolean {
  return s.modernBatches[team] >= LAST_WAVE;
}

function slotsOf(s: BattleState, team: Team): ScoutSlot[] {
  return team === 0 ? s.scoutSlots : s.enemyScoutSlots;
}

function findSlot(s: BattleState, team: Team, id: string | null | undefined): ScoutSlot | undefined {
  return slotsOf(s, team).find((slot) => slot.id === id);
}

/** Scouts leave their barracks on all sides. */
function gate(s: BattleState, slot: ScoutSlot, team: Team): Point {
  const key = `${slot.id}_${s.actorSequence}`;
  const angle = noise(key, 165) * 2 * Math.PI;
  const distance = 15 + noise(key, 166) * 60;
  const base = BASES[team];
  return { x: base.x + Math.cos(angle) * distance, y: base.y + Math.sin(angle) * distance };
}

function awaitRelief(s: BattleState, scout: Actor): void {
  if (hasNoScoutsLeft(s, scout.team)) {
    scout.source = 'barracks';
    scout.reliefForSlot = null;
    routeTo(s, scout, scout.home);
    return;
  }
  const slot = findSlot(s, scout.team, scout.reliefForSlot);
  const relief = slot?.scoutId ? s.actorIndex.get(slot.scoutId) : undefined;
  if (!slot || !relief?.alive || relief.reaction || !isWithin(relief, slot, AT_POST)) return;
  scout.source = 'returning';
  scout.reliefForSlot = null;
  routeTo(s, scout, BASES[scout.team]);
  emit(s, 'scout_relief_complete', { unitId: scout.id, replacement: relief.id, sector: slot.id });
}

function keepGoing(s: BattleState, scout: Actor): void {
  if (scout.reaction || scout.needsPath) return;
  if (!scout.blocked && scout.pathIndex < scout.path.length) return;
  const destination = scout.source === 'returning' ? BASES[scout.team] : scout.home;
  if (!destination || isWithin(scout, destination, 20) || !due(s.elapsed, scout.retryHomeAt)) return;
  scout.retryHomeAt = s.elapsed + RETRY_PERIOD;
  routeTo(s, scout, destination);
}

function isHome(scout: Actor): boolean {
  if (scout.source !== 'returning' || scout.reaction || !scout.alive) return false;
  return isWithin(scout, BASES[scout.team], scout.leftBarracks ? HOME_RADIUS : STILL_HOME_RADIUS);
}
