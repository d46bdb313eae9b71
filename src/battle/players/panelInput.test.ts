/*
 * Presses panel buttons through `input` on a newly opened battle and reads from the state what the
 * next tap would do. The presses of the first test share one battle, so their order matters.
 */
import { expect, test } from 'vitest';
import { openedBattle } from '../testing/openedBattle';
import { field } from '../testing/smallMatch';
import { input } from './panelInput';

test('a button of the command panel prepares the next tap', () => {
  const s = openedBattle(2);
  s.supportUnits = [field(s, 0, { id: 'R1', type: 'rocket', networkOwner: 'a' })];
  const all = s.formations.map((f) => f.id);
  // Player b owns no launcher. The button still counts as pressed, but the owner filter leaves no
  // ids and the mode becomes none.
  expect(input(s, 'fire', '火箭炮', 'b')).toBe(true);
  expect(s.inputMode).toEqual({ kind: 'none' });
  input(s, 'fire', '火箭炮', 'a');
  expect(s.inputMode).toEqual({ kind: 'rockets', ids: ['R1'], index: 0 });
  input(s, 'defend', '联防');
  expect(s).toMatchObject({
    marchShape: '联防',
    movementOrder: { command: 'defend', option: '联防' },
    inputMode: { kind: 'formations', ids: all },
  });
  // A selected formation narrows the ids to itself; before, both were prepared.
  s.selectedFormation = all[1];
  input(s, 'defend', '尖刺');
  expect(s.inputMode).toEqual({ kind: 'formations', ids: [all[1]] });
  // The button beside it sends them in the same shape.
  expect(s.commandOptions).toMatchObject({ advance: '尖刺', rush: '尖刺', defend: '尖刺' });
});

test('refuses unknown commands, and does nothing for a spectator', () => {
  const s = openedBattle(1);
  // `constructor` is inherited by plain objects, so only an own-key check refuses it.
  for (const [command, option] of [
    ['constructor', '保持'],
    ['rush', '均衡'],
  ]) {
    expect(() => input(s, command, option)).toThrow('无效指令选项');
  }
  s.network = { spectator: true };
  expect(input(s, 'rush', '尖刺')).toBe(false);
});
