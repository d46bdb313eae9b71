/*
 * Checks how units are dealt into formations and how eras gain them. The tests change a freshly
 * created battle by hand, marking officers, incoming waves or missing formations, and then look at
 * ids, unit counts and carried orders. Expected ids ending in 300 come from the actor sequence,
 * which is used when the plain id cannot be.
 */
import { describe, expect, test } from 'vitest';
import { create } from '../state/createBattle';
import { ensureEra, setActiveEra, setCount } from './formationGroups';

describe('grouping the regiments', () => {
  // Each row holds the count, the ids from the top lane down and the vehicles in each. Dealing 50
  // vehicles to 3 lanes by floor(i * 3 / 50) gives 17, 17 and 16.
  test.each([
    [1, ['main_1'], [50]],
    [2, ['wing_2', 'main_1'], [25, 25]],
    [3, ['wing_2', 'main_1', 'wing_3'], [17, 17, 16]],
    [4, ['wing_2', 'wing_3', 'main_1', 'wing_4'], [13, 12, 13, 12]],
    [5, ['wing_2', 'wing_3', 'main_1', 'wing_4', 'wing_5'], [10, 10, 10, 10, 10]],
  ])('%i formations share the vehicles from top to bottom', (n, ids, vehicles) => {
    const s = create(1);
    expect(setCount(s, n)).toBe(true);
    expect(s.formations.map((f) => f.id)).toEqual(ids);
    const groups = s.formations.map((f) =>
      s.units.filter((u) => u.type === 'vehicle' && u.formationId === f.id).map((u) => u.y),
    );
    expect(groups.map((ys) => ys.length)).toEqual(vehicles);
    for (let i = 1; i < n; i++)
      expect(Math.max(...groups[i - 1])).toBeLessThanOrEqual(Math.min(...groups[i]));
  });

  test('a count outside 1 to 5 is refused before anything changes', () => {
    const s = create(1);
    const before = s.formations;
    for (const n of [0, 6, 2.5, Number.NaN]) expect(() => setCount(s, n)).toThrow('Invalid formation count');
    // The identity of the array is compared: a successful regrouping would have replaced it.
    expect(s.formations).toBe(before);
  });

  test("officers' formations and arriving waves keep their units, and their ids", () => {
    const s = create(1);
    const [officers, , , arriving] = s.formations;
    officers.officerId = 3;
    arriving.incoming = true;
    const theirs = s.units.filter((u) => u.formationId === officers.id || u.formationId === arriving.id);
    const before = theirs.map((u) => u.formationId);
    setCount(s, 2);
    expect(theirs.map((u) => u.formationId)).toEqual(before);
    // The kept formations come first. The officer's wing_2 holds that id, so the new second wing
    // gets a suffix.
    expect(s.formations.map((f) => f.id)).toEqual(['wing_2', 'wing_4', 'wing_2_player_300', 'main_1']);
    // The two kept formations hold 120 of the 300 units, and half of the remaining 180 is 90.
    expect(s.units.filter((u) => u.formationId === 'main_1')).toHaveLength(90);
  });

  test('a formation that stays keeps its orders', () => {
    const s = create(1);
    const goal = { x: 2000, y: 900 };
    Object.assign(s.formations[2], { goal, shape: '尖刺', mergeInto: 'wing_2' });
    setCount(s, 3);
    // Goal and shape survive because main_1 exists before and after. The merge is cleared, and the
    // lane drops from 2 to 1 with fewer formations above it.
    expect(s.formations[1]).toMatchObject({ id: 'main_1', goal, shape: '尖刺', mergeInto: null, lane: 1 });
  });
});

describe('eras', () => {
  test('only an era with formations can be commanded', () => {
    const s = create(1);
    expect(setActiveEra(s, '2030')).toBe(false);
    ensureEra(s, '2030');
    expect(setActiveEra(s, '2030')).toBe(true);
    expect([s.activeEra, s.count, s.fire === s.fires['2030']]).toEqual(['2030', 1, true]);
    expect(setActiveEra(s, 'toString' as never)).toBe(false);
  });

  test('arrivals always find a main formation', () => {
    const s = create(1);
    const main = s.formations[2];
    // An officer's formation does not count as free, so the main role passes to the lowest number
    // left, wing_2.
    main.officerId = 1;
    ensureEra(s, '1970');
    expect(s.formations[0]).toMatchObject({ id: 'wing_2', main: true });
    for (const f of s.formations) f.officerId = 1;
    ensureEra(s, '1970');
    // With every formation under an officer there is no heir, so a new main one is added at the
    // end, under a suffixed id because the era still has formations.
    expect(s.formations.at(-1)).toMatchObject({ id: 'main_1_supply_300', main: true, number: 1 });
  });

  test('arrivals form up although nobody is left of five formations and a wave that was taken over', () => {
    const s = create(1);
    s.formations = [];
    // A noted count of 6 has to be lowered to 5 here, as setCount would throw on it.
    s.eraGroups['1970'].count = 6;
    ensureEra(s, '1970');
    expect(s.formations).toHaveLength(5);
  });
});
