/*
 * Checks aimReady over time by moving the battle's clock by hand and asking again. The function
 * keeps its progress on the actor (heading, last target, times of readiness), so the order of the
 * calls and the time between them decide the results.
 */
import { describe, expect, it } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import type { CollisionRuntime } from '../../records/collisionTypes';
import { emptyMatch, field } from '../testing/smallMatch';
import { aimReady } from './aiming';

/** Seconds until the actor may fire, aiming in every step. */
function secondsToAim(s: BattleState, a: Actor, target: Actor): number {
  const start = s.elapsed;
  // A call that returns false may still have turned the weapon, so asking is what makes progress.
  // The clock stays advanced for the next measurement, and 20 seconds end a hopeless wait.
  while (!aimReady(s, a, target) && s.elapsed < start + 20) s.elapsed += 0.05;
  return s.elapsed - start;
}

describe('aiming', () => {
  it('takes settling and reaction time at every new target, even in the same direction', () => {
    const s = emptyMatch();
    const a = field(s, 0, { x: 2000, y: 1200 });
    const near = field(s, 1, { x: 2100, y: 1200 });
    const far = field(s, 1, { x: 2150, y: 1200 });
    for (const target of [near, far, near]) {
      const seconds = secondsToAim(s, a, target);
      // Reaction takes less than 0.95 seconds and runs alongside settling, so with steps of 0.05
      // the sum stays under 1.1. The 1e-9 forgives rounding in the added steps.
      expect(seconds).toBeGreaterThanOrEqual(0.35 * (a.aimFactor ?? 1) - 1e-9);
      expect(seconds).toBeLessThan(1.1);
      expect(aimReady(s, a, target)).toBe(true);
    }
  });

  it('turns a vehicle slowly, and by no more than a quarter of a second after a pause', () => {
    const s = emptyMatch();
    const tank = field(s, 0, { type: 'vehicle', role: 'tank', x: 2000, y: 1200 });
    // The small offset puts the bearing just under pi. Turning 3.05 radians at 1.2 per second
    // takes over 2.5 seconds.
    const behind = field(s, 1, { x: 1900, y: 1200.001 });
    expect(secondsToAim(s, tank, behind)).toBeGreaterThan((Math.PI - 0.09) / 1.2);
    const ahead = field(s, 1, { x: 2100, y: 1200 });
    const before = tank.aimHeading ?? 0;
    s.elapsed += 10;
    aimReady(s, tank, ahead);
    // Of the ten seconds only 0.25 count, which makes 0.3 radians.
    expect(Math.abs((tank.aimHeading ?? 0) - before)).toBeCloseTo(1.2 * 0.25);
  });

  it('steps aside when something stands in the line of fire', () => {
    const s = emptyMatch();
    const a = field(s, 0, { x: 2000, y: 1200 });
    const target = field(s, 1, { x: 2100, y: 1200 });
    // Only from further down the map is the target in sight.
    const clearSight: CollisionRuntime['clearSight'] = (_s, from) => from.y > 1250;
    s.physicsRuntime = { ...s.physicsRuntime, clearSight };
    expect(aimReady(s, a, target)).toBe(false);
    expect(a.reaction?.resumeGoal).toEqual({ x: 2000, y: 1200 });
    // With bearing 0 the first lane tried is 65 further down, at 1265; precision -2 allows almost
    // 50 either way for the standing place found there.
    expect(a.goal.y).toBeCloseTo(1265, -2);
    expect(a.aimHeading).toBeNull();
  });
});
