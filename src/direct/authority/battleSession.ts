/*
 * Builds a battle session and gives the host one object whose methods all work on it. The forces
 * are in place before the loop starts: they are restored from a checkpoint or dealt out among the
 * players. Joining, leaving and disposal are handled here, while commands, roster changes, votes
 * and saves go to their own modules with the same session.
 */
import type { BattleModel } from '../../battle/battleModel';
import { ERAS } from '../../rules/eras';
import { takeCommand } from './awayPlayers';
import { beginCountdown } from './openingDeployment';
import { watchLooks } from './personalUnits';
import { clean } from './publicCopy';
import { shareRecon } from './reconShares';
import { changeRoster } from './rosterChange';
import { lastSequence, onCommand } from './seatCommands';
import { send } from './seatDelivery';
import { allocate, regroupPlayer } from './seatOwnership';
import {
  type BattleSession,
  createSession,
  memberOf,
  type Session,
  type SessionContext,
  type SessionOptions,
} from './session';
import { checkpoint, restore } from './sessionCheckpoint';
import { advance, startLoop, stopLoop } from './sessionLoop';
import { giveUp } from './surrenderVote';

export type CreateBattle = typeof createBattle;

/**
 * One battle for two to six players. The host hands in who is there and how to reach them; everything else happens
 * here, and in the same way in a worker, in Node and in a test.
 */
export function createBattle(
  model: BattleModel,
  context: SessionContext,
  options: SessionOptions = {},
): BattleSession {
  const session = createSession(model, context, options);
  // A restored battle is not dealt out again, which would undo the ownership that the checkpoint
  // brought.
  if (options.resume) restore(session, options.resume);
  else shareForces(session);
  // With manual set no loop is started, and time moves when the caller uses advance.
  if (!options.manual) startLoop(session);
  return {
    onJoin: (player, role) => join(session, player, role),
    onLeave: (player) => leave(session, player),
    onCommand(player, command) {
      // The command runs as a callback inside watchLooks, so that function decides what happens
      // before and after it.
      watchLooks(session, player, command, () => onCommand(session, player, command));
    },
    onRoster: (next) => changeRoster(session, next),
    giveUp: (player) => giveUp(session, player),
    checkpoint: () => checkpoint(session),
    getResult: () => clean(session.s.result),
    lastSequence: (player) => lastSequence(session, player),
    advance: (seconds) => advance(session, seconds),
    dispose: () => dispose(session),
  };
}

function shareForces(session: Session): void {
  allocate(session);
  // Comes after allocate, because regrouping works with what a player already owns.
  for (const { player } of session.roster) for (const era of ERAS) regroupPlayer(session, player, era);
  shareRecon(session, 0);
  shareRecon(session, 1);
}

function join(session: Session, player: string, { spectator = false } = {}): void {
  const { spectators } = session;
  if (spectator) {
    spectators.add(player);
  } else {
    // He may have been watching until now; taking a seat ends that.
    spectators.delete(player);
    const seat = memberOf(session, player);
    // Thrown before the countdown begins and before anything is sent or announced.
    if (!seat) throw new Error('No player seat');
    beginCountdown(session);
    // Before send, so that the first view he gets already has his regiments back from the
    // officers.
    takeCommand(session, seat);
  }
  send(session, player);
  if (!spectator) announce(session, player, true);
}

/** His forces go on with their last orders, until his officers take over or he comes back. */
function leave(session: Session, player: string): void {
  // What he was sent and told is forgotten, so a later join starts without it.
  session.views.sent.delete(player);
  session.told.delete(player);
  session.spectators.delete(player);
  announce(session, player, false);
}

function announce(session: Session, player: string, joined: boolean): void {
  const member = memberOf(session, player);
  // Somebody without a seat comes and goes unannounced.
  if (!member) return;
  const { faction, name = '' } = member;
  // An empty title or one that is no string gives way to the general one.
  const title = typeof member.title === 'string' && member.title ? member.title : '指挥官';
  session.context.broadcast({ type: 'battle.presence', player, faction, name, title, joined });
}

function dispose(session: Session): void {
  session.disposed = true;
  stopLoop(session);
  // Empties the maps and sets that are direct fields of the session. The loop is stopped before
  // this, and the model gets the state last.
  for (const part of Object.values(session)) if (part instanceof Map || part instanceof Set) part.clear();
  session.model.dispose(session.s);
}
