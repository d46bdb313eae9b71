/*
 * Checks the gun sampler on flat ground, with one barracks and two laboratories on opposite sides.
 * The first test looks at guns without targets; the second takes one sampler through successive
 * battle times, so each expectation there builds on the calls before it.
 */
import { expect, test } from 'vitest';
import type { Base, BattleState, Lab, Projectile } from '../records/battleTypes';
import { createSampler } from './defenseGuns';

const terrain = { heightAt: () => 0 };
const base = { id: 'base_0', team: 0, x: 500, y: 1000, captureRadius: 320 } as Base;
const lab = {
  id: 'east_1',
  team: 1,
  x: 3000,
  y: 1000,
  health: 9,
  status: 'researching',
  research: 360,
} as Lab;

function shot(id: number, y: number): Projectile {
  const to = { x: 900, y, z: 150 };
  const flight = {
    kind: 'artillery',
    from: { x: 3000, y },
    target: to,
    defensePoint: to,
    interceptFraction: 1,
  };
  return { ...flight, id, start: 9, duration: 2, impacted: false, defenseBaseId: base.id } as Projectile;
}

function at(elapsed: number, projectiles: Projectile[] = []): BattleState {
  // The second laboratory is one second of research behind the first and must add no gun.
  const research = [lab, { ...lab, id: 'east_2', research: 359 }];
  return { elapsed, eventSequence: 0, projectiles, bases: [base], research } as unknown as BattleState;
}

test('guns rest toward the enemy, two on a barracks and one on a finished laboratory', () => {
  const guns = createSampler()(at(10), terrain);
  expect(guns.map(({ id, angle, tilt, active }) => [id, angle, tilt, active])).toEqual([
    ['base_0:0', 0, -0.5, false],
    ['base_0:1', 0, -0.5, false],
    ['east_1:0', Math.PI, -0.5, false],
  ]);
});

test('each gun of a barracks takes a shot of its own and fires on for half a second', () => {
  const sample = createSampler();
  // At 11 both shots have flown their full two seconds from 9, so they are at their targets,
  // within reach of both guns.
  const state = at(11, [shot(1, 900), shot(2, 1100)]);
  const [upper, lower] = sample(state, terrain);
  expect(upper.aim?.y).toBeCloseTo(900, 6);
  expect(lower.aim?.y).toBeCloseTo(1100, 6);

  const later = (elapsed: number, projectiles: Projectile[]) => {
    // The state is changed in place because the sampler forgets its bursts when it is handed
    // another object.
    Object.assign(state, { elapsed, projectiles });
    return sample(state, terrain)[1];
  };
  expect(later(11.45, [])).toMatchObject({ active: true, burst: 11 });
  // By now this is the empty list of the previous call, so the stored guns come back, still
  // firing.
  expect(later(11.45, state.projectiles).rounds.length).toBeGreaterThan(0);
  expect(later(11.6, []).active).toBe(false);
  // With one shot left, both take it, in a new burst.
  expect(later(12, [shot(3, 900)])).toMatchObject({ active: true, burst: 12 });
  // A replay that jumps back forgets the bursts.
  expect(later(5, []).aim).toBeNull();
});
