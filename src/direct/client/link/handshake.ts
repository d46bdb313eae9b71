/*
 * Makes and reads the two texts that join a host and a guest, and drives the browser's peer
 * connection meanwhile. The host offers, the guest answers with a proof computed from the offer
 * and its own description, and the host accepts after computing the same proof. Each wait for the
 * browser runs as a guarded step with its own limit, and admission is checked again after waits
 * because the link may have closed or permission gone. The state moves on before anything that
 * depends on it can happen.
 */
import { toHex } from '../invitation/fields';
import {
  type AnswerInvitation,
  FRAMED_RTC_FORMAT,
  OFFER_LIFETIME,
  type OfferInvitation,
  parseInvitation,
  RTC_FORMAT,
} from '../invitation/invitation';
import { invitationProof, isSameProof } from '../invitation/proof';
import { checkDataSdp, toLegacySctpSdp } from '../invitation/sessionDescription';
import { admit, guard, openLink, receive } from './channelLife';
import { createChunkAssembler } from './chunks';
import type { Link } from './linkTypes';
import { LOW_WATER } from './sendQueue';

const CHANNEL_LABEL = 'orv-direct';
const CHANNEL_PROTOCOL = 'orv-direct/1';
const FRAMED_PROTOCOL = 'orv-direct/zlib-1';

/** ms. */
const DESCRIBING = 8000;
const PROVING = 4000;
const CONNECTING = 20_000;
const AWAY = 10_000;

export async function offer(link: Link, room: string): Promise<string> {
  const { environment, steps, rules } = link;
  const expires = environment.wallTime() + OFFER_LIFETIME;
  // Creates the data channel too, which has to exist before the offer is made for the description
  // to contain it.
  const peer = prepareLink(link, true, expires);
  const secret = toHex(environment.crypto.getRandomValues(new Uint8Array(32)));
  const made = await steps.run(() => peer.createOffer(), DESCRIBING, 'RTC offer timeout');
  const sdp = await finishDescription(link, peer, made);
  admit(link);
  link.offer = { format: formatOf(link), type: 'offer', room, rules, expires, secret, sdp };
  link.state = 'offered';
  return JSON.stringify(link.offer);
}

export async function answer(link: Link, text: string, byHand: boolean): Promise<string> {
  const { environment, steps } = link;
  const invitation = readInvitation(link, text, 'offer');
  // The guest's own expiry counts from now on its own clock; the host's `expires` is only sent
  // back in the reply.
  const peer = prepareLink(link, false, environment.wallTime() + OFFER_LIFETIME);
  await takeDescription(link, peer, 'offer', invitation.sdp);
  const made = await steps.run(() => peer.createAnswer(), DESCRIBING, 'RTC answer timeout');
  const sdp = await finishDescription(link, peer, made);
  // Comes after the description is finished, since the proof covers exactly the text that is sent.
  const proof = await prove(link, invitation, sdp, 'RTC answer proof timeout');
  admit(link);
  link.state = 'connecting';
  // By hand, only the expiry timer limits the wait; otherwise the guest gives up after 20 seconds.
  if (!byHand) awaitConnection(link);
  const { room, expires } = invitation;
  const reply: AnswerInvitation = { format: formatOf(link), type: 'answer', room, expires, proof, sdp };
  return JSON.stringify(reply);
}

export async function accept(link: Link, offer: OfferInvitation, text: string): Promise<void> {
  // Set before the first wait, so that a second answer arriving meanwhile no longer finds the link
  // 'offered'.
  link.state = 'verifying';
  admit(link);
  const reply = readInvitation(link, text, 'answer');
  if (reply.room !== offer.room || reply.expires !== offer.expires)
    throw new Error('RTC answer room mismatch');
  const proof = await prove(link, offer, reply.sdp, 'RTC proof timeout');
  if (!isSameProof(proof, reply.proof)) throw new Error('RTC answer authentication failed');
  admit(link);
  link.state = 'connecting';
  // State and timer come before the remote description, which lets the channel open: opening
  // demands 'connecting' and stops this timer. Started afterwards, the timer could close a link
  // that is already open.
  awaitConnection(link);
  if (link.peer) await takeDescription(link, link.peer, 'answer', reply.sdp);
  link.offer = null;
}

function readInvitation<Type extends 'offer' | 'answer'>(link: Link, text: string, type: Type) {
  const { rules, environment, options } = link;
  const allowRelay = options.allowRelay === true;
  return parseInvitation(text, type, rules, environment.wallTime(), allowRelay, formatOf(link));
}

function formatOf({ framed }: Link): string {
  return framed ? FRAMED_RTC_FORMAT : RTC_FORMAT;
}

/**
 * Guest and host both call this with the same offer and the answer's description, so a changed
 * description gives the host another proof.
 */
function prove({ steps, environment, options }: Link, offer: OfferInvitation, sdp: string, late: string) {
  return steps.run(() => invitationProof(offer, sdp, environment.crypto, options.hmac), PROVING, late);
}

function awaitConnection({ timers, close }: Link): void {
  timers.start('connect', CONNECTING, () => close('RTC connection timeout'));
}

async function takeDescription(
  { steps }: Link,
  peer: RTCPeerConnection,
  type: 'offer' | 'answer',
  sdp: string,
): Promise<void> {
  const description = { type, sdp: toLegacySctpSdp(sdp) };
  await steps.run(() => peer.setRemoteDescription(description), DESCRIBING, 'RTC remote description timeout');
}

function prepareLink(link: Link, hostSide: boolean, expires: number): RTCPeerConnection {
  admit(link);
  const { framed, environment, timers, close, queue } = link;
  const peer = link.createPeer(link.ice);
  Object.assign(link, { state: 'negotiating', hostSide, expires, peer });
  link.assembler = createChunkAssembler(hostSide, framed);
  timers.start('expiry', expires - environment.wallTime(), () => close('RTC invitation expired'));
  // The channel is negotiated, with id 0 agreed on both sides, so the browser never announces it
  // here. Any channel that does appear was opened by the other side on its own, and ends the link.
  peer.ondatachannel = ({ channel }) => {
    channel.close();
    close('Unexpected RTC channel');
  };
  peer.oniceconnectionstatechange = () => watchConnection(link, peer);
  peer.onconnectionstatechange = () => watchConnection(link, peer);
  const channel = peer.createDataChannel(CHANNEL_LABEL, {
    protocol: framed ? FRAMED_PROTOCOL : CHANNEL_PROTOCOL,
    ordered: true,
    negotiated: true,
    id: 0,
  });
  link.channel = channel;
  channel.binaryType = 'arraybuffer';
  channel.bufferedAmountLowThreshold = LOW_WATER;
  channel.onbufferedamountlow = queue.pump;
  // What `openLink` and `receive` throw would otherwise be lost in the browser's event handler;
  // guard closes the link with it.
  channel.onopen = () => guard(link, () => openLink(link, channel));
  channel.onmessage = ({ data }) => guard(link, () => receive(link, data));
  channel.onerror = () => close('RTC channel error');
  channel.onclose = () => close('RTC channel closed');
  return peer;
}

/**
 * A disconnected way may recover, so it gets ten seconds. Both events lead here, and a running
 * timer is left alone, so repeated events don't prolong the wait.
 */
function watchConnection({ timers, close }: Link, peer: RTCPeerConnection): void {
  const { iceConnectionState: ice, connectionState } = peer;
  if (ice === 'failed' || ice === 'closed' || connectionState === 'failed') close('RTC connection failed');
  else if (ice !== 'disconnected') timers.stop('disconnected');
  else if (!timers.has('disconnected'))
    timers.start('disconnected', AWAY, () => close('RTC peer disconnected'));
}

/** Waits until all ways to this device stand in the description: nothing is sent after it. */
async function finishDescription(
  link: Link,
  peer: RTCPeerConnection,
  made: RTCSessionDescriptionInit,
): Promise<string> {
  const { steps, options } = link;
  await steps.run(() => peer.setLocalDescription(made), DESCRIBING, 'RTC local description timeout');
  // If gathering is already complete, no further event would come and the wait would run into its
  // limit.
  if (peer.iceGatheringState !== 'complete') {
    const gathered = new Promise<void>((resolve) => {
      // Either sign is enough: the state turning complete, or the empty candidate that marks the
      // end.
      peer.onicegatheringstatechange = () => peer.iceGatheringState === 'complete' && resolve();
      peer.onicecandidate = ({ candidate }) => !candidate && resolve();
    });
    try {
      await steps.run(() => gathered, DESCRIBING, 'RTC gathering timeout');
    } finally {
      peer.onicegatheringstatechange = null;
      peer.onicecandidate = null;
    }
  }
  admit(link);
  const sdp = checkDataSdp(peer.localDescription?.sdp, options.allowRelay === true);
  // Only the text that is sent loses this line; the browser's own local description keeps it.
  return sdp
    .split('\r\n')
    .filter((line) => line !== 'a=extmap-allow-mixed')
    .join('\r\n');
}
