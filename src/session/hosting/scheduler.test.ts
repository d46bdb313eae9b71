/*
 * Drives the Scheduler by hand, without timers: its scheduled callbacks land in an array, and
 * shifting one off and calling it makes exactly one step of one battle. The log of steps, the
 * mocked model and the mocked archive then show whose turn it was, what was disposed of and what
 * was recorded.
 */
import { expect, test, vi } from 'vitest';
import type { BattleModel } from '../../battle/battleModel';
import type { BattleState } from '../../records/battleTypes';
import { Scheduler } from './scheduler';

/**
 * Without a localSession these battles are stepped by model.stepDelegated and disposed of by
 * model.dispose, so the mocks see both.
 */
function battle(name: string, phase = 'running'): BattleState {
  return { playerName: name, phase, result: null, elapsed: 0 } as unknown as BattleState;
}

/** Tasks run when the test says so; `steps` tells whose turn it was. */
function hostingWith(step: (state: BattleState) => void = () => {}) {
  const tasks: (() => void)[] = [];
  const steps: string[] = [];
  const model = {
    delegate: vi.fn(),
    cleanup: vi.fn(),
    dispose: vi.fn(),
    stepDelegated(state: BattleState, dt: number) {
      steps.push(`${state.playerName} ${dt}`);
      step(state);
    },
  };
  const changed = vi.fn();
  const archive = { resume: vi.fn(), sample: vi.fn(), finish: vi.fn() };
  const scheduler = new Scheduler(model as unknown as BattleModel, archive as never, changed, {
    // push returns the new length, which becomes the timer handle; it is never null, so wake()
    // knows that a step is pending. At most one is pending at a time, so pop() removes the right
    // one.
    schedule: (run) => tasks.push(run),
    cancel: () => tasks.pop(),
  });
  return { scheduler, tasks, steps, model, archive, changed };
}

test('hosted battles take turns, one step at a time; one that is held does not move', () => {
  const { scheduler, tasks, steps } = hostingWith();
  for (const name of ['a', 'b', 'c']) scheduler.add(battle(name));
  scheduler.add(battle('held'), { paused: true });
  expect(tasks).toHaveLength(1);
  // Each callback queues its successor after its step. The cursor runs 0, 1, 2, and then 3 % 3
  // brings it back to 'a'; the held battle is in matches but not in running, so it gets no turn.
  for (let i = 0; i < 4; i++) tasks.shift()?.();
  expect(steps).toEqual(['a 0.05', 'b 0.05', 'c 0.05', 'a 0.05']);
  expect(scheduler.matches).toHaveLength(4);
});

test('a battle is taken once, while it is fought, and as long as the page stays', () => {
  const { scheduler, tasks, model } = hostingWith();
  const a = battle('a');
  expect([scheduler.add(a), scheduler.add(a), scheduler.add(battle('b', 'targeting'))]).toEqual([
    true,
    false,
    false,
  ]);
  expect(scheduler.take(a)).toBe(a);
  // Taking the last running battle also cancels the pending step.
  expect([scheduler.matches.length, tasks.length]).toEqual([0, 0]);
  expect(model.dispose).not.toHaveBeenCalled();
  scheduler.close();
  expect(scheduler.add(a)).toBe(false);
});

test('a battle that ends, or fails, leaves the others alone', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { scheduler, tasks, model, archive, changed } = hostingWith((state) => {
    if (state.playerName === 'won') state.phase = 'victory';
    if (state.playerName === 'broken') throw new Error('no way');
  });
  archive.finish.mockImplementation((state: BattleState) => {
    if (state.playerName === 'broken') throw new Error('nor a recording');
  });
  const [won, broken, other] = ['won', 'broken', 'other'].map((name) => battle(name));
  for (const state of [won, broken, other]) scheduler.add(state);
  // The turns go won, other, broken: removing 'won' shifts the list under the cursor, which is
  // already 1 and so points at 'other'; then 2 % 2 leads back to 'broken'.
  for (let i = 0; i < 3; i++) tasks.shift()?.();
  expect(scheduler.matches).toEqual([other]);
  expect(model.dispose.mock.calls).toEqual([[won], [broken]]);
  expect(changed).toHaveBeenCalledWith(broken, 'no way');
  // finish is called for both ended battles, and only its throw for 'broken' is caught and warned
  // about.
  expect([archive.finish.mock.calls.length, warn.mock.calls.length]).toEqual([2, 1]);
  expect(tasks).toHaveLength(1);
});
