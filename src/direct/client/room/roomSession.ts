/*
 * Creates the one session object that the room's functions share, and returns a handle whose
 * methods pass it on to them. A session goes one way only: from 'idle' through host or join into a
 * room, and at last to 'closed'. Changes reach the owner through notify, which brings the voice
 * links up to date first. However the session ends, closing runs through release, which stops
 * voice and timers and lets go of the links and the pipe.
 */
import { utf8 } from '../../../network/wire/wireText';
import { reasonOf } from '../../../rules/reasonOf';
import { closeOnce } from '../closeOnce';
import { pageEnvironment } from '../environment';
import type { LinkState } from '../link/linkTypes';
import { createTimers } from '../namedTimers';
import { createRoomVoice } from '../voice/roomVoice';
import { canAdmit, isOpen } from './admission';
import { loaded } from './battleLoading';
import { startBattle } from './battleStart';
import { sendControl } from './controlMessages';
import { depart } from './departure';
import { join } from './guestAdmission';
import { accept, clearInvite, host, inviteNext, movePlayer } from './hostAdmission';
import { restoreBattle } from './restoreBattle';
import { leaveLink } from './roomLink';
import {
  type DirectRoomHandle,
  type DirectRoomOptions,
  LEFT,
  type RoomSession,
  type RoomStatus,
} from './roomTypes';
import { sendVoice } from './roomVoiceRelay';
import { freeSeats } from './seats';

/**
 * The states of an invitation's link that count as answered in the status; 'offered' is not among
 * them.
 */
const ANSWERED: readonly LinkState[] = ['verifying', 'connecting', 'open'];

/** Opens a room on this device, or the way into that of another. */
export function createDirectRoom(options: DirectRoomOptions): DirectRoomHandle {
  const session = createSession(options);
  /** The one chance of this session to become a room. */
  const enter = async (work: () => Promise<string>): Promise<string> => {
    // Stands outside the try, so a second call fails without closing the room that the first one
    // made. host sets its state before its first wait, so even a call during that wait is refused.
    if (session.state !== 'idle') throw new Error('Direct room already owned');
    try {
      // From here on any failure closes the session for good, and another attempt needs a new room
      // handle.
      if (!canAdmit(session)) throw new Error('Direct admission denied');
      return await work();
    } catch (error) {
      session.close(reasonOf(error));
      throw error;
    }
  };
  return {
    host: (profile, settings) => enter(() => host(session, profile, settings)),
    join: (offer, profile, slot, byHand) => enter(() => join(session, offer, profile, slot, byHand)),
    inviteNext: () => inviteNext(session),
    clearInvite: () => clearInvite(session),
    accept: (answer) => accept(session, answer),
    move: (slot) => move(session, slot),
    start: () => startBattle(session, 'first'),
    rematch: () => startBattle(session, 'rematch'),
    replace: () => startBattle(session, 'replace'),
    restore: (header) => restoreBattle(session, header),
    loaded: () => loaded(session),
    command: (text) => command(session, text),
    checkpoint: () => session.pipe?.checkpoint(),
    depart: () => depart(session),
    audio: session.voice,
    status: () => statusOf(session),
    // Withdrawn admission ends a room that is still gathering, but a battle that is loading or
    // running goes on.
    revoke() {
      if (session.state !== 'loading' && session.state !== 'battle')
        session.close('Direct admission revoked');
    },
    close: (reason = LEFT) => session.close(reason),
  };
}

function createSession(options: DirectRoomOptions): RoomSession {
  const { rules, permitted, codecWorker, authorityWorker, environment = pageEnvironment } = options;
  // Checked at run time, before any timer, worker or link exists.
  const isTrusted = [permitted, codecWorker, authorityWorker].every((one) => typeof one === 'function');
  if (!isTrusted || rules?.channel !== 'mobile' || rules.navigation !== 'mobile-reserved')
    throw new Error('Trusted mobile room owner required');
  const tellChange = () => {
    // Once closed, the last change is told by the closing callback below and by nobody else.
    if (!ending.isClosed) options.listener?.changed?.(statusOf(session));
  };
  const ending = closeOnce(
    (reason) => release(session, reason),
    (reason) => {
      // The owner hears of the closing even if his own handler for changes throws.
      try {
        options.listener?.changed?.(statusOf(session));
      } finally {
        options.listener?.closed?.(reason);
      }
    },
  );
  // The callbacks name session, which is declared only below. That works as long as none of them
  // runs before this function has got that far.
  const voice = createRoomVoice(
    environment,
    options.iceServers ?? [],
    (to, signal) => sendVoice(session, to, signal),
    tellChange,
  );
  const session: RoomSession = {
    options,
    environment,
    rules: { ...rules },
    voice,
    timers: createTimers(environment.clock),
    // A getter, so that code which reads it again after a wait sees the present value. Taken out
    // of the session beforehand, it would stay as it was.
    get isClosed() {
      return ending.isClosed;
    },
    state: 'idle',
    hostSide: false,
    localPlayer: null,
    roomId: null,
    room: null,
    profile: null,
    ownProof: null,
    hostProof: null,
    guests: new Map(),
    pendingInvite: null,
    hostLink: null,
    pipe: null,
    battleId: null,
    localLoaded: false,
    activationAsked: false,
    controlId: 0,
    hasNews: false,
    voiceWords: [],
    notify() {
      if (ending.isClosed) return;
      const { localPlayer, room } = session;
      const players = room?.roster.map(({ player }) => player) ?? [];
      // Voice runs with everybody in the roster but oneself. Without a room the list is empty.
      voice.sync(
        localPlayer ?? '',
        players.filter((player) => player !== localPlayer),
      );
      tellChange();
    },
    close: ending.close,
  };
  return session;
}

/** To another seat. A guest hears from his host whether he has got it. */
function move(session: RoomSession, slot: number): boolean {
  const { room, hostSide, localPlayer, hostLink } = session;
  // A guest checks this against the last room that he was told of, so the host may still refuse
  // the seat.
  if (!canAdmit(session) || !isOpen(session) || !room || !freeSeats(room).includes(slot)) return false;
  if (hostSide) return movePlayer(session, localPlayer, slot);
  try {
    sendControl(session, hostLink, { type: 'direct.seat', slot });
    return true;
  } catch (error) {
    // A guest has no link but that to his host: if he can't send there, the room is over for him.
    session.close(reasonOf(error));
    return false;
  }
}

function command({ isClosed, state, hostSide, pipe, hostLink }: RoomSession, text: string): boolean {
  if (isClosed || state !== 'battle') return false;
  // Only a plain true counts, so a missing pipe, or a missing link in the case of a guest, gives
  // false.
  if (hostSide) return pipe?.localCommand(text) === true;
  return hostLink?.send({ data: utf8(text), binary: false }) === true;
}

function statusOf(session: RoomSession): RoomStatus {
  const { voice, state, hostSide, localPlayer, localLoaded, guests, room, roomId, pipe } = session;
  // Stays true while an invitation is pending; needsInvite is the one that then turns false.
  const canInvite = hostSide && room !== null && isOpen(session) && freeSeats(room).length > 0;
  // The room is copied, so the receiver can't change the session's own. remoteLoaded asks for at
  // least one guest, because every() is true for an empty list.
  return {
    audio: voice.state(),
    state,
    hostSide,
    localPlayer,
    localLoaded,
    remoteLoaded: guests.size > 0 && [...guests.values()].every((seat) => seat.loaded),
    canInvite,
    needsInvite: canInvite && !session.pendingInvite,
    isAnswered: ANSWERED.includes(session.pendingInvite?.link?.status().link.state ?? 'idle'),
    room: room ? structuredClone(room) : roomId ? { id: roomId } : null,
    link: linkStatus(session),
    authority: pipe?.status(),
  };
}

/** A host's traffic is that with all guests. */
function linkStatus({ hostLink, pendingInvite, guests }: RoomSession): RoomStatus['link'] {
  const statuses = [...guests.values()].flatMap(({ link }) => link?.status() ?? []);
  const [first] = statuses;
  // Without admitted guests this is a guest's link to his host, or that of the host's pending
  // invitation.
  if (!first) return (hostLink ?? pendingInvite?.link)?.status();
  const sum = (name: 'sentBytes' | 'receivedBytes' | 'bufferedBytes') =>
    statuses.reduce((total, { link }) => total + link[name], 0);
  const [sentBytes, receivedBytes, bufferedBytes] = [
    sum('sentBytes'),
    sum('receivedBytes'),
    sum('bufferedBytes'),
  ];
  // Only the byte counts are added up: 300 and 500 sent to two guests make 800. Everything else,
  // such as the link state, is that of the first guest.
  return { ...first, link: { ...first.link, sentBytes, receivedBytes, bufferedBytes } };
}

function release(session: RoomSession, reason: string): void {
  const { voice, timers, pendingInvite, guests, pipe, hostLink } = session;
  voice.stop();
  session.state = 'closed';
  // Ends the timers of the session only. leaveLink below waits on the clock itself, so its
  // farewell still runs.
  timers.stopAll();
  session.voiceWords = [];
  pendingInvite?.link?.close(reason);
  // Guests get time to receive what is already queued, while the pending invitation and the link
  // to a host close at once.
  for (const { link } of [...guests.values()]) if (link) leaveLink(session, link, reason);
  guests.clear();
  // Taken out before it is closed, so whatever runs during the close finds no pipe in the session.
  session.pipe = null;
  pipe?.close(reason);
  hostLink?.close(reason);
}
