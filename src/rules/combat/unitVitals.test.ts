/*
 * Compares the results of `vitals` with numbers worked out by hand, and checks what a unit keeps
 * when its faction has no ratings. Each case lists just the fields it is about.
 */
import { expect, test } from 'vitest';
import { type UnitKind, vitals } from './unitVitals';

// The first case shows the ratings at work: a vehicle rating of 35 gives 160 * (0.65 + 35 / 140) =
// 144 hit points, and a strategy rating of 100 gives 340 * 1.05 = 357 range. The rocket keeps its
// 100 seconds, although era and training shorten other reloads.
test.each<[UnitKind, Record<string, number>]>([
  [
    { type: 'vehicle', role: 'tank', era: '1970', faction: 'china' },
    {
      maxHp: 144,
      hp: 144,
      attackRange: 357,
      visionRange: 280,
      reloadSeconds: 5.3625,
      resolve: 1.1,
      damageMultiplier: 0.8192,
      mobilityFactor: 1.05,
      accuracy: 0.7416,
      aimFactor: 0.8222,
    },
  ],
  [
    { type: 'infantry', role: 'rifle', faction: 'china' },
    { maxHp: 36, attackRange: 189, damageMultiplier: 1.3192 },
  ],
  [
    { type: 'vehicle', role: 'heavy', era: '2030', faction: 'usa' },
    { maxHp: 863, attackRange: 823.68, visionRange: 500 },
  ],
  [
    { type: 'rocket', era: '2030', faction: 'soviet' },
    { maxHp: 409, attackRange: 1999.8, reloadSeconds: 100 },
  ],
  [{ type: 'artillery', era: '1970', faction: 'india' }, { pointDefenseRange: 236.6 }],
  [
    { type: 'vehicle', role: 'recon_vehicle' },
    { maxHp: 160, attackRange: 260, reloadSeconds: 1.5 },
  ],
  [
    { type: 'scout', members: 2, era: '2030' },
    { maxHp: 180, visionRange: 540, initialMembers: 2 },
  ],
  [
    { type: 'laboratory', era: '2030', faction: 'usa' },
    { hp: 1200, attackRange: 600, regeneration: 5 },
  ],
])('%o has its statistics', (unit, expected) => {
  const statistics = vitals(unit) as unknown as Record<string, number>;
  // Four decimals are compared, which is why the expected values may be rounded to four.
  for (const [name, value] of Object.entries(expected)) expect(statistics[name], name).toBeCloseTo(value, 4);
});

test.each([null, 'constructor'])('a unit of the faction %s keeps the unscaled numbers', (faction) => {
  const tank = vitals({ type: 'vehicle', role: 'tank', faction });
  expect(tank).toMatchObject({ maxHp: 160, attackRange: 340, accuracy: 0.72 });
  // Spread into an actor, a present but undefined field would wipe the value that stands there.
  expect(Object.keys(tank)).not.toContain('aimFactor');
});
