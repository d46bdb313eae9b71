/*
 * Feeds readRoom and normalizePlayer with data as another device might send it. One good room and
 * one good profile show what is kept; the other cases change a single thing and expect an error.
 */
import { expect, test } from 'vitest';
import { RULES } from '../testing/testEnvironment';
import { normalizePlayer } from './playerProfile';
import { readRoom } from './seats';

const [HOST, GUEST, THIRD] = ['a', 'b', 'c'].map((letter) => letter.repeat(32));
const seat = (player: string, slot: number, more: object = {}) => ({
  player,
  slot,
  team: Math.floor(slot / 3),
  name: 'x',
  faction: 'usa',
  ...more,
});
const ROOM = {
  id: 'd'.repeat(32),
  version: RULES.version,
  digest: RULES.digest,
  seed: 7,
  settings: {},
  roster: [seat(HOST, 0), seat(GUEST, 3)],
};

test('a guest takes only a room in which everybody has a place of his own', () => {
  // JSON.parse makes an own key of __proto__, where an object literal would set the prototype.
  // Neither it nor `more` may get into the room that is read.
  const given = JSON.parse(JSON.stringify({ ...ROOM, more: 1 }).replace('{', '{"__proto__":{"seed":9},'));
  const room = readRoom(given, GUEST, RULES);
  expect(room).toMatchObject({ ...ROOM, settings: { count: 1 } });
  expect([Object.keys(room), Object.getPrototypeOf(room)]).toEqual([Object.keys(ROOM), Object.prototype]);

  const roster = (...seats: unknown[]) => ({ ...ROOM, roster: seats });
  // In `seat`, slots 0 to 2 are team 0 and slots 3 to 5 are team 1, so slot 2 with team 1
  // contradicts itself.
  const faults: [string, unknown][] = [
    ['no room', null],
    ['another build', { ...ROOM, digest: 'e'.repeat(64) }],
    ['a seed too large', { ...ROOM, seed: 2 ** 32 }],
    ['himself first', roster(seat(GUEST, 0), seat(HOST, 3))],
    ['himself missing', roster(seat(HOST, 0), seat(THIRD, 3))],
    ['two on one seat', roster(seat(HOST, 3), seat(GUEST, 3))],
    ['a player twice', roster(seat(HOST, 0), seat(GUEST, 3), seat(GUEST, 4))],
    ['the wrong team', roster(seat(HOST, 0), seat(GUEST, 2, { team: 1 }))],
    ['no seat of the room', roster(seat(HOST, 0), seat(GUEST, 6))],
    ['no seats', { ...ROOM, roster: { length: 2 } }],
  ];
  for (const [name, fault] of faults)
    expect(() => readRoom(fault, GUEST, RULES), name).toThrow('Invalid direct seats');
  // The seats are fine here, so the settings are reached and fail with an error of their own.
  expect(() => readRoom({ ...ROOM, settings: { count: 99 } }, GUEST, RULES)).toThrow(
    'Invalid initial deployment',
  );
});

test('of a profile only what is known is kept', () => {
  // The spaces around the name don't count: 38 letters pass, and 39 fail below. A rank or warning
  // that is out of order is left out without an error.
  const given = { name: ` ${'x'.repeat(38)} `, faction: 'random', rank: 100, warning: 'yes', more: 1 };
  expect(normalizePlayer(given)).toEqual({ name: 'x'.repeat(38), faction: 'random', factionIcon: '' });
  expect(normalizePlayer({ name: 'x', faction: 'usa', rank: 3, warning: true })).toMatchObject({
    rank: 3,
    warning: true,
  });
  for (const name of ['  ', ` ${'x'.repeat(39)} `, 5]) {
    expect(() => normalizePlayer({ name, faction: 'usa' })).toThrow('Invalid direct player');
  }
});
