/*
 * Runs emit against small hand-made battles and reads the result back from their event lists. The
 * observer belongs to the module and not to a battle, so it would outlive its test if it weren't
 * cleared after each one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { BattleState } from '../../records/battleTypes';
import { emit, observeEvents } from './eventLog';

const battle = () => ({ eventSequence: 0, elapsed: 7, events: [] }) as unknown as BattleState;

afterEach(() => {
  observeEvents();
  vi.restoreAllMocks();
});

test('the log keeps the last 240 events, and their numbers go on', () => {
  const s = battle();
  for (let i = 0; i < 1000; i++) emit(s, 'formation_arrived');
  expect(s.events.map((event) => event.id)).toEqual(Array.from({ length: 240 }, (_, i) => 761 + i));
});

test('an event has its own number, time and type, and absent members are left out', () => {
  const s = battle();
  // The id and time given here lose to the log's own, 1 and 7, which are written after the
  // payload.
  const payload = {
    near: true,
    command: 'rush',
    option: '保持',
    id: 'R1',
    time: 3,
    pocketScale: undefined,
  } as const;
  emit(s, 'formation_goal', payload);
  // Strict, because toEqual would also accept a pocketScale that is present but undefined.
  expect(s.events).toStrictEqual([
    { id: 1, time: 7, type: 'formation_goal', near: true, command: 'rush', option: '保持' },
  ]);
});

test('an observer that fails is dropped, and the battle goes on', () => {
  const s = battle();
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const failing = vi.fn(() => {
    throw new Error('disk full');
  });
  observeEvents(failing);
  emit(s, 'formation_arrived');
  emit(s, 'formation_arrived');
  // The event is already in the log when the observer gets it; the second emit finds no observer.
  expect(failing).toHaveBeenCalledExactlyOnceWith(s, s.events[0]);
  expect(error).toHaveBeenCalledExactlyOnceWith('Battle recording stopped.', new Error('disk full'));
  expect(s.events).toHaveLength(2);
});
