/*
 * Takes a guest from an invitation into the host's room and on into its battles. join opens the
 * link and returns the answer to the offer; once the link is open, greet introduces the player.
 * After that guestMessage hands on what the host says according to the session's state. The
 * handlers refuse a message by throwing, which closes the session. The host's proof is verified in
 * the background and decides later whether a battle that was cut off can be restored.
 */
import { reasonOf } from '../../../rules/reasonOf';
import type { DirectRoom } from '../../directRoom';
import { matchKey } from '../../roomSettings';
import type { DecodedMessage } from '../codec/codecPipe';
import { MAX_INVITATION } from '../invitation/invitation';
import { readProof, type SeatProof, verifySeat } from '../resume/seatProof';
import { canAdmit } from './admission';
import { beginLoading, takeGuestLoading } from './battleLoading';
import { type Control, isShort, readControl, sendControl } from './controlMessages';
import { hearDeparture } from './departure';
import { normalizePlayer, type PlayerProfile } from './playerProfile';
import { openLink } from './roomLink';
import { LEFT, type RoomSession } from './roomTypes';
import { hearVoice } from './roomVoiceRelay';
import { isPlayerId, readRoom } from './seats';

/** ms from the open link to the host's first word of the room. */
const GREETING = 10_000;

/**
 * Rejects when the offer is too long or unreadable, or when the session closes meanwhile. The
 * caller gets the answer while the state is usually still 'connecting', as the room itself arrives
 * over the link later.
 */
export async function join(
  session: RoomSession,
  offer: string,
  profile: PlayerProfile,
  slot?: number,
  byHand?: boolean,
): Promise<string> {
  session.state = 'connecting';
  session.profile = normalizePlayer(profile);
  if (typeof offer !== 'string' || offer.length > MAX_INVITATION) throw new Error('Direct invitation limit');
  const { room } = JSON.parse(offer) ?? {};
  // Without a readable id no proof is made, and the room that the host sends can't match later.
  session.roomId = typeof room === 'string' ? room : null;
  session.ownProof = (session.roomId && (await session.options.resume?.proof(session.roomId))) || null;
  // The session may have been closed during the wait for the proof. No link may be opened for it
  // then.
  if (session.isClosed) throw new Error(LEFT);
  const link = openLink(session, {
    opened: () => greet(session, slot),
    message: (message) => guestMessage(session, message),
    closed: session.close,
  });
  // Set before the wait below, because greet sends over session.hostLink as soon as the link
  // opens.
  session.hostLink = link;
  const answer = await link.answer(offer, byHand);
  if (session.isClosed) throw new Error(LEFT);
  session.notify();
  return answer;
}

function greet(session: RoomSession, slot: number | undefined): void {
  const { profile, ownProof, options, timers, hostLink } = session;
  try {
    if (!canAdmit(session)) throw new Error('Direct admission denied');
    session.state = 'authenticating';
    // Runs until takeRoom accepts the first room, so a host who stays silent for 10 seconds loses
    // the guest.
    timers.start('greeting', GREETING, () => session.close('Direct room handshake timeout'));
    const hello = { type: 'direct.hello', profile, slot, ...(ownProof && { proof: ownProof }) };
    const whole = { ...hello, appearance: options.appearance?.() };
    // The appearance is left out when it would push the greeting over the limit for one control
    // message. The player then still gets in, only without it.
    sendControl(session, hostLink, isShort(whole) ? whole : hello);
    session.notify();
  } catch (error) {
    session.close(reasonOf(error));
  }
}

/** What a host says counts for his room alone, and that is the one this session is about. */
function guestMessage(session: RoomSession, message: DecodedMessage): void {
  if (session.isClosed) return;
  try {
    const control = readControl(message);
    // Voice comes first because it is taken in every state. While loading or in battle, a message
    // that is no control is passed on as part of the battle; in the waiting room it is an error.
    if (control?.type === 'direct.audio') hearVoice(session, control);
    else if (session.state === 'loading') takeGuestLoading(session, control, message);
    else if (session.state === 'battle') takeBattle(session, control, message);
    else if (control && canAdmit(session)) takeWaiting(session, control);
    else throw new Error('Invalid direct room control');
  } catch (error) {
    session.close(reasonOf(error));
  }
}

function takeWaiting(session: RoomSession, control: Control): void {
  const { type } = control;
  const isWaiting = session.state === 'waiting';
  // The first room ends the authentication. Later ones replace it while players come, go or change
  // places.
  if (type === 'direct.room' && (isWaiting || session.state === 'authenticating')) takeRoom(session, control);
  else if (type === 'direct.start' && isWaiting) {
    // The first battle bears the room's own id. A start with another id belongs to a later battle
    // and is taken by startAgain.
    if (control.battleId !== undefined) throw new Error('Invalid opening direct identity');
    beginLoading(session, session.roomId ?? '');
  } else if (type === 'direct.restore' && isWaiting) returnToBattle(session, control);
  else throw new Error('Unexpected direct room message');
}

function takeRoom(session: RoomSession, { room: given, player, proof }: Control): void {
  const { roomId, localPlayer, rules, timers } = session;
  const room = readRoom(given, player, rules);
  // The first room settles which player this device is. If it said 'a', a later one that says 'b'
  // is refused.
  if (room.id !== roomId || (localPlayer !== null && localPlayer !== player))
    throw new Error('Invalid direct seats');
  const hostProof = readProof(proof);
  // Not waited for: the guest takes his place at once, and hostProof stays as it was until the
  // check succeeds.
  if (session.options.resume && hostProof) void checkHost(session, hostProof, room.id);
  Object.assign(session, { room, localPlayer: player, state: 'waiting' });
  timers.stop('greeting');
  session.notify();
}

async function checkHost(session: RoomSession, proof: SeatProof, room: string): Promise<void> {
  try {
    // The proof's own match is passed in, so this checks only the signature over the room and that
    // match. Whether it is the right battle is decided in readSavedRoom.
    const isProven = await verifySeat(proof, room, proof.match);
    // The session may have moved on to a saved room during the check, and the proof was signed for
    // the earlier one.
    if (isProven && session.roomId === room) session.hostProof = proof;
  } catch {
    // A host who can't prove his seat is one whose battles can't go on later.
  }
}

/** The host goes on with a battle in which this device had its seat. */
function returnToBattle(session: RoomSession, { room: given, player }: Control): void {
  // Read before anything in the session changes, as it throws for a battle that isn't this
  // device's.
  const room = readSavedRoom(session, given, player);
  session.voice.stop();
  // The saved battle's id replaces that of the waiting room, so startAgain measures later ids
  // against it.
  Object.assign(session, { room, roomId: room.id, localPlayer: player });
  beginLoading(session, room.id);
}

function readSavedRoom(
  { rules, hostProof, options }: RoomSession,
  given: unknown,
  player: unknown,
): DirectRoom {
  try {
    const room = readRoom(given, player, rules);
    // The host must have signed for this very battle. The remembered seat must then name the same
    // player and host key, and the battle must still count for the player.
    const isSame = hostProof?.match === matchKey(room);
    if (isSame && options.resume?.previous(room, player as string, hostProof.key)) return room;
  } catch {
    // It is as foreign as any other.
  }
  throw new Error('原直连战局或席位不匹配');
}

function takeBattle(session: RoomSession, control: Control | null, message: DecodedMessage): void {
  if (control?.type === 'direct.depart') hearDeparture(session, control);
  else if (control?.type === 'direct.start') startAgain(session, control);
  else session.options.listener?.packet?.(message);
}

function startAgain(session: RoomSession, { battleId }: Control): void {
  // In room A with battle B running, a start for A or B is refused and one for C begins. The host
  // relies on ids that differ from the room's to recognise late messages of an earlier battle.
  const isNew = isPlayerId(battleId) && battleId !== session.battleId && battleId !== session.roomId;
  if (!canAdmit(session) || !isNew) throw new Error('Invalid direct replay identity');
  beginLoading(session, battleId);
}
