import type { Team } from '../../records/battleTypes';
import { COMMANDER } from '../../rules/commander';
import { reasonOf } from '../../rules/reasonOf';
import { entrustAway } from './awayPlayers';
import { waitForOpening } from './openingDeployment';
import { rechargeTeams } from './reconShares';
import { sendFrames } from './seatDelivery';
import { allocate, syncEnemyReinforcementOwners } from './seatOwnership';
import { formationsOf, type Session, wallTime } from './session';

/** ms between two passes. */
const PASS = 100;
/** Seconds of the battle in one tick. */
const TICK = 0.05;
/** Seconds that a pass makes up for at most: after a stall the battle goes on slowly and doesn't jump. */
const MOST_CREDIT = 0.25;
const TICKS_PER_SECOND = 20;

export function startLoop(session: Session): void {
  session.timer = setInterval(() => step(session), PASS);
}

export function stopLoop(session: Session): void {
  if (session.timer !== null) clearInterval(session.timer);
  session.timer = null;
}

/** One pass: the battle catches up with the clock, and everybody is told. */
function step(session: Session): void {
  const { s, context } = session;
  try {
    if (s.result) finish(session);
    else if (waitForOpening(session)) showOpening(session);
    else if (session.disposed || isHeld(session) || context.players().length === 0) rest(session);
    else play(session);
  } catch (error) {
    stopLoop(session);
    context.broadcast({ type: 'battle.error', message: '战局运行异常，已停止，未切换为本地模拟' });
    console.error('Battle engine stopped:', context.roomId, reasonOf(error));
  }
}

/** The last frames bring the result. */
function finish(session: Session): void {
  stopLoop(session);
  if (session.finalBroadcast || session.disposed) return;
  session.finalBroadcast = true;
  sendFrames(session, true);
  session.context.finished?.();
}

/** Steps a battle without a clock, for tests. */
export function advance(session: Session, seconds: number): void {
  const { s, options } = session;
  if (!options.manual || !(seconds >= 0 && seconds <= 30)) {
    throw new Error('Manual advance is for isolated tests only');
  }
  if (!waitForOpening(session)) {
    for (let time = 0; time + 0.049 < seconds && !s.result; time += TICK) {
      session.tickCount++;
      move(session);
      if (session.tickCount % TICKS_PER_SECOND === 0) keepUp(session);
    }
  }
  if (s.result) finish(session);
  else sendFrames(session);
}

function showOpening(session: Session): void {
  rest(session);
  session.carry = 0;
  sendFrames(session);
}

/** The battle stands still, and this time doesn't count. */
function rest(session: Session): void {
  session.lastWall = wallTime();
}

/** A battle that goes on from a save waits until everybody is there: until then nobody gets its frames. */
function isHeld({ options, isResumed }: Session): boolean {
  return isResumed && options.now?.() === 0;
}

function play(session: Session): void {
  const { s } = session;
  const now = wallTime();
  session.carry += Math.min(MOST_CREDIT, (now - session.lastWall) / 1000);
  session.lastWall = now;
  while (session.carry >= TICK && !s.result) {
    session.carry -= TICK;
    session.tickCount++;
    if (session.tickCount % TICKS_PER_SECOND === 0) keepUp(session);
    move(session);
  }
  if (s.result) finish(session);
  else sendFrames(session);
}

function move(session: Session): void {
  const { model, s } = session;
  if (s.delegated) model.stepDelegated(s, TICK);
  else model.step(s, TICK);
  syncEnemyReinforcementOwners(session);
  rechargeTeams(session);
}

/** Once a second of the battle. */
function keepUp(session: Session): void {
  session.model.network.tickEnemy(session.s);
  allocate(session);
  entrustAway(session);
  callSupport(session, 0);
  callSupport(session, 1);
}

function callSupport(session: Session, team: Team): void {
  const { model, s, ownFire, ownRecon, teamRecon } = session;
  for (const f of formationsOf(session, team)) {
    const owner = f.officerId === COMMANDER ? f.networkOwner : null;
    const fire = owner && ownFire.get(owner);
    const recon = owner && ownRecon.get(owner);
    if (fire && recon) model.commanderSupport(s, f, team, fire, recon, teamRecon[team]);
  }
}
