/*
 * Checks the limits on a step's size, that a battle which isn't running stands still, and that
 * timed work and fast-forward don't depend on how time is sliced.
 */
import { expect, test } from 'vitest';
import { create } from '../state/createBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { advance, step } from './battleStep';

test.each([0, -0.05, Number.NaN, Number.POSITIVE_INFINITY, 0.1000011])(
  'no battle takes a step of %s',
  (dt) => {
    expect(() => step(create(), dt)).toThrow('Invalid time step');
  },
);

test('only a running battle moves on', () => {
  const s = create();
  step(s, 0.100001);
  expect(s.elapsed).toBe(0);
});

test.each([0.05, 0.03, 0.1])('in steps of %s the second is reviewed once a second', (dt) => {
  const s = emptyMatch();
  field(s, 0);
  field(s, 1, { x: 3500 });
  const reviews: number[] = [];
  while (s.elapsed < 3.5) {
    const next = s.nextTacticCheck;
    step(s, dt);
    if (s.nextTacticCheck !== next) reviews.push(s.elapsed);
  }
  // A review may come late by less than one step, but no second is skipped or reviewed twice.
  expect(reviews.map((time) => Math.floor(time + 1e-8))).toEqual([0, 1, 2, 3]);
  for (const [second, time] of reviews.entries()) expect(time - second).toBeLessThan(dt + 1e-8);
});

test('a fast-forward ends exactly where it should', () => {
  const s = emptyMatch();
  field(s, 0);
  field(s, 1);
  // Runs as steps of 0.1, 0.1 and 0.05; the last is cut to what is left.
  advance(s, 0.25);
  expect(s.elapsed).toBeCloseTo(0.25, 10);
  expect(() => advance(s, 1200.5)).toThrow('Invalid advance');
  expect(() => advance(s, Number.NaN)).toThrow('Invalid advance');
});
