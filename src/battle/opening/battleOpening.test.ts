/*
 * Plays the opening of a battle through its public steps: create a state, start it with a count
 * and a faction, then tap once for each formation through mapClick. The first group checks what
 * the last tap leaves behind: goals, orders, eras and factions. The second calls
 * openingAssignments directly, where the pairing can be checked without starting a battle. Each
 * test builds its own state, since start and the taps change it in place.
 */
import { describe, expect, test } from 'vitest';
import { mapClick } from '../orders/mapClick';
import { create } from '../state/createBattle';
import { start } from './battleOpening';
import { openingAssignments } from './openingAssignments';

const POINTS = [
  [2000, 600],
  [2100, 1100],
  [1900, 1700],
];

function deploy(points: number[][]) {
  const s = create(1);
  start(s, points.length, 'china');
  const results = points.map(([x, y]) => mapClick(s, x, y));
  return { s, results };
}

describe('opening a battle', () => {
  test('one tap for each formation, in any order, starts the same battle', () => {
    const { s, results } = deploy(POINTS);
    // The taps count down from the three formations. The last one also starts the battle, so the
    // phase is already running below.
    expect(results).toEqual([
      { kind: 'deployment_target', remaining: 2 },
      { kind: 'deployment_target', remaining: 1 },
      { kind: 'deployment_complete', remaining: 0 },
    ]);
    expect(s.phase).toBe('running');
    // Opening orders are written straight onto the formations and do not pass through giveOrder,
    // which would raise the sequence.
    expect(s.sequence).toBe(0);
    const goals = s.formations.map((f) => f.goal);
    // The tapped heights 600, 1100 and 1700 come back as 612, 1092 and 1692 because commandCenter
    // adjusts each point before the pairing.
    expect(goals.map((goal) => goal?.y)).toEqual([612, 1092, 1692]);
    // Reversing the taps changes nothing because the targets are sorted by x and then y before
    // they are paired.
    expect(deploy([...POINTS].reverse()).s.formations.map((f) => f.goal)).toEqual(goals);
  });

  test('the opening order keeps the arrangement, and the next order takes the shield', () => {
    const { s } = deploy(POINTS);
    const [f] = s.formations;
    expect(f).toMatchObject({ shape: '保持', stage: 'advance', explicit: true, openingOrder: true });
    const members = s.units.filter((u) => u.formationId === f.id);
    const [a, b] = [members[0], members[7]];
    const stations = [a, b].map((u) => u.formationStation ?? { x: 0, y: 0 });
    // Two members must stand as far apart in their stations as they do on the ground, which is
    // what keeping the arrangement means here.
    expect(stations[1].x - stations[0].x).toBeCloseTo(b.x - a.x);
    expect(stations[1].y - stations[0].y).toBeCloseTo(b.y - a.y);
    expect(s.marchShape).toBe('强盾');
    expect(s.movementOrder.option).toBe('强盾');
  });

  test('a defending side marches to its points to hold them', () => {
    const s = create(1);
    s.initialStrategy = 'defend';
    start(s, 1, 'usa');
    expect([s.faction, s.enemyFaction]).toEqual(['usa', 'china']);
    mapClick(s, 1500, 900);
    expect(s.formations[0]).toMatchObject({ task: 'defend', stage: 'defend_move' });
    expect(s.formations[0].defenseAnchor).toEqual(s.formations[0].goal);
  });

  test('a battle that begins in 2030 has formations of that era only', () => {
    const s = create(1);
    s.eraChoices = ['2030', '1970'];
    expect(start(s, 2, 'india')).toBe(true);
    expect(s.formations.map((f) => f.id)).toEqual(['e2030_wing_2', 'e2030_main_1']);
    expect(s.activeEra).toBe('2030');
    // Checking the units as well as the formations shows that enlist changed their era before
    // setCount dealt them out.
    expect(s.units.every((u) => u.era === '2030' && u.faction === 'india')).toBe(true);
    expect(s.research[0].engineer.era).toBe('2030');
    expect(s.research[3].engineer.faction).toBe('usa');
  });

  test('a bad start changes nothing, and the next one finds everybody', () => {
    const s = create(1);
    s.eraChoices = ['2030', '1970'];
    // The faction is compared with the listed ids, so the name of an inherited object property
    // does not pass as one.
    expect(start(s, 3, 'toString' as never)).toBe(false);
    expect(() => start(s, 9, 'china')).toThrow('Invalid formation count');
    expect([s.faction, s.formations.length]).toEqual([null, 5]);
    s.eraChoices = ['1970', '1970'];
    start(s, 1, 'china');
    // Had the failed starts already moved units to 2030, regrouping 1970 would pass them over and
    // fewer than 300 would be found.
    expect(s.units.filter((u) => u.formationId === 'main_1')).toHaveLength(300);
    // The phase is now targeting, so a second start is refused.
    expect(start(s, 1, 'china')).toBe(false);
  });
});

describe('pairing points with formations', () => {
  test('the shortest way in all wins, and spare formations go to the middle', () => {
    const s = create(1);
    const pairs = openingAssignments(
      s,
      s.formations,
      [
        { x: 900, y: 2100 },
        { x: 900, y: 400 },
      ],
      0,
      true,
    );
    // Pairs come in the order of the sorted targets, y 400 and then y 2100, which take formations
    // 2 and 5. The spare ones follow by number: 1, 3, 4.
    expect(pairs.map(({ form }) => form.number)).toEqual([2, 5, 1, 3, 4]);
    expect(pairs[2].point).toEqual(pairs[4].point);
    expect(openingAssignments(s, s.formations, [{ x: 900, y: 400 }])).toHaveLength(1);
  });

  test('of two equal pairings the one found first wins', () => {
    const s = create(1);
    const [a, b] = s.formations;
    // With all units on one spot both formations have the same centre, so either pairing costs
    // exactly the same.
    for (const u of s.units) Object.assign(u, { x: 1000, y: 1000 });
    const pairs = openingAssignments(
      s,
      [b, a],
      [
        { x: 2000, y: 1000 },
        { x: 3000, y: 1000 },
      ],
    );
    // The formations went in as wing_3, wing_2, but they are sorted by number first, so the
    // pairing with wing_2 in front is the first one found.
    expect(pairs.map(({ form }) => form.id)).toEqual(['wing_2', 'wing_3']);
  });
});
