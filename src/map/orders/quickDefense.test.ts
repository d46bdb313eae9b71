/*
 * Tests the quick defence with a hand-set clock and a mocked commit, so that time limits and
 * headings can be checked exactly. The regiment stands at (1000, 1000) and the enemy due east of
 * it, and the cases cover turning, confirming, refusing to begin and giving the tap back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { BattleState, Formation } from '../../records/battleTypes';
import { QuickDefense } from './quickDefense';

const EAST = 0;
/**
 * A quarter turn points towards larger y, as from (1000, 1000) to (1000, 1500).
 */
const SOUTH = Math.PI / 2;

let now: number;
let state: BattleState;
const commit = vi.fn<QuickDefense['commit']>(() => true);
const gesture = new QuickDefense(
  () => state,
  () => ({ x: 1000, y: 1000 }),
  () => ({ x: 3000, y: 1000 }),
  commit,
  () => now,
);

beforeEach(() => {
  now = 0;
  // Clears the recorded calls only; the mock goes on answering true.
  commit.mockClear();
  const formation = { id: 'f1', era: '1970', orderShape: '强盾' } as Formation;
  state = { phase: 'running', activeEra: '1970', formations: [formation] } as BattleState;
});

test('faces the enemy first, then the first tap away from the regiment; later taps only end in it', () => {
  expect(gesture.start('f1')).toBe(true);
  now = 999;
  expect(gesture.orient({ x: 1000, y: 1500 })).toBe(true);
  // The tap at 999 moved the limit to 1999, so this one is still taken, but it commits no third
  // heading.
  now = 1998;
  expect(gesture.orient({ x: 500, y: 1000 })).toBe(true);
  expect(commit.mock.calls.map(([, heading]) => heading)).toEqual([EAST, SOUTH]);
  // The limit itself is already too late, since the clock must be below it.
  now = 1999;
  expect(gesture.orient({ x: 500, y: 1000 })).toBe(false);
  expect(gesture.pending).toBeNull();
});

test('a tap on the regiment itself confirms the facing', () => {
  gesture.start('f1');
  // Half a unit off is within the distance that gives no direction, so the one commit is that of
  // the start.
  expect(gesture.orient({ x: 1000.5, y: 1000 })).toBe(true);
  expect(commit).toHaveBeenCalledOnce();
});

// Each case changes the state or the mock before the start, and none may leave a pending defence
// behind.
test.each<[string, () => void]>([
  ['the battle is a replay', () => Object.assign(state, { isReplay: true })],
  ['the computer commands', () => Object.assign(state, { delegated: {} })],
  ['the player only watches', () => Object.assign(state, { network: { spectator: true } })],
  ['the regiment is gone', () => Object.assign(state, { formations: [] })],
  ['the order is refused', () => commit.mockReturnValueOnce(false)],
])('does not begin when %s', (_, happens) => {
  happens();
  expect(gesture.start('f1')).toBe(false);
  expect(gesture.pending).toBeNull();
});

// The copy has the same contents but is another object, which is enough to end the gesture. The
// single commit is the one from the start.
test.each<[string, () => void]>([
  ['the battle was replaced', () => (state = { ...state })],
  ['the era was switched', () => Object.assign(state, { activeEra: '2030' })],
])('leaves the tap to others when %s', (_, happens) => {
  gesture.start('f1');
  happens();
  expect(gesture.orient({ x: 1000, y: 1500 })).toBe(false);
  expect(commit).toHaveBeenCalledOnce();
});
