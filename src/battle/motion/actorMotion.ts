import type { Actor, BattleState } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import { BASES } from '../state/battleTables';
import { exitBarracks } from './barracksExit';
import { BARRACKS_RADIUS } from './barracksGround';
import { fly } from './flightMotion';
import { walk } from './footMotion';
import { drive } from './motorMotion';
import { isMotor, isPersonnel } from './movementKinds';
import { lookForWay } from './routeRequests';

/** Seconds until an actor without a way looks again: danger zones come and go. */
const WAY_RETRY_SECONDS = 3;

/** Moves an actor along its route for one step. Runs for every actor in every step. */
export function move(s: BattleState, a: Actor, dt: number): void {
  if (exitBarracks(s, a, dt)) return;
  if (a.posture === 'crouched' && staysToFight(s, a)) {
    a.currentSpeed = 0;
    return;
  }
  if (a.posture === 'prone' && a.commandActive) getUpAfterFight(s, a);
  if (a.leftBarracks !== true) noticeLeaving(a);
  if (a.blocked && due(s.elapsed, a.replanAfter)) {
    a.replanAfter = s.elapsed + WAY_RETRY_SECONDS;
    lookForWay(s, a);
  }
  if (a.flying) fly(s, a, dt);
  else if (isMotor(a)) drive(s, a, dt);
  else walk(s, a, dt);
}

/** A crouching soldier holds and fights; under a player's order he lies down and crawls on. */
function staysToFight(s: BattleState, a: Actor): boolean {
  if (a.combatUntil === undefined || s.elapsed >= a.combatUntil || !isPersonnel(a)) return false;
  if (a.commandActive) {
    a.posture = 'prone';
    return false;
  }
  return Boolean(a.targetId) && !a.reaction;
}

/** Nobody else tells a soldier under an order: he would crawl all the way, and his formation wait for him. */
function getUpAfterFight(s: BattleState, a: Actor): void {
  if (a.combatUntil === undefined || s.elapsed < a.combatUntil || a.coverState || a.reaction) return;
  a.posture = 'standing';
}

function noticeLeaving(a: Actor): void {
  if (!isWithin(a, BASES[a.team], BARRACKS_RADIUS)) a.leftBarracks = true;
}
