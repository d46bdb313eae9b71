import { setFlagsFromString } from 'node:v8';
import { expect, test } from 'vitest';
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

test('all battles keep the same shape, also those that are commanded through views', () => {
  setFlagsFromString('--allow-natives-syntax');
  const haveSameShape = new Function('a', 'b', 'return %HaveSameMap(a, b)');
  const [first, second, third] = [create(), create(), create()];
  viewOver(second).sequence = 1;
  expect([haveSameShape(first, second), haveSameShape(second, third)]).toEqual([true, true]);
});
