/*
 * Plays six steps of progress notes at fixed times and checks who counts as held up.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import { noteProgress, squeezesPast } from './patience';

/** Walks for five seconds between two corners of a way, and then on or not. */
function isHeldUp(getsOn: boolean): boolean {
  const corners = [0, 30, 900].map((x) => ({ x, y: 0 }));
  const a = { path: corners, pathIndex: 0, currentSpeed: 25 } as unknown as Actor;
  const s = { elapsed: 0 } as BattleState;
  for (let second = 0; second < 6; second++) {
    s.elapsed = second;
    // Flipping between corners leaves 915 or 885 to go: 30 gained is short of 40, so the mark
    // stays at second 0 and 5 exceeds 4.
    a.pathIndex = getsOn ? 2 : second % 2;
    noteProgress(s, a, getsOn ? 870 - 25 * second : 15);
  }
  return squeezesPast(s, a);
}

test('who turns back to the last corner of his way again and again loses his patience', () => {
  expect(isHeldUp(false)).toBe(true);
  expect(isHeldUp(true)).toBe(false);
});
