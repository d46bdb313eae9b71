/*
 * Starts at points on the map's edge and proposes steps of length 3 towards smaller y, then checks
 * that the constrained result is no longer than that and lies inside.
 */
import { expect, test } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { constrain, inside } from '../../rules/battlefield/battlefieldOutline';
import { boundaryStep } from './boundaryStep';

test('a step against the edge of the map never becomes a longer slide along it', () => {
  for (let x = 100; x < 4400; x += 7) {
    const edge = constrain({ x, y: 0 });
    const a = { x: edge.x, y: edge.y } as Actor;
    for (const angle of [-2.5, -1.6, -0.6]) {
      const proposed = { x: a.x + Math.cos(angle) * 3, y: a.y + Math.sin(angle) * 3 };
      const step = constrain(boundaryStep(a, proposed));
      // The tiny allowance is for rounding alone.
      expect(Math.hypot(step.x - a.x, step.y - a.y)).toBeLessThanOrEqual(3 + 1e-9);
      expect(inside(step.x, step.y)).toBe(true);
    }
  }
});
