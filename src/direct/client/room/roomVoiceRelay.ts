import { byteLength } from '../../../network/wire/wireText';
import type { VoiceSignal } from '../voice/voicePeer';
import { type Control, sendControl } from './controlMessages';
import type { GuestSeat, RoomSession } from './roomTypes';

/** ms between two words of a guest. He may have forty at once, and with them his host would take him for a flood. */
const PACE = 150;
/** So many a slow line may bring together. */
const MOST_AT_ONCE = 40;
/** Bytes; the voices of our own pages need a quarter of it. */
const LONGEST_WORD = 8192;
/** Packets that wait for a player. With more of them he gets no words: the battle needs his line. */
const MOST_WAITING = 24;

/** Brings a word of this device's voice on its way. All words of guests pass their host. */
export function sendVoice(session: RoomSession, to: string, data: VoiceSignal): void {
  if (session.isClosed) return;
  if (session.hostSide) {
    sendControl(session, session.guests.get(to)?.link ?? null, voiceWord(to, session.localPlayer, data));
    return;
  }
  session.voiceWords.push({ to, data });
  if (!session.timers.has('voice')) sendNext(session);
}

function sendNext(session: RoomSession): void {
  const next = session.voiceWords.shift();
  if (!next) return;
  session.timers.start('voice', PACE, () => sendNext(session));
  try {
    sendControl(session, session.hostLink, voiceWord(next.to, session.localPlayer, next.data));
  } catch {
    // The link is closing, and says so itself.
  }
}

/** The host hears a guest's word, or hands it on to whom it is for. */
export function relayVoice(session: RoomSession, from: GuestSeat, { to, data }: Control): void {
  if (!isInTime(session, from) || byteLength(JSON.stringify(data) ?? '') > LONGEST_WORD) return;
  if (to === session.localPlayer) {
    hear(session, from.player, data);
    return;
  }
  const target = typeof to === 'string' ? session.guests.get(to) : undefined;
  if (!target?.link || target === from) return;
  if (target.link.status().codec.pendingPackets > MOST_WAITING) return;
  try {
    sendControl(session, target.link, { type: 'direct.audio', from: from.player, to, data });
  } catch {
    // Voices are an extra.
  }
}

/** Whether a guest has said no more than his page would have sent by now. */
function isInTime({ environment }: RoomSession, seat: GuestSeat): boolean {
  const now = environment.clock.now();
  const due = Math.max(seat.nextWord, now);
  if (due - now > (MOST_AT_ONCE - 1) * PACE) return false;
  seat.nextWord = due + PACE;
  return true;
}

export function hearVoice(session: RoomSession, { from, to, data }: Control): void {
  if (to === session.localPlayer && typeof from === 'string') hear(session, from, data);
}

function hear({ voice }: RoomSession, from: string, data: unknown): void {
  try {
    voice.receive(from, data);
  } catch (error) {
    console.error(error);
  }
}

function voiceWord(to: string, from: string | null, data: VoiceSignal): object {
  return { type: 'direct.audio', to, from, data };
}
