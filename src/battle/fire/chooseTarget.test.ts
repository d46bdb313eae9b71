/*
 * Checks which enemy a unit picks, and which armour a soldier would assault at close quarters.
 * Small scenes with known distances pin down single rules of priority and range. A crowd of 400
 * units then compares the grid search with a plain search through the whole list, which has its
 * own ranking. A change of priorities therefore has to be made in plainChoice too.
 */
import { describe, expect, it } from 'vitest';
import type { Actor, ActorData } from '../../records/battleTypes';
import { random } from '../state/battleRandom';
import { emptyMatch, field } from '../testing/smallMatch';
import { armorContact, chooseTarget } from './chooseTarget';
import { combatTargets } from './combatTargets';
import type { Target } from './targetList';

const TANK = { type: 'vehicle', role: 'tank' } as const;
const HEAVY = { type: 'vehicle', role: 'heavy' } as const;
const IFV = { type: 'vehicle', role: 'ifv' } as const;
const SCOUT = { type: 'scout' } as const;
const ANTITANK = { role: 'antitank' } as const;

type Seen = [data: Partial<ActorData>, distance: number];

/** The actor that a shooter at (2000, 1200) chooses among enemies who stand to its right. */
function choice(shooter: Partial<ActorData>, range: number, enemies: Seen[]): number | null {
  const s = emptyMatch();
  const a = field(s, 0, { ...shooter, x: 2000, y: 1200 });
  const seen = enemies.map(([data, distance]) => field(s, 1, { ...data, x: 2000 + distance, y: 1200 }));
  // The shooter is on team 0, which sees a target by its known flag; team 1 goes by enemyKnown.
  for (const enemy of seen) enemy.known = true;
  const target = chooseTarget(a, combatTargets(s), range);
  // Gives the index in the enemies passed in, null for no target, and -1 if something else was
  // chosen, such as a building.
  return target ? seen.findIndex(({ id }) => id === target.id) : null;
}

describe('choice of a target', () => {
  // The range in each row is passed to chooseTarget and replaces the shooter's own. It is
  // inclusive, so 150 is hit and 150.01 is not, but a range of 0 finds nobody, even on the same
  // spot. Wanted kinds are searched one group after another: a tank takes the heavy at 300 and
  // never gets to compare it with the tank at 200.
  it.each<[name: string, shooter: Partial<ActorData>, range: number, enemies: Seen[], chosen: number | null]>(
    [
      ['nobody beyond the range', {}, 150, [[{}, 150.01]], null],
      ['somebody right at the range', {}, 150, [[{}, 150]], 0],
      ['nothing without a range', {}, 0, [[{}, 0]], null],
      [
        'the nearest',
        {},
        150,
        [
          [{}, 90],
          [{}, 60],
          [{}, 80],
        ],
        1,
      ],
      [
        'of the equally near the first',
        {},
        150,
        [
          [{}, 90],
          [{}, 90],
        ],
        0,
      ],
      [
        'a heavy tank before a near one, for a tank',
        TANK,
        340,
        [
          [TANK, 200],
          [HEAVY, 300],
        ],
        1,
      ],
      [
        'armour before soldiers, for a tank',
        TANK,
        340,
        [
          [{}, 20],
          [IFV, 300],
        ],
        1,
      ],
      [
        'a scout before armour, for a rifleman',
        {},
        180,
        [
          [TANK, 100],
          [SCOUT, 150],
        ],
        1,
      ],
      ['no armour, for a light vehicle', IFV, 260, [[TANK, 100]], null],
      [
        'soldiers before armour, for an anti-tank soldier',
        ANTITANK,
        280,
        [
          [TANK, 100],
          [{}, 250],
        ],
        1,
      ],
      ['armour when there is nobody else, for an anti-tank soldier', ANTITANK, 280, [[TANK, 100]], 0],
      ['everybody, however far, for an unlimited range', {}, Infinity, [[{}, 2000]], 0],
    ],
  )('takes %s', (_name, shooter, range, enemies, chosen) => {
    expect(choice(shooter, range, enemies)).toBe(chosen);
  });

  it('engages a barracks only when nothing else is in range, and laboratories with heavy weapons', () => {
    const s = emptyMatch();
    const base = s.bases[1];
    const lab = s.research[5];
    Object.assign(lab, { x: base.x, y: base.y - 100, status: 'researching', known: true });
    base.known = true;
    const tank = field(s, 0, { ...TANK, x: base.x - 50, y: base.y });
    const rifleman = field(s, 0, { x: base.x - 50, y: base.y });
    // The barracks is only 50 away and the laboratory about 112, yet the tank's list puts barracks
    // last. The rifleman's list has no laboratories at all, so he is left with the barracks.
    expect(chooseTarget(tank, combatTargets(s))?.id).toBe(`lab_${lab.id}`);
    expect(chooseTarget(rifleman, combatTargets(s))).toBe(base);
  });

  it('is the same as when every unit looks at the whole list', () => {
    const s = emptyMatch();
    const roles = ['heavy', 'tank', 'ifv', 'recon_vehicle', 'antitank_vehicle'] as const;
    for (let i = 0; i < 400; i++) {
      // Whole numbers: many are equally far.
      const place = { x: 1700 + Math.floor(600 * random(s)), y: 900 + Math.floor(600 * random(s)) };
      // Every fourth unit is a vehicle; of the others, those whose number is divisible by 7 are
      // anti-tank soldiers.
      const kind = i % 4 === 0 ? { type: 'vehicle' as const, role: roles[i % 5] } : i % 7 ? {} : ANTITANK;
      const a = field(s, i % 2 ? 1 : 0, { ...kind, ...place });
      // Every eleventh unit is hidden from both sides, so a search that ignored sight would show
      // up.
      a.known = a.enemyKnown = i % 11 !== 0;
    }
    const targets = combatTargets(s);
    // Targets are compared as objects, so picking another unit at the same distance counts as a
    // difference too. That holds the grid search to the first in the list.
    const differing = [...s.units, ...s.enemies].filter(
      (a) => chooseTarget(a, targets) !== plainChoice(a, targets.entries),
    );
    expect(differing).toEqual([]);
  });
});

/**
 * Sorts all visible targets in range instead of using grids, slow but easy to check by eye.
 */
function plainChoice(a: Actor, entries: readonly Target[]): Target | null {
  const light =
    a.type === 'infantry' ? a.role !== 'antitank' : a.role === 'ifv' || a.role === 'recon_vehicle';
  // A higher rank is more wanted and -1 rules a target out. An anti-tank soldier gives people 3
  // and vehicles 1; a tank gives a heavy 7, another tank 6, other vehicles 5 and the rest 1.
  const rank = (t: Target) => {
    if (t.type !== 'vehicle') return a.type === 'infantry' || light ? 3 : 1;
    if (light) return -1;
    return a.type === 'infantry' ? 1 : t.role === 'heavy' ? 7 : t.role === 'tank' ? 6 : 5;
  };
  // Squares of whole numbers are exact, so equal distances really compare as equal.
  const distance = (t: Target) => (t.x - a.x) ** 2 + (t.y - a.y) ** 2;
  const seen = entries.filter(
    (t) =>
      t.alive &&
      t.team !== a.team &&
      (a.team === 0 ? t.known : t.enemyKnown) &&
      rank(t) >= 0 &&
      distance(t) <= a.attackRange ** 2,
  );
  // Rank decides first and distance only between equal ranks. The sort is stable, so full ties
  // keep the order of the list, and it works on the filtered copy, leaving the shared entries as
  // they are.
  return seen.sort((t, u) => rank(u) - rank(t) || distance(t) - distance(u))[0] ?? null;
}

describe('armour for close assault', () => {
  it('is looked for further away by soldiers whose vehicle fights', () => {
    const s = emptyMatch();
    const escort = field(s, 0, { ...TANK, x: 2000, y: 1200 });
    const soldier = field(s, 0, { x: 2000, y: 1200, escortId: escort.id });
    const enemy = field(s, 1, { ...TANK, x: 2170, y: 1200 });
    enemy.known = true;
    expect(armorContact(s, soldier, combatTargets(s))).toBeNull();
    // At 170 the enemy is beyond the usual 160. Once the escorted vehicle has a target, the
    // soldier's vision range counts instead.
    escort.targetId = enemy.id;
    expect(armorContact(s, soldier, combatTargets(s))).toBe(enemy);
    escort.targetId = null;
    // Exactly 160 away, the enemy is found without the vehicle's help, because the limit is
    // inclusive.
    enemy.x = 2160;
    expect(armorContact(s, soldier, combatTargets(s))).toBe(enemy);
    // The role alone rules him out now, since the enemy hasn't moved.
    soldier.role = 'antitank';
    expect(armorContact(s, soldier, combatTargets(s))).toBeNull();
  });
});
