/*
 * Follows a battle from `checkpoint` through a structured clone to `restoreCheckpoint`. The tests
 * check what comes back, what is reset on the way, which records are refused as saves and which
 * battles give none.
 */
import { expect, test } from 'vitest';
import type { Phase } from '../../records/battleTypes';
import { phoneRuntime } from '../../rules/collision/runtimes';
import { setNavigationProfile } from '../motion/navigationSwitches';
import { start } from '../opening/battleOpening';
import { emptyMatch, field } from '../testing/smallMatch';
import { dispose } from './battleCleanup';
import { type Checkpoint, checkpoint, restoreCheckpoint } from './checkpoint';
import { create } from './createBattle';

/** Saves as a page does: shared records stay shared. */
function saved(s = runningBattle()): Checkpoint {
  // One clone of the whole record keeps an actor in `units` and in the index a single object. The
  // restore compares the two by identity and would refuse separate copies.
  return structuredClone(checkpoint(s)) as Checkpoint;
}

function runningBattle() {
  const s = create(7);
  s.phase = 'running';
  s.elapsed = 12.5;
  s.inputMode = { kind: 'recon' };
  s.selectedFormation = 'main_1';
  s.marchShape = '尖刺';
  return s;
}

test('a restored battle is the saved one, also after the old one was closed', () => {
  const s = runningBattle();
  setNavigationProfile(s, 'mobile-reserved');
  const record = saved(s);
  const { actorSequence, randomState } = s;
  // Closing empties the battle's lists in place. The clone was taken before, so it still has its
  // 300 units.
  dispose(s);
  const restored = restoreCheckpoint(record);
  expect(restored).toMatchObject({ elapsed: 12.5, actorSequence, randomState, eventSequence: 2 });
  expect(restored).toMatchObject({
    marchShape: '尖刺',
    inputMode: { kind: 'none' },
    selectedFormation: null,
  });
  expect(restored.physicsRuntime).toBe(phoneRuntime);
  // A spread passes over this hidden field, so the save carries it separately as `danger`. The
  // runtime isn't saved at all but found again from the navigation profile.
  expect(restored.dangerRadius).toBe(false);
  expect(restored.units).toHaveLength(300);
  expect(restored.actorIndex.get('unit_7')).toBe(restored.units[7]);
  expect(restored.actorIndex.get('eng_west_1')).toBe(restored.research[0].engineer);
  expect(restored.fire).toBe(restored.fires['1970']);
});

test('a battle that still waits for its deployment points keeps waiting for them', () => {
  const s = create();
  start(s, 3, 'china');
  // Restoring resets the input mode only in phase "running"; a battle in phase "targeting" gets
  // back the one it was saved with.
  expect(restoreCheckpoint(saved(s)).inputMode).toEqual(s.inputMode);
});

// Each case breaks one condition of `isComplete`. The last one needs `Object.hasOwn`, since
// `constructor` can be found on any plain object by inheritance.
test.each<[string, (record: Checkpoint) => void]>([
  ['another version', (record) => Object.assign(record, { version: 2 })],
  ['no fields', (record) => Object.assign(record, { data: null })],
  ['a finished battle', ({ data }) => Object.assign(data, { phase: 'victory' })],
  ['a clock that is no number', ({ data }) => Object.assign(data, { elapsed: Number.NaN })],
  ['an index that is no map', (record) => Object.assign(record, { actors: {} })],
  [
    'an actor that is only a copy',
    ({ data }) => Object.assign(data, { units: [structuredClone((data.units as object[])[0])] }),
  ],
  ['an era without controls', ({ data }) => Object.assign(data, { activeEra: 'constructor' })],
])('%s is no save', (_, spoil) => {
  const record = saved();
  spoil(record);
  expect(() => restoreCheckpoint(record)).toThrow('单机存档不完整');
});

test('a save can not reach behind the record', () => {
  const record = saved();
  // A plain assignment to `__proto__` would change the prototype; this makes it a key that
  // `Object.keys` lists. The restore skips names that `Object.prototype` has, so neither this nor
  // `constructor` is copied.
  Object.defineProperty(record.data, '__proto__', { value: { units: [] }, enumerable: true });
  Object.assign(record.data, { constructor: 1 });
  const restored = restoreCheckpoint(record);
  expect(Object.getPrototypeOf(restored)).toBe(Object.prototype);
  expect(Object.hasOwn(restored, 'constructor')).toBe(false);
});

test.each<[string, Phase, object]>([
  ['a battle before its start', 'deployment', {}],
  ['a closed battle', 'closed', {}],
  ['a replay', 'running', { isReplay: true }],
  ["another host's battle", 'running', { network: { team: 0 } }],
])('%s is not saved', (_, phase, fields) => {
  const s = emptyMatch();
  field(s, 0);
  expect(checkpoint(Object.assign(s, { phase }, fields))).toBeNull();
});
