/*
 * Checks the common start of all shots: how many random numbers each kind uses, where hits and
 * misses land, what a grenade costs, and when a shot is refused or shot down. Most cases use two
 * soldiers 100 apart and look at the projectiles and the shooter's record after the launch. The
 * number of draws matters because every later event of a battle depends on the generator's state.
 */
import { describe, expect, it } from 'vitest';
import type { Actor, BattleState, WeaponKind } from '../../records/battleTypes';
import { random } from '../state/battleRandom';
import { BASES, RESEARCH_SECONDS } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { launch } from './launchProjectile';

function duel(): { s: BattleState; a: Actor; enemy: Actor } {
  const s = emptyMatch();
  const a = field(s, 0, { x: 2000, y: 1200 });
  const enemy = field(s, 1, { x: 2100, y: 1200 });
  return { s, a, enemy };
}

/** How many numbers the battle has drawn since its generator stood at `before`. */
function draws(s: BattleState, before: number): number {
  // A second generator starts from the old state and is advanced until both agree; -1 means that
  // 49 draws were not enough.
  const twin = { randomState: before } as BattleState;
  for (let count = 0; count < 50; count++) {
    if (twin.randomState === s.randomState) return count;
    random(twin);
  }
  return -1;
}

describe('a shot', () => {
  // The roll to hit takes one number, and a miss two more for direction and distance. A grenade
  // isn't rolled for, and a shell needs two for its point in the area.
  it.each<[kind: WeaponKind, accuracy: number, drawn: number]>([
    ['direct', 1, 1],
    ['direct', 0, 3],
    ['grenade', 0, 0],
    ['artillery', 0, 2],
  ])('of the kind %s with accuracy %d draws %d random numbers', (kind, accuracy, drawn) => {
    const { s, a, enemy } = duel();
    a.accuracy = accuracy;
    const before = s.randomState;
    expect(launch(s, a, enemy, kind)).toBe(true);
    expect(draws(s, before)).toBe(drawn);
  });

  it('leads a moving target, and misses by at least 25 and the radius of its blast', () => {
    const { s, a, enemy } = duel();
    Object.assign(enemy, { currentSpeed: 20, heading: Math.PI / 2 });
    a.accuracy = 1;
    launch(s, a, enemy, 'direct');
    expect(s.projectiles[0].target.x).toBeCloseTo(2100);
    // Speed 20 over a flight of 0.55 s puts the aim 11 further along the enemy's heading, here
    // straight along y.
    expect(s.projectiles[0].target.y).toBeCloseTo(1200 + 20 * 0.55);
    a.accuracy = 0;
    for (let i = 0; i < 20; i++) launch(s, a, enemy, 'cannon');
    // Misses are not led, so they are measured from where the enemy stands, though he is moving.
    for (const { target } of s.projectiles.slice(1)) {
      const off = Math.hypot(target.x - enemy.x, target.y - enemy.y);
      expect(off).toBeGreaterThanOrEqual(36 + 25);
      expect(off).toBeLessThanOrEqual(36 + 55);
    }
  });

  it('takes a grenade from the stock, and needs time before the next', () => {
    const { s, a, enemy } = duel();
    expect([launch(s, a, enemy, 'grenade'), launch(s, a, enemy, 'grenade')]).toEqual([true, false]);
    expect([a.grenades, s.projectiles.length]).toEqual([5, 1]);
    s.elapsed += 3;
    a.grenades = 1;
    expect(launch(s, a, enemy, 'grenade')).toBe(true);
    // The waiting time is over again, so only the empty stock can refuse this throw.
    s.elapsed += 3;
    expect(launch(s, a, enemy, 'grenade')).toBe(false);
  });

  it('is never fired at a hidden stealth machine', () => {
    const { s, a, enemy } = duel();
    enemy.modernRole = 'helicopter';
    // Shooter and generator are compared as text to prove that a refusal leaves no trace in
    // either.
    const before = JSON.stringify([a, s.randomState]);
    expect(launch(s, a, enemy, 'direct')).toBe(false);
    expect(JSON.stringify([a, s.randomState])).toBe(before);
  });

  it('is shot down over a barracks, and by a finished laboratory about every third time', () => {
    const { s, a } = duel();
    a.type = 'artillery';
    // No shell can land more than 40 from the centre, well inside the 200 the base covers, so one
    // shot is enough.
    launch(s, a, { ...BASES[1], radius: 40 }, 'artillery');
    expect(s.projectiles[0].defenseBaseId).toBe('base_1');

    const lab = s.research[3];
    Object.assign(lab, { status: 'researching', research: RESEARCH_SECONDS });
    for (let i = 0; i < 200; i++) launch(s, a, { x: lab.x, y: lab.y, radius: 40 }, 'artillery');
    const stopped = s.projectiles.filter((p) => p.defenseBaseId === lab.id).length;
    // A chance of 0.35 over 200 shells gives 70 on average; 25 either way leaves ample room for
    // luck.
    expect(stopped).toBeGreaterThan(45);
    expect(stopped).toBeLessThan(95);
  });
});
