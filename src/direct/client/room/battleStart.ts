/*
 * Starts a battle from the host's side. startBattle checks that it is time, tells the guests, puts
 * the session into loading, welcomes every player and then opens the pipe to the worker that runs
 * the battle. Activation follows later, when the pipe is ready and all displays are loaded. An
 * exception on the way closes the session, because some guests may already have been told to
 * start.
 */
import { utf8 } from '../../../network/wire/wireText';
import { reasonOf } from '../../../rules/reasonOf';
import type { DirectRoom, PersonalAppearance, SaveHeader } from '../../directRoom';
import { createAuthorityPipe } from '../host/authorityPipe';
import { canAdmit } from './admission';
import { askActivation, beginLoading } from './battleLoading';
import { sendControl } from './controlMessages';
import { depart } from './departure';
import { clearInvite, sendNews } from './hostAdmission';
import type { RoomSession } from './roomTypes';
import { newId } from './seats';

/** A room's first battle, the next one after it has ended or before, or one that was cut off. */
export type Start = 'first' | 'rematch' | 'replace' | 'restore';

/** Begins a battle for everybody in the room. False: this isn't the time for it. */
export function startBattle(session: RoomSession, start: Start): boolean {
  const { room, localPlayer, guests } = session;
  if (!room || !localPlayer || !canStart(session, room, start)) return false;
  const isNext = start === 'rematch' || start === 'replace';
  try {
    // Has to come while the state is still 'battle', since depart does nothing in any other. The
    // guests hear that the host's team has lost before they hear of the next battle.
    if (start === 'replace') depart(session);
    clearInvite(session);
    sendNews(session);
    const { pipe: last } = session;
    // Detached before it is closed: the closed listener ends the session only for the pipe that
    // the session still holds.
    session.pipe = null;
    last?.close();
    // A next battle needs an id of its own, because guests refuse one that equals the room's or
    // the last battle's. A first or restored battle keeps the room's id.
    const battleId = isNext ? newId(session.environment.crypto) : room.id;
    for (const seat of guests.values()) {
      // Flags left over from the last battle would let activation go ahead before the guests have
      // loaded this one.
      Object.assign(seat, { loaded: false, active: false });
      const { player, link } = seat;
      const call = {
        first: { type: 'direct.start' },
        rematch: { type: 'direct.start', battleId },
        replace: { type: 'direct.start', battleId },
        restore: { type: 'direct.restore', room, player },
      }[start];
      // A first start carries no battleId, and a waiting guest rejects one that does. If a guest
      // can't be reached, sendControl throws and the session is closed.
      sendControl(session, link, call);
    }
    beginLoading(session, battleId);
    // Follows the start on the same link, so the guest is already loading and hands the welcome to
    // his listener as a packet of the battle.
    for (const { player, link } of guests.values()) sendControl(session, link, welcome(battleId, player));
    const own = utf8(JSON.stringify(welcome(battleId, localPlayer)));
    session.options.listener?.packet?.({ binary: false, data: own });
    // This page may have found a fault in what it has just heard.
    if (session.isClosed) return false;
    openPipe(session, { ...room, id: battleId }, localPlayer, start === 'restore');
    session.notify();
    return !session.isClosed;
  } catch (error) {
    session.close(reasonOf(error));
    return false;
  }
}

/**
 * A first or restored battle starts from the waiting room, the other two out of a battle. Only a
 * rematch also asks the pipe, while a replacement may cut the battle short.
 */
function canStart(session: RoomSession, { roster }: DirectRoom, start: Start): boolean {
  const { state, pipe, hostSide } = session;
  const isTime = {
    first: state === 'waiting',
    rematch: state === 'battle' && pipe?.status().canRematch === true,
    replace: state === 'battle',
    restore: state === 'waiting',
  }[start];
  // Both teams need at least one seat: teams 0, 0, 1 will do, but 0, 0 won't.
  const hasOpponents = [0, 1].every((team) => roster.some((seat) => seat.team === team));
  return canAdmit(session) && hostSide && isTime && hasOpponents;
}

function welcome(roomId: string, player: string): object {
  const type = 'room.welcome';
  return { type, roomId, player, lastCommandSequence: 0, region: 'direct', spectator: false };
}

function openPipe(session: RoomSession, room: DirectRoom, localPlayer: string, resume: boolean): void {
  const { options, rules, environment, guests } = session;
  const { listener } = options;
  // The room already bears the battle's id here, so the header names this battle. Without a header
  // the field is left out of the worker's room.
  const saveHeader = headerOf(session, room);
  const pipe = createAuthorityPipe({
    worker: options.authorityWorker(),
    rules,
    room: {
      ...room,
      appearances: appearancesOf(session, localPlayer),
      ...(saveHeader && { saveHeader }),
      ...(resume && { resume }),
    },
    localPlayer,
    remotePlayers: [...guests.keys()],
    prepareOpening: true,
    localFrames: true,
    environment,
    listener: {
      saveFailed: () => options.saveFailed?.(),
      closed(reason) {
        // A pipe that has been replaced may still report its end, which must not close the session
        // of the next battle.
        if (session.pipe === pipe) session.close(reason);
      },
      // The host's display may be loaded before the pipe is ready, or after. Activation needs
      // both, so it is tried from here and from loaded.
      ready() {
        listener?.preparing?.();
        askActivation(session);
      },
      local({ binary, data, localFrame }, done) {
        listener?.packet?.({ binary, data, ...(localFrame && { localFrame }) });
        // Local packets are handed over directly, so they are done at once. Those for guests are
        // done when the link reports their id back.
        done();
        return !session.isClosed;
      },
      // What comes back when it has left is for this battle alone: the next one counts its packets anew.
      remote: (player, { binary, data }, done) =>
        guests.get(player)?.link?.send({ binary, data, id: done }) === true,
    },
  });
  session.pipe = pipe;
}

function appearancesOf(
  { options, guests }: RoomSession,
  localPlayer: string,
): Record<string, PersonalAppearance | undefined> {
  const others = [...guests.values()].map(({ player, appearance }) => [player, appearance]);
  return Object.fromEntries([[localPlayer, options.appearance?.()], ...others]);
}

/** Only players who have all proved their seats can go on with their battle later. */
function headerOf({ ownProof, guests }: RoomSession, room: DirectRoom): SaveHeader | null {
  const keys = [...guests.values()].map(({ player, proof }) => [player, proof?.key] as const);
  const isProven = keys.every(([, key]) => typeof key === 'string' && key !== '');
  // The keys must differ as well: two guests with the same key make a set of 1 against a list of
  // 2, and no header is written.
  if (!ownProof || !isProven || new Set(keys.map(([, key]) => key)).size !== keys.length) return null;
  return { room, host: ownProof.key, keys: Object.fromEntries(keys) as Record<string, string> };
}
