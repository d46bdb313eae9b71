/*
 * Checks where members end up in a formation's own frame, with x along the facing and y across it.
 * The builders below make members that differ in little but id, which seeds their jitter, so each
 * place can be worked out from shape, count and index. A table covers the shapes for vehicles; the
 * tests after it cover infantry, kept arrangements, scaling and the empty list.
 */
import { expect, test } from 'vitest';
import type { FormationMember, FormationOffset } from '../../records/layoutTypes';
import { layout } from './formationLayout';

/**
 * The id keeps the prefix "tank_" whatever the role, so a row of the table can look up its member
 * by index alone.
 */
function vehicles(count: number, role = 'tank'): FormationMember[] {
  return Array.from({ length: count }, (_, i) => ({ id: `tank_${i}`, type: 'vehicle', role, x: 0, y: 0 }));
}

function infantry(count: number, escortId?: string): FormationMember[] {
  return Array.from({ length: count }, (_, i) => ({
    id: `rifle_${i}`,
    type: 'infantry',
    role: 'rifle',
    x: 0,
    y: 0,
    escortId,
  }));
}

/**
 * Fails with the id in the message, where a missing place would otherwise show up as an unclear
 * error on a property.
 */
function at(offsets: Map<string, FormationOffset>, id: string): FormationOffset {
  const offset = offsets.get(id);
  if (!offset) throw new Error(`${id} has no place`);
  return offset;
}

// [shape, defending, vehicles, role, index, x, y, jitter along, jitter across, sector, tactical role]
type Row = [string, boolean, number, string, number, number, number, number, number, number, string];
/**
 * x and y are the places without jitter. For nine tanks defending in 单列, index 8 falls in node 2
 * with local index 2: x = 125 - 2 * 115 = -105 and y = (2 - 1) * 17 = 17. In 尖刺 the wing grows by
 * up to 12, so y names the middle of that span: -(56 + 6) = -62. The last row has an unknown
 * shape, which falls back to the band ring.
 */
const PLACES: Row[] = [
  ['聚集', false, 4, 'tank', 3, 0, 44, 5, 5, 0, 'march'],
  ['避战', true, 3, 'heavy', 2, -88, -48, 5, 5, 0.4, 'armor_screen'],
  ['列队', false, 3, 'tank', 1, 20, 0, 5, 7, 0, 'forward_guard'],
  ['强盾', true, 5, 'tank', 4, -20, 0, 5, 8, 0, 'forward_guard'],
  ['尖刺', false, 5, 'tank', 4, 30, -62, 15, 11, 0, 'forward_guard'],
  ['口袋', true, 3, 'tank', 0, 0, 245, 15, 14, -0.35, 'forward_guard'],
  ['运动', true, 1, 'tank', 0, 134.35, 0, 5, 5, 0, 'forward_guard'],
  ['单列', false, 60, 'tank', 10, -80, 0, 5, 22, 0, 'march'],
  ['联防', false, 12, 'tank', 11, 23, 60, 24, 15, 0, 'march'],
  ['分散', true, 5, 'ifv', 4, -112.5, 198.65, 20, 19, 0.22, 'reserve'],
  ['并行', true, 20, 'antitank_vehicle', 15, -48, 133, 10, 10, 0.2, 'flank_support'],
  ['单列', true, 9, 'tank', 8, -105, 17, 10, 10, 0.42, 'forward_guard'],
  ['something new', true, 2, 'ifv', 1, -115, 6.5, 15, 14, 0, 'reserve'],
];

test.each(PLACES)('%s, defending %s: of %i %s number %i stands at %f, %f', (...row) => {
  const [shape, defending, count, role, index, x, y, jitterX, jitterY, sector, tacticalRole] = row;
  const place = at(layout({ shape }, vehicles(count, role), defending), `tank_${index}`);
  // The tolerance is the largest shift that noise can cause: up to 5 added to each anchor, plus
  // the shape's own share. For a vehicle in 口袋 that is 10 + 5 along and 9 + 5 across.
  expect(Math.abs(place.x - x)).toBeLessThanOrEqual(jitterX);
  expect(Math.abs(place.y - y)).toBeLessThanOrEqual(jitterY);
  expect(place.sector).toBeCloseTo(sector);
  expect(place.role).toBe(tacticalRole);
});

test('infantry rings its own vehicle, six to a ring', () => {
  // The soldiers come first in the list on purpose: rings are filled after all vehicles have their
  // places, so the order between the two kinds doesn't matter.
  const members = [...infantry(13, 'tank_1'), ...vehicles(2)];
  const offsets = layout({ shape: '聚集' }, members, false);
  const tank = at(offsets, 'tank_1');
  const radius = (i: number) => {
    const soldier = at(offsets, `rifle_${i}`);
    return Math.hypot(soldier.x - tank.x, soldier.y - tank.y);
  };
  // Ranks 0 to 5 stand at 30, ranks 6 to 11 at 30 + 13 and rank 12 at 30 + 26. Soldiers get no
  // jitter of their own and are placed from the vehicle's final spot, so these distances hold up
  // to rounding.
  expect([0, 5, 6, 11, 12].map((i) => Math.round(radius(i)))).toEqual([30, 30, 43, 43, 56]);
  expect(at(offsets, 'rifle_0')).toMatchObject({ role: 'escort', pace: tank.pace });
});

// An escortId that matches no vehicle counts like none at all. The turns go tank_0, tank_1,
// tank_0, so rifle_2 is the second soldier of tank_0 and still in its inner ring.
test('infantry without its vehicle takes the vehicles in turn', () => {
  const offsets = layout({ shape: '避战' }, [...vehicles(2), ...infantry(3, 'tank_gone')], false);
  const distance = (soldier: string, tank: string) =>
    Math.hypot(at(offsets, soldier).x - at(offsets, tank).x, at(offsets, soldier).y - at(offsets, tank).y);
  expect(distance('rifle_1', 'tank_1')).toBeCloseTo(30);
  expect(distance('rifle_2', 'tank_0')).toBeCloseTo(30);
});

test('a formation of infantry alone takes the places of the shape itself', () => {
  const offsets = layout({ shape: '列队' }, infantry(4), false);
  expect([...offsets.values()].map((o) => o.role)).not.toContain('escort');
  // Four soldiers take 12 each in the column, so it is 48 long and its head stands at 24; the 5 is
  // the anchor jitter.
  expect(Math.abs(at(offsets, 'rifle_0').x - 24)).toBeLessThanOrEqual(5);
});

// The centre is (100, 120), so "a" lies at dy = -20, and a heading of a quarter turn makes that x
// = -20. Kept places get neither jitter nor rings, which is why "b" stays where it was although a
// vehicle is present.
test('a kept arrangement is read in the frame of the last facing, saved places first', () => {
  const members = [
    { id: 'a', type: 'vehicle', x: 100, y: 100 },
    { id: 'b', type: 'infantry', x: 100, y: 140 },
  ];
  const f = { shape: '保持', stationOrigin: { heading: Math.PI / 2 } };
  const present = layout(f, members, false);
  expect(at(present, 'a').x).toBeCloseTo(-20);
  expect(at(present, 'b').x).toBeCloseTo(20);
  expect(at(present, 'b').y).toBeCloseTo(0);
  // "b" has no saved place and is still computed from its position. The scale comes last and
  // doubles both kinds: 7 to 14, and 20 to 40.
  const saved = layout({ ...f, heldOffsets: { a: { x: 7, y: 9 } }, pocketScale: 2 }, members, false);
  expect(at(saved, 'a')).toMatchObject({ x: 14, y: 18 });
  expect(at(saved, 'b').x).toBeCloseTo(40);
});

// A scale of 0 counts as unset and gives 1; other values are held between 0.8 and 2.5.
test.each([
  [0, 1],
  [0.5, 0.8],
  [1.5, 1.5],
  [3, 2.5],
])('pocket scale %f widens the layout by %f', (pocketScale, size) => {
  const plain = at(layout({ shape: '口袋' }, vehicles(3), false), 'tank_0');
  const scaled = at(layout({ shape: '口袋', pocketScale }, vehicles(3), false), 'tank_0');
  // The same id gives the same jitter in both layouts, and the jitter is scaled too, so the ratio
  // is exact. y is compared because this place lies far out on the wing, near 245, while its x is
  // little more than jitter.
  expect(scaled.y).toBeCloseTo(plain.y * size);
});

test('nobody gives an empty layout', () => {
  expect(layout({ shape: '强盾' }, [], true).size).toBe(0);
  expect(layout({ shape: '保持' }, [], true).size).toBe(0);
});
