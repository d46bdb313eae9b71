/*
 * Builds a link and gives out the few calls that others may make on it. Creation checks the
 * options and what the environment can do, then ties timers, guarded steps and the send queue to
 * one shared link object and a single way to close it. The handshake moves that object from state
 * to state, and each public call first checks that the state allows it. However the link ends, the
 * same release runs and clears everything it holds.
 */
import { reasonOf } from '../../../rules/reasonOf';
import { closeOnce } from '../closeOnce';
import { pageEnvironment } from '../environment';
import { isRoomId, normalizeRules } from '../invitation/fields';
import { normalizeIceServers } from '../invitation/iceServers';
import { canSign } from '../invitation/proof';
import { createTimers } from '../namedTimers';
import { longestMessage } from './chunks';
import { createSteps } from './guardedSteps';
import { accept, answer, offer } from './handshake';
import type { Link, LinkOptions, LinkStatus, PeerLink } from './linkTypes';
import { type Route, routeOf } from './route';
import { createSendQueue, type LinkMessage } from './sendQueue';

/** ms. */
const STATISTICS = 2000;

export function createRtcLink(options: LinkOptions): PeerLink {
  const link = createLink(options);
  // A failure once the handshake has begun ends the link, and the caller still gets the error.
  // Calls refused for a wrong state are thrown before this, so they leave the link as it is.
  const attempt = async <Result>(work: Promise<Result>): Promise<Result> => {
    try {
      return await work;
    } catch (error) {
      link.close(reasonOf(error));
      throw error;
    }
  };
  return {
    async offer(room) {
      if (link.state !== 'idle' || !isRoomId(room)) throw new Error('RTC offer unavailable');
      return attempt(offer(link, room));
    },
    async answer(text, byHand = false) {
      if (link.state !== 'idle') throw new Error('RTC answer unavailable');
      return attempt(answer(link, text, byHand));
    },
    async accept(text) {
      const { offer } = link;
      if (link.state !== 'offered' || !offer) throw new Error('RTC answer not expected');
      return attempt(accept(link, offer, text));
    },
    send: (message) => send(link, message),
    route: () => route(link),
    status: () => statusOf(link),
    close: (reason = 'RTC closed') => link.close(reason),
  };
}

function createLink(options: LinkOptions): Link {
  const { framed = false, iceServers = [], allowRelay, permitted, listener, hmac } = options;
  const { environment = pageEnvironment } = options;
  if (typeof framed !== 'boolean') throw new Error('Invalid RTC framing mode');
  const rules = normalizeRules(options.rules);
  const ice = normalizeIceServers(iceServers, allowRelay === true);
  if (typeof permitted !== 'function') throw new Error('Verified direct permission owner required');
  const { createPeer, crypto } = environment;
  // Proofs need either the environment's own signing or an `hmac` function from the options.
  const canProve = canSign(crypto) || typeof hmac === 'function';
  if (!createPeer || typeof crypto?.getRandomValues !== 'function' || !canProve)
    throw new Error('RTC capability unavailable');

  const timers = createTimers(environment.clock);
  // These functions name `link` before it exists, which works as long as nothing closes the link
  // before the object below is complete.
  const ending = closeOnce(
    (reason) => release(link, reason),
    (reason) => listener?.closed?.(reason),
  );
  const close = ending.close;
  const openChannel = () => (link.state === 'open' ? link.channel : null);
  const sent = (id: unknown) => listener?.sent?.(id);
  const link: Link = {
    options,
    environment,
    createPeer,
    rules,
    ice,
    framed,
    timers,
    close,
    steps: createSteps({ timers, isClosed: () => ending.isClosed, close }),
    queue: createSendQueue({ timers, openChannel, sent, close }, framed),
    state: 'idle',
    hostSide: false,
    peer: null,
    channel: null,
    assembler: null,
    offer: null,
    expires: 0,
    receivedBytes: 0,
    since: 0,
    messages: 0,
  };
  return link;
}

function send({ state, hostSide, framed, queue }: Link, message: LinkMessage): boolean {
  const { data, binary } = message;
  if (state !== 'open' || !(data instanceof Uint8Array) || typeof binary !== 'boolean') return false;
  // The host's assembler accepts only text, so a guest's binary message would cost it the link.
  if (binary && !hostSide) return false;
  // The receiving assembler demands at least one byte and has the same upper limit, so what passes
  // here also fits there.
  if (data.length === 0 || data.length > longestMessage(hostSide, framed)) return false;
  return queue.add(message);
}

async function route({ state, peer, steps }: Link): Promise<Route> {
  if (state !== 'open' || !peer) return 'unknown';
  try {
    // With `false` as the last argument, slow statistics only give up this question and don't end
    // the link.
    return routeOf(await steps.run(() => peer.getStats(), STATISTICS, 'RTC statistics timeout', false));
  } catch {
    return 'unknown';
  }
}

function statusOf({ state, queue, channel, timers, receivedBytes }: Link): LinkStatus {
  return {
    state,
    queuedBytes: queue.bytes(),
    queuedPackets: queue.packets(),
    bufferedBytes: channel?.bufferedAmount ?? 0,
    timers: timers.count(),
    sentBytes: queue.sentBytes(),
    receivedBytes,
  };
}

function release(link: Link, reason: string): void {
  const { timers, steps, queue, assembler, channel, peer } = link;
  // The state changes first, so whatever the following steps set off already meets a closed link.
  // Channel and peer were taken out above and can still be closed below.
  Object.assign(link, { state: 'closed', offer: null, channel: null, peer: null });
  timers.stopAll();
  // Ends waits whose browser call may never finish; their callers get the reason for closing.
  steps.rejectAll(reason);
  queue.clear();
  assembler?.clear();
  if (channel) {
    // The handlers go before the channel closes, so that its own closing isn't reported back as a
    // new failure.
    channel.onopen = channel.onmessage = channel.onerror = channel.onclose = null;
    channel.onbufferedamountlow = null;
    channel.close();
  }
  if (peer) {
    peer.ondatachannel = peer.oniceconnectionstatechange = peer.onconnectionstatechange = null;
    peer.close();
  }
}
