/*
 * Checks what a frame sets in motion for each kind of battle. The mocked model, the recorder and
 * the replay clock all write into one `calls` list, so the tests compare order as well as number.
 * Through the `step` argument of `steppedPage` a test can change the battle in the middle of a
 * step.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import type { BattlePage } from '../../page/pageState';
import type { BattleResult, BattleState } from '../../records/battleTypes';
import { testPage } from '../testing/testPage';
import { advanceBattle } from './stepBattle';

// The spies sit on the shared model object and would otherwise reach into the next test.
afterEach(() => {
  vi.restoreAllMocks();
});

/** A page whose battle only counts its steps, with a recorder that writes down what it is told. */
function steppedPage(step: (s: BattleState) => void = () => {}, parts: Partial<BattlePage> = {}) {
  const calls: string[] = [];
  const state = Object.assign(M.create(), { phase: 'running' });
  const archive = {
    sample: () => void calls.push('sample'),
    finish: () => void calls.push('finish'),
    suspend() {},
    resume() {},
  };
  vi.spyOn(M, 'step').mockImplementation((battle, dt) => {
    calls.push(`step ${dt}`);
    step(battle);
  });
  vi.spyOn(M, 'stepDelegated').mockImplementation(() => void calls.push('delegated'));
  const page = testPage(state, {
    historyUI: {
      archive,
      player: null,
      open() {},
      tick: (dt) => void calls.push(`tick ${dt}`),
      leaveReplay() {},
    },
    ...parts,
  });
  return { page, calls };
}

test('a frame steps the battle as often as its time holds steps, and keeps the rest', () => {
  const { page, calls } = steppedPage();
  advanceBattle(page, 0.04, 0);
  expect(calls).toEqual([]);
  // 0.04 kept from before and 0.07 make 0.11: two steps of 0.05, with 0.01 left over.
  advanceBattle(page, 0.07, 0);
  expect(calls).toEqual(['step 0.05', 'sample', 'step 0.05', 'sample']);
  expect(page.accumulator).toBeCloseTo(0.01);
});

test('a battle that is decided takes no further step and closes its recording', () => {
  const { page, calls } = steppedPage((s) => {
    s.result = { outcome: 'victory' } as BattleResult;
  });
  // The time holds two steps, but the first one sets the result and the second is not taken.
  advanceBattle(page, 0.1, 0);
  expect(calls).toEqual(['step 0.05', 'sample', 'finish']);
});

// An empty list means only that model, recorder and replay clock heard nothing; `networkMotion`
// does not write into `calls`.
test.each<[string, Partial<BattleState>, Partial<BattlePage>, string[]]>([
  [
    'handed to the computer',
    { delegated: { persona: '', nextOrder: 0, level: 6 } },
    {},
    ['delegated', 'sample'],
  ],
  ['paused', {}, { paused: true }, []],
  ['waiting for its goals', { phase: 'targeting' }, {}, []],
  ['computed elsewhere', { network: { player: 'a' } }, {}, []],
  ['a replay', { isReplay: true }, {}, ['tick 0.05']],
])('a battle that is %s moves in its own way', (_, fields, parts, expected) => {
  const { page, calls } = steppedPage(undefined, parts);
  // Laid over the running battle after the page is made, so a row names only the fields in which
  // it differs.
  Object.assign(page.state, fields);
  advanceBattle(page, 0.05, 0);
  expect(calls).toEqual(expected);
});
