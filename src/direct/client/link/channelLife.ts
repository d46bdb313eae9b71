/*
 * Takes a link's data channel from opening to delivered messages. Opening turns a connecting link
 * into an open one, and each arriving piece goes to the assembler until a whole message can reach
 * the listener. Trouble is thrown, and guard turns what is thrown into the end of the link.
 */
import { reasonOf } from '../../../rules/reasonOf';
import type { Link } from './linkTypes';

/** ms. */
const INCOMPLETE = 10_000;
const RATE_TIME = 1000;
const MOST_MESSAGES = 30;
/** What older engines say of a channel that repeats as often as it must. */
const LEGACY_UNLIMITED = 65_535;

export function openLink(link: Link, channel: RTCDataChannel): void {
  admit(link);
  const { environment, timers, options } = link;
  // A link is already too late at the very millisecond of `expires`.
  if (environment.wallTime() >= link.expires || link.state !== 'connecting')
    throw new Error('RTC admission expired');
  if (!isReliable(channel)) throw new Error('Reliable RTC channel required');
  // Left running, either timer would close the link after it has opened.
  timers.stop('expiry');
  timers.stop('connect');
  link.state = 'open';
  link.offer = null;
  options.listener?.opened?.();
}

function isReliable(channel: RTCDataChannel): boolean {
  const { ordered, maxPacketLifeTime, maxRetransmits } = channel;
  const isLegacy =
    (channel as { reliable?: unknown }).reliable === true &&
    maxPacketLifeTime === LEGACY_UNLIMITED &&
    maxRetransmits === LEGACY_UNLIMITED;
  return (
    ordered === true &&
    (isLegacy || ((maxPacketLifeTime ?? null) === null && (maxRetransmits ?? null) === null))
  );
}

export function receive(link: Link, data: unknown): void {
  const { assembler, timers, close, options } = link;
  if (link.state !== 'open' || !assembler) throw new Error('RTC data before admission');
  if (data instanceof ArrayBuffer) link.receivedBytes += data.byteLength;
  const message = assembler.push(data);
  if (!message) {
    // Later pieces don't restart the timer, so a message has ten seconds in all, counted from its
    // first piece.
    if (!timers.has('incomplete'))
      timers.start('incomplete', INCOMPLETE, () => close('RTC incomplete packet'));
    return;
  }
  timers.stop('incomplete');
  if (link.hostSide) countMessage(link);
  options.listener?.message?.(message);
}

/** No guest keeps the host busy for the others. */
function countMessage(link: Link): void {
  const now = link.environment.clock.now();
  // The window starts with a message, not with the clock's second: one begun at 5000 lasts until a
  // message at 6000 or later. Within it the 30th message passes and the 31st throws.
  if (now - link.since >= RATE_TIME) Object.assign(link, { since: now, messages: 0 });
  link.messages++;
  if (link.messages > MOST_MESSAGES) throw new Error('RTC command rate exceeded');
}

export function guard({ close }: Link, work: () => void): void {
  try {
    work();
  } catch (error) {
    close(reasonOf(error));
  }
}

/** Direct play may be taken back at any time. */
export function admit({ state, options }: Link): void {
  if (state === 'closed') throw new Error('RTC closed');
  if (options.permitted() !== true) throw new Error('Direct admission denied');
}
