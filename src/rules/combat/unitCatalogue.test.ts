/*
 * Checks the catalogue rows that `reference` builds, using small machine tables whose numbers are
 * easy to recognise in the results. One faction has a special machine here, so the row counts also
 * show what happens for a faction without one. The last test covers the faction lookups directly.
 */
import { expect, test } from 'vitest';
import { capabilities, equipmentName } from './factionTables';
import { type MachineTables, reference } from './unitCatalogue';

const machines: MachineTables = {
  SPECIAL: { usa: { role: 'frog', label: '战斗蛙', damage: 50, patrol: [3, 4] } },
  DOG: { role: 'dog', label: '机器狗', patrol: [1, 1] },
  DRONE: { role: 'combat_drone', label: '战斗无人机' },
  // Changes the soldier in place, as `machineRow` relies on. The slot shows up in the hit points:
  // slot 3 gives 103.
  configure: (soldier, slot, tankMobility) =>
    Object.assign(soldier, { maxHp: 100 + slot, mobilityFactor: tankMobility, damageMultiplier: 2 }),
};

test('soldiers make room for machines in 2030, and the laboratory stays last', () => {
  expect(reference('usa', '2030', machines).map((row) => `${row.id} ${row.label} ${row.weapon}`)).toEqual([
    'heavy M1A2 SEP cannon',
    'tank M1A1 cannon',
    'ifv M2A4 vehicle_mg',
    'antitank_vehicle M1134 cannon',
    'scout 侦察无人机 sniper',
    'engineer 研究所工程师 null',
    'artillery M109A7 artillery',
    'rocket 海马斯 rocket',
    'aircraft 运输机 null',
    'combat_drone 战斗无人机 machine_sniper',
    'dog 机器狗 machine_sniper',
    'special 战斗蛙 micro_missile',
    'laboratory 研究所 lab_cannon',
  ]);
});

test('machines show their own damage, speed and patrols', () => {
  const rows = reference('usa', '2030', machines);
  // The mobility of a 2030 tank: 1.4 for the era, scaled by a strategy rating of 95, gives 1.4525.
  const mobility = 1.4 * (0.8 + 95 / 400);
  // `configure` sets the multiplier to 2, but a micro missile has fixed damage, so the row shows
  // 1. The 50 is the machine's own damage, in place of the weapon's 28.8.
  expect(rows.find((row) => row.id === 'special')).toMatchObject({
    maxHp: 103,
    damage: 50,
    damageMultiplier: 1,
    patrolSpeedMultiplier: [3, 4],
    patrolMobilityRange: [3 * mobility, 4 * mobility],
  });
  // Without damage of its own it shows the weapon's: 48 * 2 = 96.
  expect(rows.find((row) => row.id === 'combat_drone')).toMatchObject({
    damage: 96,
    patrolSpeedMultiplier: null,
    patrolMobilityRange: [],
  });
  expect(rows.find((row) => row.id === 'rocket')).toMatchObject({ blastRadius: 90, friendlyFire: true });
});

test('the 1970 catalogue lists robots and drones as unavailable', () => {
  const rows = reference('china', '1970', machines);
  expect(rows).toHaveLength(16);
  expect(rows.filter((row) => !row.available).map((row) => row.id)).toEqual(['robot', 'drone']);
});

// `constructor` is a name that plain objects inherit, so a lookup that doesn't ask for own keys
// would find something.
test('unknown factions get middling ratings and plain names', () => {
  const ratings = capabilities('constructor');
  expect(ratings).toEqual([70, 70, 70, 70, 70]);
  expect(equipmentName('constructor', '1970', { type: 'rocket', label: '火箭炮' })).toBe('火箭炮');
  // Ten units remain in 2030, and two machines join them; the special one is missing.
  expect(reference('atlantis', '2030', machines)).toHaveLength(12);
  // Writing into the answer must not reach the shared ratings.
  capabilities('china')[0] = 0;
  expect(capabilities('china')[0]).toBe(35);
});
