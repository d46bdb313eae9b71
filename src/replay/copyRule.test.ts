import { expect, test } from 'vitest';
import { clone } from './copyRule';

test('a copy holds what JSON would keep, without the routes and caches of the running battle', () => {
  const goal = { x: 1, y: Number.NaN };
  const actor = {
    id: 'a',
    goal,
    label: undefined,
    path: [goal],
    salvo: { sent: 2, path: 1, area: null },
    marks: new Map([[1, 2]]),
    seen: [undefined, Number.POSITIVE_INFINITY, true],
  };
  const copy = clone(actor);
  goal.x = 9;
  expect(copy).toStrictEqual({
    id: 'a',
    goal: { x: 1, y: null },
    salvo: { sent: 2, area: null },
    marks: {},
    seen: [null, null, true],
  });
  expect(clone(undefined)).toBeNull();
});
