/*
 * Holds heights, slope, roughness and pace at chosen points to fixed numbers, then checks over a
 * grid of points that the closed-form gradient of `sample` agrees with differences taken from
 * `heightAt`.
 */
import { expect, test } from 'vitest';
import { HEIGHT, WIDTH } from './battlefieldLayout';
import { heightAt, movementFactor, sample } from './groundHeight';
import { certifiedSlope } from './slopeBound';

test('the ground has its heights, slopes and pace', () => {
  expect(heightAt(500, 500)).toBeCloseTo(10.3897, 4);
  expect(heightAt(1520, 540)).toBeCloseTo(91.0955, 4);
  expect(heightAt(2760, 1540)).toBeCloseTo(131.3757, 4);
  expect(heightAt(3360, 480)).toBeCloseTo(92.134, 4);
  expect(sample(500, 500).slope).toBeCloseTo(0.0195, 4);
  expect(sample(500, 500).roughness).toBeCloseTo(0.0644, 4);
  expect(movementFactor(500, 500, 0)).toBeCloseTo(0.8748, 4);
  // A slope of 9 alone makes the divisor at least 1 + 1.7 * 9 = 16.3, so the factor falls below
  // 0.07 and the floor of 0.3 answers.
  expect(movementFactor(500, 500, 0, { ...sample(500, 500), slope: 9 })).toBe(0.3);
  expect(certifiedSlope).toBeCloseTo(0.4461, 4);
});

test('the gradient is the difference of the heights to both sides, all over the battlefield', () => {
  let furthestOff = 0;
  for (let x = -20; x < WIDTH + 20; x += 17) {
    for (let y = -20; y < HEIGHT + 20; y += 13) {
      const ground = sample(x, y);
      // The 6 and 12 must follow `REACH` and its double: a difference over another distance is
      // another gradient.
      const dx = (heightAt(x + 6, y) - heightAt(x - 6, y)) / 12;
      const dy = (heightAt(x, y + 6) - heightAt(x, y - 6)) / 12;
      const off =
        Math.abs(ground.dx - dx) + Math.abs(ground.dy - dy) + Math.abs(ground.height - heightAt(x, y));
      furthestOff = Math.max(furthestOff, off);
    }
  }
  expect(furthestOff).toBeLessThan(1e-12);
});
