import { beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattleState } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import { commandOrder } from './tapToCommand';

let state: BattleState;
let first: string;
const send = vi.fn((_: Packet) => true);
const previewRocket = vi.fn();

beforeEach(() => {
  state = openedBattle();
  first = state.formations[0].id;
  vi.clearAllMocks();
});

const tap = (x = 1000, y = 800, placement = {}) =>
  commandOrder({ bridge: { previewRocket }, send, report() {} }, state, { x, y }, placement);

test('an order without a facing looks at the enemy’s barracks, and takes a shape that its command has', () => {
  const [, enemy] = state.bases;
  state.movementOrder = { command: 'rush', option: '尖刺' };
  state.commandOptions.defend = '联防';
  state.inputMode = { kind: 'formation', id: first };
  expect(tap(enemy.x - 100, enemy.y)).toEqual({ kind: 'network_order' });
  expect(send.mock.lastCall?.[0]).toMatchObject({ ids: [first], heading: 0, shape: '尖刺', joint: false });
  // The panel shows it, as after an order in a battle of one's own.
  expect(state).toMatchObject({ command: 'advance', option: '尖刺' });
  state.inputMode = { kind: 'formation', id: first };
  tap(0, 0, { command: 'rush', joint: true, heading: 2 });
  expect(send.mock.lastCall?.[0]).toMatchObject({ heading: 2, shape: '联防', joint: true });
});

test('a regiment that merged or fell since it was chosen is left out, and with the last one the choice ends', () => {
  state.inputMode = { kind: 'formations', ids: ['gone', first] };
  tap();
  expect(send.mock.lastCall?.[0]).toMatchObject({ ids: [first] });
  state.inputMode = { kind: 'formations', ids: ['gone'] };
  expect(tap()).toEqual({ kind: 'ignored' });
  expect([send.mock.calls.length, state.inputMode.kind]).toEqual([1, 'none']);
});

test('more regiments than one order can name go out with several, and a joint line needs one', () => {
  const [pattern] = state.formations;
  state.formations = Array.from({ length: 25 }, (_, i) => ({ ...pattern, id: `f${i}` }));
  const ids = state.formations.map(({ id }) => id);
  state.inputMode = { kind: 'formations', ids };
  expect(tap()).toEqual({ kind: 'network_order' });
  expect(send.mock.calls.map(([packet]) => packet.ids)).toEqual([ids.slice(0, 20), ids.slice(20)]);
  state.inputMode = { kind: 'formations', ids };
  tap(1000, 800, { joint: true });
  expect(send).toHaveBeenCalledTimes(3);
});

test('launchers take their targets one after the other; what is not sent is asked for again', () => {
  state.inputMode = { kind: 'rockets', ids: ['r1', 'r2'], index: 0 };
  tap();
  send.mockReturnValueOnce(false);
  expect(tap()).toEqual({ kind: 'ignored' });
  tap();
  expect(send.mock.calls.map(([{ id }]) => id)).toEqual(['r1', 'r2', 'r2']);
  expect(previewRocket).toHaveBeenCalledTimes(2);
  expect(state.inputMode.kind).toBe('none');
});

test('six zones make an artillery order; a slip of the finger makes none, and a refused sixth is marked again', () => {
  state.inputMode = { kind: 'fire', points: [] };
  for (let i = 0; i < 5; i++) expect(tap(100 * i, 500)).toEqual({ kind: 'fire_point', remaining: 5 - i });
  expect(tap(411.9, 500)).toEqual({ kind: 'fire_duplicate', count: 5 });
  send.mockReturnValueOnce(false);
  expect(tap(412, 500)).toEqual({ kind: 'ignored' });
  expect(tap(412, 500)).toEqual({ kind: 'network_order' });
  expect(send.mock.lastCall?.[0]).toMatchObject({ type: 'battle.artillery', points: { length: 6 } });
});
