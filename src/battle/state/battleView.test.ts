/*
 * Checks that a view keeps to itself what is assigned to it, that only the controls get through to
 * the battle below, and that views leave all battles with one shape in the engine.
 */
import { setFlagsFromString } from 'node:v8';
import { expect, test, vi } from 'vitest';
import { viewOver } from './battleView';
import { create } from './createBattle';

test('a view keeps what is assigned to it, but writes the controls of the record below', () => {
  const s = create();
  const view = viewOver(viewOver(s));
  view.activeEra = '2030';
  view.sequence = 7;
  view.marchShape = '口袋';
  s.elapsed = 3;
  expect(view).toMatchObject({ activeEra: '2030', sequence: 7, marchShape: '口袋', elapsed: 3 });
  expect(s).toMatchObject({ activeEra: '1970', sequence: 0, marchShape: '口袋' });
});

test('what is assigned to a view stays with it, also when the first battle that is looked at is a drill', async () => {
  // The accessors are shared by the whole module and added when a field is first met. A fresh
  // module makes the drill the first record to show it `formations`.
  vi.resetModules();
  const { viewOver } = await import('./battleView');
  const s = create();
  const { formations } = s;
  const drill = Object.create(s, {
    formations: { get: () => s.formations, set: (list) => Object.assign(s, { formations: list }) },
  });
  viewOver(drill).formations = [];
  viewOver(s).formations = [];
  expect(s.formations).toBe(formations);
});

test('all battles keep the same shape, also those that are commanded through views', () => {
  // This has to come first: `%HaveSameMap` is a syntax error until the flag is set.
  setFlagsFromString('--allow-natives-syntax');
  const haveSameShape = new Function('a', 'b', 'return %HaveSameMap(a, b)');
  const [first, second, third] = [create(), create(), create()];
  viewOver(second).sequence = 1;
  expect([haveSameShape(first, second), haveSameShape(second, third)]).toEqual([true, true]);
});
