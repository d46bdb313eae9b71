/*
 * Tests the seat proofs and the resume helper against an in-memory database and a stubbed page.
 * The variable match plays the battle that counts for the player, and the stubbed account reads it
 * at each call, so a test switches battles by assigning it.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SaveHeader } from '../../directRoom';
import { openResumeStore } from '../../resumeStore';
import { createResume } from './resumeHelper';
import { signSeat, verifySeat } from './seatProof';

/**
 * 32 hexadecimal characters, as the helper's pattern for a direct battle demands.
 */
const ID = 'ab'.repeat(16);
const MATCH = `${ID}:7`;
const ROOM = { id: ID, seed: 7, digest: 'd' };

let match = MATCH;

beforeEach(() => {
  match = MATCH;
  // A new map for each test, so no seat is carried over from the one before.
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
  });
  vi.stubGlobal('OrvaneRiVoPersonal', {
    getAccount: () => ({ currentMatch: match ? { key: match } : null }),
  });
});
afterEach(() => vi.unstubAllGlobals());

test('a device proves its seat for one room and one battle, always with the same key', async () => {
  const proof = await createResume().proof('room');
  // A raw P-256 key has 65 bytes, the first of them 4: in base64 that is 88 characters, beginning
  // with B and ending in one equals sign.
  expect(proof).toMatchObject({ match: MATCH, key: expect.stringMatching(/^B.{86}=$/) });
  expect((await signSeat('other', '')).key).toBe(proof?.key);
  expect(await verifySeat(proof, 'room', MATCH)).toBe(true);
  // One thing is wrong in each row: the room, the battle, the length of the key, or the whole
  // proof.
  for (const [given, room, wanted] of [
    [proof, 'other', MATCH],
    [proof, 'room', ''],
    [{ ...proof, key: proof?.key.slice(1) }, 'room', MATCH],
    [null, 'room', MATCH],
  ] as const)
    expect(await verifySeat(given, room, wanted)).toBe(false);
  // This key doesn't have the form of a direct battle, so the proof is signed with an empty match.
  match = 'solo:1';
  expect(await createResume().proof('room')).toMatchObject({ match: '' });
});

test('only the seat of the battle that still counts is remembered', async () => {
  const resume = createResume();
  resume.remember(ROOM, 'player', 'host');
  expect(resume.previous(ROOM, 'player', 'host')).toBe(true);
  expect(resume.previous(ROOM, 'player', 'other')).toBe(false);
  expect(resume.previous({ ...ROOM, seed: 8 }, 'player', 'host')).toBe(false);
  // JSON leaves the undefined host out, so the stored seat would equal the one asked for. Only the
  // demand for a host key makes this false.
  resume.remember(ROOM, 'player', undefined);
  expect(resume.previous(ROOM, 'player', undefined)).toBe(false);
  resume.remember(ROOM, 'player', 'host');
  match = `${ID}:8`;
  expect(resume.previous(ROOM, 'player', 'host')).toBe(false);

  const header = { room: ROOM, host: 'host', keys: {} } as unknown as SaveHeader;
  // The stored header belongs to seed 7 while seed 8 counts, so loading fails until match is set
  // back.
  await openResumeStore().writeResume(() => ({ header }));
  await expect(resume.load({ digest: 'd' })).rejects.toThrow('没有可恢复的同版本直连存档');
  match = MATCH;
  expect(await resume.load({ digest: 'd' })).toEqual(header);
  expect(await resume.header({ digest: 'e' })).toBeNull();
});
