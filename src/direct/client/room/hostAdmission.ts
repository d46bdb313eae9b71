/*
 * Fills the host's room seat by seat. An invitation goes from offer to answer, open link and
 * greeting, and after each wait the code checks again that it still holds. Only one is under way
 * at a time: its seat stands in session.pendingInvite until the greeting moves it to
 * session.guests and the roster. What the links report comes back through the callbacks given to
 * openLink, and errors in a guest's message end in the closing of his link. Changes to the room go
 * out through tellRoom, which spaces them.
 */
import { textOf } from '../../../network/wire/wireText';
import { sanitize } from '../../../rules/loadout/cleanLoadout';
import { reasonOf } from '../../../rules/reasonOf';
import type { PersonalAppearance } from '../../directRoom';
import { normalizeSettings, type RoomSettings } from '../../roomSettings';
import type { DecodedMessage } from '../codec/codecPipe';
import { readProof } from '../resume/seatProof';
import { canAdmit, isOpen } from './admission';
import { takeHostLoading } from './battleLoading';
import { type Control, readControl, sendControl } from './controlMessages';
import { spreadDeparture } from './departure';
import { normalizePlayer, type PlayerProfile } from './playerProfile';
import { openLink } from './roomLink';
import type { GuestSeat, RoomSession } from './roomTypes';
import { relayVoice } from './roomVoiceRelay';
import { freeSeats, newId, placeOf, sitDown } from './seats';

/** ms from an answer to the open link, and from there to the guest's first words. */
const CONNECTING = 10_000;
const GREETING = 10_000;
/** ms between two tellings of the room: a guest could ask for it all the time. */
const NEWS = 100;

/**
 * Sets up the room with the host as the first of its roster, a place that restoreBattle relies on,
 * and returns the first offer. Room and state must be in the session before inviteNext, which
 * reads both.
 */
export async function host(
  session: RoomSession,
  profile: PlayerProfile,
  settings: Partial<RoomSettings>,
): Promise<string> {
  const { environment, rules, options } = session;
  const { crypto } = environment;
  session.hostSide = true;
  session.profile = normalizePlayer(profile);
  const player = newId(crypto);
  const id = newId(crypto);
  const { version, digest } = rules;
  const [seed] = crypto.getRandomValues(new Uint32Array(1));
  const roster = [sitDown(session.profile, player, 0)];
  const room = { id, version, digest, seed, settings: normalizeSettings(settings), roster };
  Object.assign(session, { localPlayer: player, state: 'inviting', roomId: id, room });
  // Without a proof sendNews simply leaves the field out. The room may change during this wait, so
  // inviteNext checks everything anew.
  session.ownProof = (await options.resume?.proof(id)) ?? null;
  return inviteNext(session);
}

/**
 * Returns the offer for one more guest. It refuses while another invitation is pending, so the
 * caller has to wait for that guest or call clearInvite first.
 */
export async function inviteNext(session: RoomSession): Promise<string> {
  const { room } = session;
  const hasSeat = room !== null && freeSeats(room).length > 0;
  if (!canAdmit(session) || !session.hostSide || !isOpen(session) || session.pendingInvite || !hasSeat)
    throw new Error('Direct seat unavailable');
  const player = newId(session.environment.crypto);
  const seat: GuestSeat = {
    player,
    link: null,
    opened: false,
    admitted: false,
    loaded: false,
    active: false,
    nextWord: 0,
  };
  // Set before the first wait: a second call meanwhile finds it and refuses, and the callbacks
  // below know by it whether their seat still counts.
  session.pendingInvite = seat;
  try {
    seat.link = openLink(session, {
      opened: () => onOpened(session, seat),
      message: (message) => hostMessage(session, seat, message),
      // The battle that wrote it hears that a packet has left, even when another has taken its place.
      sent: (id) => typeof id === 'function' && id(),
      closed: (reason) => onClosed(session, seat, reason),
    });
    const offer = await seat.link.offer(room.id);
    // While the offer was being made, clearInvite or a closed link may have dropped this seat, or
    // a newer one may have replaced it. Comparing the object itself tells these cases apart.
    if (session.pendingInvite !== seat || session.isClosed) throw new Error('Direct invitation cancelled');
    session.notify();
    return offer;
  } catch (error) {
    // Only its own invitation is taken back, never a newer one. As this comes before the close,
    // onClosed finds the seat nowhere and leaves the state alone.
    if (session.pendingInvite === seat) session.pendingInvite = null;
    seat.link?.close(reasonOf(error));
    session.notify();
    throw error;
  }
}

export async function accept(session: RoomSession, answer: string): Promise<void> {
  const { pendingInvite: seat, timers } = session;
  // Whoever has answered before is on his way in, and a second answer must not cost him that.
  const isAwaited = seat?.link?.status().link.state === 'offered';
  if (!canAdmit(session) || !session.hostSide || !isOpen(session) || !seat?.link || !isAwaited)
    throw new Error('Direct answer not expected');
  const { link, player } = seat;
  try {
    await link.accept(answer);
  } catch (error) {
    // The invitation itself is not cleared here: that is left to onClosed, once the link reports
    // its end.
    link.close(reasonOf(error));
    throw error;
  }
  // The link may have opened during the wait. Then onOpened has already started the greeting timer
  // under the same player id, and the timer for connecting must not follow it.
  if (session.pendingInvite === seat && !seat.opened)
    timers.start(player, CONNECTING, () => link.close('Direct connection timeout'));
}

/** Forgets the invitation before its link closes: so the room stays as it is. */
export function clearInvite(session: RoomSession): void {
  const { pendingInvite: seat } = session;
  if (!seat) return;
  // onClosed returns early for a seat that is neither pending nor among the guests, so it neither
  // changes the state nor notifies anybody.
  session.pendingInvite = null;
  session.timers.stop(seat.player);
  seat.link?.close('Invitation ended');
}

/**
 * An opened link is not yet a guest: he gets his seat in admit, after his greeting. A link that
 * opens after its invitation was dropped is closed at once.
 */
function onOpened(session: RoomSession, seat: GuestSeat): void {
  if (session.pendingInvite !== seat || !canAdmit(session)) {
    seat.link?.close('Direct admission denied');
    return;
  }
  seat.opened = true;
  // With guests already seated the state stays 'waiting', which restoreBattle needs.
  if (session.guests.size === 0) session.state = 'authenticating';
  // Runs under the player id, by which admit and onClosed stop it.
  session.timers.start(seat.player, GREETING, () => seat.link?.close('Direct room handshake timeout'));
  session.notify();
}

/** What a guest says counts against nobody but himself. */
function hostMessage(session: RoomSession, seat: GuestSeat, message: DecodedMessage): void {
  if (session.isClosed) return;
  try {
    const control = readControl(message);
    if (!control) throw new Error('Invalid direct player packet');
    const { type } = control;
    // Voice and seat changes are sorted out before the state is looked at, so voice also passes
    // during loading and battle. The rest belongs to one phase each, and what does not fit it
    // throws and costs the sender his link.
    if (type === 'direct.audio' && seat.admitted) relayVoice(session, seat, control);
    else if (type === 'direct.seat' && seat.admitted) moveGuest(session, seat, control);
    else if (session.state === 'loading') takeHostLoading(session, seat, control);
    else if (session.state === 'battle') takeCommand(session, seat, control, message);
    else takeGreeting(session, seat, control);
  } catch (error) {
    seat.link?.close(reasonOf(error));
  }
}

/**
 * The command goes on as the text that came in, with the player id taken from the seat: a guest
 * can't name another player as the sender.
 */
function takeCommand(
  session: RoomSession,
  seat: GuestSeat,
  { type }: Control,
  { data }: DecodedMessage,
): void {
  if (type === 'direct.depart') {
    spreadDeparture(session, seat.player);
    return;
  }
  // Only a plain true counts as accepted. A message without data or a session without a pipe is
  // refused too.
  if (!data || session.pipe?.remoteCommand(textOf(data), seat.player) !== true)
    throw new Error('Direct command refused');
}

function takeGreeting(session: RoomSession, seat: GuestSeat, control: Control): void {
  if (!canAdmit(session) || !isOpen(session)) throw new Error('Direct admission denied');
  const { type, ready } = control;
  // A second hello fails here, because admit has cleared pendingInvite. A 'direct.ready' is
  // answered with the room whether it says true or false.
  if (type === 'direct.hello' && session.pendingInvite === seat && seat.opened) admit(session, seat, control);
  else if (type === 'direct.ready' && seat.admitted && typeof ready === 'boolean') tellRoom(session);
  else throw new Error('Unexpected direct room message');
}

function admit(session: RoomSession, seat: GuestSeat, { profile, slot, proof, appearance }: Control): void {
  const { room } = session;
  // A bad profile or a full room throws before anything has changed. The seat is then still the
  // pending invitation, and onClosed clears it away.
  const known = normalizePlayer(profile);
  const free = room ? freeSeats(room) : [];
  // The wish counts only if that seat is free. With 1, 3 and 4 free, a wish for 3 gets 3, while a
  // wish for 2, or none, gets 1.
  const place = free.find((one) => one === slot) ?? free[0];
  if (!room || place === undefined) throw new Error('Direct room is full');
  session.timers.stop(seat.player);
  // From here on the host may invite the next guest.
  session.pendingInvite = null;
  session.guests.set(seat.player, seat);
  seat.admitted = true;
  seat.proof = readProof(proof);
  seat.appearance = appearance ? readAppearance(appearance) : undefined;
  room.roster.push(sitDown(known, seat.player, place));
  session.state = 'waiting';
  tellRoom(session);
}

/** It goes into the battle of all: what can't be copied would keep everybody out of it. */
function readAppearance(value: unknown): PersonalAppearance {
  const { paint, roster, factionIcon } = sanitize(value);
  return { paint, roster, factionIcon };
}

function moveGuest(session: RoomSession, seat: GuestSeat, { slot }: Control): void {
  // A guest whose seat was taken meanwhile sees his old one again.
  if (!movePlayer(session, seat.player, slot) && isOpen(session)) tellRoom(session);
}

/**
 * The slot may come straight from a guest's message, so it has to equal a free seat strictly: the
 * text '1' does not match the number 1. The type check, rather than a test for truth, lets seat 0
 * count once the host has left it.
 */
export function movePlayer(session: RoomSession, player: string | null, slot: unknown): boolean {
  const { room } = session;
  const place = room && freeSeats(room).find((one) => one === slot);
  const seat = room?.roster.find((one) => one.player === player);
  if (!isOpen(session) || !seat || typeof place !== 'number') return false;
  Object.assign(seat, placeOf(place));
  tellRoom(session);
  return true;
}

/** Tells all guests how the room stands: at once, but not all the time. */
function tellRoom(session: RoomSession): void {
  session.hasNews = true;
  // While the timer runs, a change is only noted. With changes at 0, 30 and 60 ms, the first goes
  // out at once and the other two together at about 100 ms.
  if (!session.timers.has('news')) sendNews(session);
}

/** Nobody goes into a battle without knowing who is there. */
export function sendNews(session: RoomSession): void {
  // Without news no new timer starts, so the ticking ends by itself.
  if (!session.hasNews || session.isClosed) return;
  // Cleared, and the timer started, before anything is sent. If a link closes on the way, onClosed
  // calls tellRoom, which then only notes the news for the next tick instead of sending from
  // within this loop.
  session.hasNews = false;
  session.timers.start('news', NEWS, () => sendNews(session));
  const { room, ownProof } = session;
  // A copy, since onClosed may take a guest out of the map during the loop.
  for (const { player, link } of [...session.guests.values()]) {
    const proof = ownProof ? { proof: ownProof } : {};
    const message = { type: 'direct.room', room, ...proof, player, hostReady: true, guestReady: true };
    try {
      sendControl(session, link, message);
    } catch (error) {
      // Whoever can't be told must not cost the others their links.
      link?.close(reasonOf(error));
    }
  }
  session.notify();
}

/**
 * A pending seat only gives up its invitation, and an admitted guest frees his seat for others. A
 * seat that was already let go changes nothing.
 */
function onClosed(session: RoomSession, seat: GuestSeat, reason: string): void {
  const { guests, timers, room } = session;
  if (session.isClosed) return;
  if (session.pendingInvite === seat) {
    timers.stop(seat.player);
    session.pendingInvite = null;
    session.state = guests.size > 0 ? 'waiting' : 'inviting';
    session.notify();
    return;
  }
  if (guests.get(seat.player) !== seat) return;
  // Once the room is no longer open, as in a battle, the loss of one guest ends it for all.
  if (!isOpen(session)) {
    session.close(reason);
    return;
  }
  guests.delete(seat.player);
  if (room) room.roster = room.roster.filter(({ player }) => player !== seat.player);
  // With guests left the state stays as it is. Without any it follows the pending invitation:
  // 'authenticating' if its link is open, else 'inviting'.
  if (guests.size === 0) session.state = session.pendingInvite?.opened ? 'authenticating' : 'inviting';
  tellRoom(session);
}
