/*
 * Checks how marks on the map become orders, on a bare battle state that holds little more than
 * units and a clock. The helpers add formations to the shared allies and units, which are emptied
 * before each test. Goals are compared with some slack, since they are moved to open ground.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Actor, BattleState, Formation, MapSignal } from '../../records/battleTypes';
import { cleanOfficers } from '../../rules/loadout/cleanLoadout';
import { signalOrder } from './signalOrder';

const officers = cleanOfficers([]);
let s: BattleState;
let allies: Formation[];

beforeEach(() => {
  s = { units: [], elapsed: 0 } as unknown as BattleState;
  allies = [];
});

function formation(officerId: number, size: number): Formation {
  const f = { id: `f${officerId}`, officerId } as Formation;
  for (let i = 0; i < size; i++) s.units.push({ x: 1500, y: 1000, formationId: f.id, alive: true } as Actor);
  allies.push(f);
  return f;
}

/**
 * All formations must exist before the first is asked, because each one's target depends on the
 * sizes of the others. The result tells the upper target (1) from the lower (2).
 */
function targets(sizes: readonly number[]) {
  const signals: MapSignal[] = [
    { kind: 'target', x: 3000, y: 400 },
    { kind: 'target', x: 3000, y: 1800 },
  ];
  sizes.forEach((size, i) => {
    formation(i + 1, size);
  });
  return allies.map((f) => ((signalOrder(s, f, { allies, signals }, officers)?.goal.y ?? 0) < 1000 ? 1 : 2));
}

// With 5, 20 and 5, the 20 choose first and take target 1. The first 5 go to the empty target 2,
// and the second 5 follow, as 5 is still less than 20.
test.each([
  ['a larger and a smaller formation', [10, 20], [2, 1]],
  ['three equal formations', [10, 10, 10], [1, 2, 1]],
  ['two small ones beside a large one', [5, 20, 5], [2, 1, 2]],
])('the marked targets are shared out among %s', (_, sizes, expected) => {
  expect(targets(sizes)).toEqual(expected);
});

test('a danger sends the formation away, and the order outlives the signal until it is carried out', () => {
  const f = formation(1, 5);
  // The reach is 1200, so 1300 has no effect and 1100 does. The goal lies 1450 from the danger:
  // 2600 - 1450 = 1150.
  const at = (distance: number): MapSignal[] => [{ kind: 'danger', x: 1500 + distance, y: 1000 }];
  expect(signalOrder(s, f, { allies, signals: at(1300) }, officers)).toBeNull();
  const plan = signalOrder(s, f, { allies, signals: at(1100) }, officers);
  expect(plan).toMatchObject({ command: 'advance', strategy: 4, tactics: { advance: { id: 'retreat' } } });
  expect(Math.hypot((plan?.goal.x ?? 0) - 1150, (plan?.goal.y ?? 0) - 1000)).toBeLessThan(60);
  s.elapsed = 23;
  expect(signalOrder(s, f, { allies, signals: [] }, officers)).toBe(plan);
  s.elapsed = 24;
  expect(signalOrder(s, f, { allies, signals: [] }, officers)).toBeNull();

  // The same order again, but this time it ends by arrival, with no time passed.
  s.elapsed = 0;
  signalOrder(s, f, { allies, signals: at(1100) }, officers);
  for (const u of s.units) Object.assign(u, plan?.goal);
  expect(signalOrder(s, f, { allies, signals: [] }, officers)).toBeNull();
});

test('a formation that stands at its mark holds there', () => {
  const f = formation(1, 5);
  const probe = (x: number) =>
    signalOrder(s, f, { allies, signals: [{ kind: 'probe', x, y: 1000 }] }, officers)?.command;
  // 50 is within the 130 that count as arrived, 500 is not.
  expect([probe(1550), probe(2000)]).toEqual(['defend', 'advance']);
});
