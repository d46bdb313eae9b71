/*
 * Checks how many guns and launchers each wave brings, which ids they get and where they may
 * stand. A fresh battle is built before each test, and the waves then run on that one shared
 * state, so claims, serials and losses carry over from wave to wave within a test.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Actor, BattleState, SupportCount } from '../../records/battleTypes';
import { BASES, MINES } from '../state/battleTables';
import { create } from '../state/createBattle';
import { supportFor } from '../state/livingSupport';
import { deploySupport, rearPosition, replenishSupport } from './supportSupply';

let s: BattleState;

beforeEach(() => {
  s = create();
  s.phase = 'running';
});

function wave(number: number): SupportCount {
  s.batchId = number;
  return replenishSupport(s);
}

/**
 * Marks weapons dead in place. They drop out of the next count, which is how a wave notices the
 * loss.
 */
function lose(type: Actor['type'], count: number): void {
  const weapons = supportFor(s).filter((u) => u.type === type);
  for (const u of weapons.slice(0, count)) u.alive = false;
}

describe('the weapons that come with the waves', () => {
  it.each([
    [
      'by default',
      6,
      1,
      [
        [0, 0],
        [6, 1],
        [0, 0],
        [0, 0],
      ],
    ],
    [
      'at most',
      18,
      3,
      [
        [0, 0],
        [10, 2],
        [0, 0],
        [8, 1],
      ],
    ],
  ])('%s', (_, artillery, rocket, expected) => {
    Object.assign(s.deploymentLimits, { artillery, rocket });
    const supplied = [1, 2, 3, 4].map(wave);
    expect(supplied.map((count) => [count.artillery, count.rocket])).toEqual(expected);
  });

  it('replace at most five lost guns and one launcher', () => {
    wave(2);
    lose('artillery', 6);
    lose('rocket', 1);
    // Six guns are gone, but the claim of 6 did not grow on the odd wave, so due is 0 + min(6, 5)
    // = 5.
    expect(wave(3)).toEqual({ artillery: 5, rocket: 1 });
    expect(supportFor(s).map((u) => u.id)).toEqual(['A7', 'A8', 'A9', 'A10', 'A11', 'R2']);
  });

  it('take the rear of their own side', () => {
    s.enemyBatchId = 2;
    replenishSupport(s, 1);
    const guns = supportFor(s, 1);
    expect(guns.map((u) => u.id)).toContain('enemy_A1');
    expect(guns.every((u) => s.enemies.includes(u) && u.goal.x > 3000)).toBe(true);
  });
});

it('drops a launcher that would be the fourth', () => {
  Object.assign(s.deploymentLimits, { artillery: 0, rocket: 3 });
  wave(2);
  wave(4);
  const order = { id: 'R9', type: 'rocket', team: 0, era: '1970', battery: 1 } as const;
  // True here means that the order is settled, not that a weapon appeared: the length stays 3.
  expect(deploySupport(s, order)).toBe(true);
  expect(supportFor(s)).toHaveLength(3);
});

it('keeps rear places apart from each other, from barracks and laboratories', () => {
  Object.assign(s.deploymentLimits, { artillery: 20, rocket: 3 });
  wave(2);
  wave(4);
  const weapons = supportFor(s);
  expect(weapons).toHaveLength(23);
  const place = rearPosition(s);
  if (!place) throw new Error('No place was left');
  const distance = (p: { x: number; y: number }) => Math.hypot(p.x - place.x, p.y - place.y);
  // Goals are measured, not positions, as the weapons are still near their spawn.
  expect(Math.min(...weapons.map((u) => distance(u.goal)))).toBeGreaterThanOrEqual(102);
  expect(Math.min(...[...BASES, ...MINES].map(distance))).toBeGreaterThan(90);
});
