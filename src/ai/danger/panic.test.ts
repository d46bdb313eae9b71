/*
 * Checks whom a first shell frightens and how the delay before the dash is spread. `spreadPanic`
 * only notes a pending panic; the run itself comes later, from the danger tick.
 */
import { expect, test } from 'vitest';
import { tacticalApi } from '../../battle/serviceTables';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import { reactionNoise, spreadPanic } from './panic';

test('the first shell frightens enemies who stand around it, and nobody else', () => {
  const s = emptyMatch();
  const zone = {
    x: 2265,
    y: 1170,
    radius: 95,
    id: 'artillery:1:2265:1170:',
    kind: 'artillery',
    team: 1,
    hits: 1,
    active: false,
    expiresAt: 8,
  } as const;
  // Panic reaches three times the radius, 3 × 95 = 285, so 200 is within it and 500 below is not.
  const near = field(s, 0, { x: 2265 + 200 });
  const others = [
    field(s, 1),
    field(s, 0, { x: 2265 + 500 }),
    field(s, 0, { type: 'artillery', role: undefined }),
    field(s, 0, { flying: true }),
    field(s, 0),
  ];
  // A goal more than 60 away makes him a traveller, and travellers are passed over.
  others[4].goal = { x: 1000, y: 1000 };
  spreadPanic(s, zone, tacticalApi);
  expect(near.panicPending?.zoneId).toBe(zone.id);
  expect(near.panicPending?.at).toBeLessThan(0.8);
  expect(others.filter(({ panicPending }) => panicPending)).toEqual([]);
});

test('reactions to shelling differ by the plain hash of the id', () => {
  expect(reactionNoise('abc', 0)).toBeCloseTo(0.10266, 5);
  expect(reactionNoise('abc', 1)).not.toBe(reactionNoise('abc', 0));
});
