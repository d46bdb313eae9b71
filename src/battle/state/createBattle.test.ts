/*
 * Looks at a battle from its creation to its end: what `create` puts in, how the controls follow
 * the active era, where an empty formation counts as being, and what `cleanup` and `dispose` do to
 * the lists.
 */
import { expect, test } from 'vitest';
import { cleanup, dispose } from './battleCleanup';
import { create } from './createBattle';
import { centroid, livingActors, stats } from './forces';
import { HIDDEN_FIELDS } from './hiddenFields';

test('a new battle has five regiments, five formations and a fresh generator', () => {
  const s = create(20260927);
  expect(s.units.map((u) => u.id)).toEqual(Array.from({ length: 300 }, (_, i) => `unit_${i}`));
  expect(livingActors(s)).toEqual(s.units);
  // The 300 units and the six engineers of the laboratories, who are in none of the lists.
  expect(s.actorIndex.size).toBe(306);
  const counted = { time: 0, type: 'formation_count', count: 5, era: '1970' };
  expect(s.events).toEqual([
    { id: 1, ...counted },
    { id: 2, ...counted },
  ]);
  expect(s).toMatchObject({
    actorSequence: 300,
    eventSequence: 2,
    randomState: 20260927,
    phase: 'deployment',
  });
  expect(stats(s)).toMatchObject({ vehicles: 50, infantry: 250, wounded: 0 });
  expect(stats(s, '2030')).toMatchObject({ vehicles: 0, infantry: 0, wounded: 0 });
  // The seed is taken as an unsigned 32-bit number, so -1 and 4294967295 are the same.
  expect(create(-1).randomState).toBe(create(2 ** 32 - 1).randomState);
});

test('soldiers stand behind the vehicle that they follow', () => {
  const { units } = create();
  const [vehicle, second] = units;
  expect(second.y - vehicle.y).toBeCloseTo(43);
  expect(units[5].x - vehicle.x).toBeCloseTo(105);
  // Behind means towards smaller x: three soldiers stand 27 back and 11 apart, the next row begins
  // at 41.
  const squad = units.slice(10, 15);
  expect(squad.map((u) => [Math.round(u.x - vehicle.x), Math.round(u.y - vehicle.y)])).toEqual([
    [-27, -11],
    [-27, 0],
    [-27, 11],
    [-41, -11],
    [-41, 0],
  ]);
});

test('the controls that a battle shows are those of its active era', () => {
  const s = create();
  s.activeEra = '2030';
  s.marchShape = '尖刺';
  expect(s.eraControls['1970'].marchShape).toBe('保持');
  s.activeEra = '1970';
  expect(s.marchShape).toBe('保持');
  // A spread reads the accessors, so the copy holds the controls of the active era as plain
  // values.
  const copied = { ...s };
  expect(copied.option).toBe('强盾');
  for (const hidden of HIDDEN_FIELDS) expect(copied).not.toHaveProperty(hidden);
});

test('a formation without members counts as being at its own barracks', () => {
  const s = create();
  const [f] = s.formations;
  // With nobody left alive there is no middle, and `centroid` falls back to the first of the
  // bases.
  for (const u of s.units) if (u.formationId === f.id) u.alive = false;
  expect(centroid(s, f)).toMatchObject({ x: s.bases[0].x, y: s.bases[0].y });
});

test('a cleanup forgets the dead, and a closed battle is empty for everybody who still holds its lists', () => {
  const s = create();
  const { units } = s;
  expect(cleanup(s, true)).toBe(0);
  units[0].alive = false;
  s.planQueue.push(units[0].id, units[1].id);
  expect(cleanup(s)).toBe(1);
  expect(s.planQueue).toEqual(['unit_1']);
  // The cleanup put a new list in place of the old one, which still holds the dead unit.
  expect(units).toHaveLength(300);
  expect(s.units).toHaveLength(299);
  const held = s.units;
  dispose(s);
  // Closing a battle a second time must do no harm.
  dispose(s);
  expect(held).toEqual([]);
  expect(livingActors(s)).toEqual([]);
  expect(s.phase).toBe('closed');
});
