/*
 * Tests how invitations are read, how a description is put into the older form, which servers are
 * accepted and what the proof covers. The cases start from shared valid values and spoil one part
 * of them, so that the expected message belongs to that fault. read hands RULES, NOW, the format
 * 'f' and no relay permission to parseInvitation, and OFFER and ANSWER are made to agree with
 * these.
 */
import { expect, test } from 'vitest';
import { normalizeIceServers } from './iceServers';
import { type OfferInvitation, parseInvitation } from './invitation';
import { invitationProof } from './proof';
import { checkDataSdp, toLegacySctpSdp } from './sessionDescription';

const RULES = { platform: 'a'.repeat(64), version: 'v220-room-voice', digest: 'b'.repeat(64) };
/**
 * One application section, one fingerprint of 32 pairs and one host candidate are what
 * checkDataSdp asks for. The empty last entry ends the text with a line break, so a test can
 * append another line directly.
 */
const SDP = [
  'v=0',
  `a=fingerprint:sha-256 ${Array(32).fill('0A').join(':')}`,
  'm=application 9 UDP/DTLS/SCTP webrtc-datachannel',
  'a=sctp-port:5000',
  'a=candidate:1 1 udp 1 10.0.0.1 5 typ host',
  '',
].join('\r\n');
const NOW = 1_000_000;
/**
 * Its expires of 5 lies far before NOW and it is still accepted, because the time is compared only
 * for answers.
 */
const OFFER: OfferInvitation = {
  format: 'f',
  type: 'offer',
  room: 'room',
  rules: RULES,
  expires: 5,
  secret: '0'.repeat(64),
  sdp: SDP,
};
/**
 * NOW + 1 is the earliest expiry that passes. The faults below try NOW itself and NOW + 120_001,
 * one past the longest lifetime.
 */
const ANSWER = {
  format: 'f',
  type: 'answer',
  room: 'room',
  expires: NOW + 1,
  proof: '1'.repeat(64),
  sdp: SDP,
};

function read(type: 'offer' | 'answer', value: unknown): unknown {
  // A string goes in as it is, so the case with 51201 blanks is exactly one character over the
  // limit of 49152 + 2048.
  const text = typeof value === 'string' ? value : JSON.stringify(value);
  return parseInvitation(text, type, RULES, NOW, false, 'f');
}

test('an invitation is read only when all of it is as this build writes it', () => {
  // The guest's clock may be hours ahead of the host's.
  expect(read('offer', OFFER)).toEqual(OFFER);
  expect(read('answer', ANSWER)).toEqual(ANSWER);
  // The second media line breaks the rule of a single section, though the application section is
  // still there.
  const video = SDP.replace('m=app', 'm=video 9 x\r\nm=app');
  // The checks run in a fixed order and the first one that fails gives the message, so a case must
  // pass all the checks before its own.
  const faults: [string, 'offer' | 'answer', unknown][] = [
    ['RTC invitation limit', 'offer', ' '.repeat(51201)],
    ['Invalid RTC invitation fields', 'offer', { ...OFFER, more: 1 }],
    ['Invalid RTC invitation fields', 'answer', null],
    ['RTC invitation expired or invalid', 'offer', { ...OFFER, room: '../room' }],
    ['RTC invitation expired or invalid', 'answer', { ...ANSWER, expires: NOW }],
    ['RTC invitation expired or invalid', 'answer', { ...ANSWER, expires: NOW + 120_001 }],
    ['RTC rule identity mismatch', 'offer', { ...OFFER, rules: { ...RULES, digest: 'c'.repeat(64) } }],
    ['RTC rule identity mismatch', 'offer', { ...OFFER, rules: 5 }],
    ['Invalid RTC answer proof', 'answer', { ...ANSWER, proof: 'A'.repeat(64) }],
    ['Invalid RTC SDP', 'offer', { ...OFFER, sdp: 5 }],
    ['RTC data-only fingerprint required', 'offer', { ...OFFER, sdp: video }],
    ['RTC relay requires explicit permission', 'offer', { ...OFFER, sdp: SDP.replace('host', 'relay') }],
  ];
  // The message is also given to expect, so a failing run names the case.
  for (const [fault, type, value] of faults) expect(() => read(type, value), fault).toThrow(fault);
  // Without a second argument checkDataSdp allows relays, unlike parseInvitation as read calls it.
  expect(checkDataSdp(SDP.replace('host', 'relay'))).toContain('relay');
});

test('the data channel of a description is written in the older form, and nothing else changes', () => {
  const legacy = SDP.replace('UDP/DTLS/SCTP webrtc-datachannel', 'DTLS/SCTP 5000').replace(
    'a=sctp-port:5000',
    'a=sctpmap:5000 webrtc-datachannel 1024',
  );
  expect(toLegacySctpSdp(SDP)).toBe(legacy);
  // Three texts that must come back untouched: one already in the older form, one with two port
  // lines, and one whose port is just above 65535.
  for (const other of [legacy, `${SDP}a=sctp-port:5000\r\n`, SDP.replace('5000', '65536')])
    expect(toLegacySctpSdp(other)).toBe(other);
});

test('only known servers help to find the way, and relays need a permission', () => {
  const login = { username: 'u', credential: 'c' };
  const trusted = normalizeIceServers(
    [{ urls: 'stun:a.example:3478' }, { urls: ['TURN:[::1]'], ...login }],
    true,
  );
  // The addresses come back as they were written, capitals included, and the login only with the
  // server that had one.
  expect(trusted.iceServers).toEqual([{ urls: ['stun:a.example:3478'] }, { urls: ['TURN:[::1]'], ...login }]);
  const stun = { urls: 'stun:a' };
  // The third value is the relay permission. undefined fails because it is no boolean, and a relay
  // fails both with a login but no permission and with permission but no login.
  const faults: [string, unknown, unknown][] = [
    ['Invalid trusted ICE configuration', Array(5).fill(stun), true],
    ['Invalid trusted ICE configuration', [], undefined],
    ['Invalid ICE server', [null], true],
    ['ICE server limit', [{ urls: Array(9).fill('stun:a') }], true],
    ['Invalid ICE URL', [{ urls: 'http://a' }], true],
    ['Relay requires explicit permission and credentials', [{ urls: 'turn:a', ...login }], false],
    ['Relay requires explicit permission and credentials', [{ urls: 'turn:a' }], true],
  ];
  for (const [fault, list, relay] of faults) expect(() => normalizeIceServers(list, relay)).toThrow(fault);
});

test('the proof covers both descriptions, and an app can make the same one', async () => {
  const proof = await invitationProof(OFFER, SDP, crypto);
  expect(proof).toMatch(/^[0-9a-f]{64}$/);
  // One changed digit in the answer's candidate must give another proof.
  expect(await invitationProof(OFFER, SDP.replace('10.0.0.1', '10.0.0.2'), crypto)).not.toBe(proof);
  const told: string[] = [];
  // Has no subtle, so canSign is false and invitationProof turns to the native function.
  const bare = {} as Crypto;
  const native = (secret: string, text: string) => {
    told.push(secret, text);
    return proof;
  };
  expect(await invitationProof(OFFER, 'a\r\n"/é', bare, native)).toBe(proof);
  expect(told[0]).toBe(OFFER.secret);
  // An app has to sign exactly this text: a JSON array in this order, with line breaks and quotes
  // escaped, but the slash and the é left as they are.
  expect(told[1]).toMatch(/^\["f","room","a+","v220-room-voice","b+",5,"v=0\\r\\n.*","a\\r\\n\\"\/é"\]$/);
  // 'no' is not 64 hex digits, so it is refused and not passed on as a proof.
  await expect(invitationProof(OFFER, SDP, bare, () => 'no')).rejects.toThrow('Invalid native RTC proof');
});
