/*
 * Calls the battle model with arguments that it must refuse and checks two things: the error names
 * the reason, and the state is still what it was. Each row brings its own call, and the shared
 * body opens a fresh battle, copies it, makes the call and compares.
 */
import { expect, test } from 'vitest';
import type { BattleState, CommandId, CommandOption } from '../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from './battleModel';
import { firstDifference } from './testing/firstDifference';
import { openedBattle } from './testing/openedBattle';

// Names such as "constructor" and "toString" are inherited by plain objects, so a lookup that does
// not ask for own keys would find something under them and let the command pass.
test.each<[string, string, (s: BattleState) => void]>([
  ['a step backwards', 'Invalid time step', (s) => M.step(s, -0.05)],
  ['a jump of an hour', 'Invalid advance', (s) => M.advance(s, 3600)],
  ['half a formation', 'Invalid formation count', (s) => M.setCount(s, 1.5)],
  ['a formation that nobody knows', 'Unknown formation', (s) => M.selectFormation(s, 'main_7')],
  ['an unknown command', 'Invalid command option', (s) => M.issue(s, 'constructor' as CommandId)],
  ['the option of another command', 'Invalid command option', (s) => M.issue(s, 'fire', '强盾')],
  ['an unknown shape', 'Invalid command option', (s) => M.issue(s, 'rush', 'toString' as CommandOption)],
])('%s is refused before anything has changed', (_, text, call) => {
  const s = openedBattle(2);
  // The copy has to be deep, or a change inside a nested list would show on both sides of the
  // comparison. Both sides are spread in the same way, so only the state's own enumerable fields
  // count.
  const before = structuredClone({ ...s });
  expect(() => call(s)).toThrow(text);
  expect(firstDifference({ ...s }, before)).toBeNull();
});
