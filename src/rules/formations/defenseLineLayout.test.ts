/*
 * Checks how the defence line is divided into sectors and how the members of one group are placed
 * in theirs. Positions carry a small noise that depends on the id, so the tests compare roles and
 * depths exactly but positions with some tolerance.
 */
import { expect, test } from 'vitest';
import { type LineMember, layout, sectors } from './defenseLineLayout';

/**
 * 600 long, which leaves room for twelve vehicles side by side.
 */
const SECTOR = { id: 'f', index: 0, lineX: 1000, startY: 60, endY: 660, centerY: 360 };

function tanks(count: number): LineMember[] {
  // The defence rises with the number, so `tank_0` is the weakest and the first to be held back.
  return Array.from({ length: count }, (_, i) => ({ id: `tank_${i}`, type: 'vehicle', defense: i }));
}

function roles(members: LineMember[]): Record<string, number> {
  const count: Record<string, number> = {};
  for (const { role } of layout(SECTOR, members).slots.values()) count[role] = (count[role] ?? 0) + 1;
  return count;
}

// Each group is given as id, main and centre; the last list holds the expected slot of each group,
// in the order of the input.
test.each([
  [
    'a main group takes the middle',
    [
      ['a', false, 10],
      ['b', false, 20],
      ['m', true, 0],
    ],
    [0, 2, 1],
  ],
  [
    'of two middle slots it takes the upper',
    [
      ['a', false, 10],
      ['m', true, 20],
    ],
    [1, 0],
  ],
  [
    'others keep their order from top to bottom',
    [
      ['a', false, 30],
      ['b', false, 10],
      ['c', false, 20],
    ],
    [2, 0, 1],
  ],
  ['without groups there is no sector', [], []],
] as const)('%s', (_, groups, slots) => {
  // A height of 1320 less a margin of 60 at both ends leaves 1200 to share out.
  const line = sectors(
    groups.map(([id, main, centerY]) => ({ id, main, centerY })),
    1320,
    700,
  );
  expect(line.map((sector) => sector.id)).toEqual(groups.map(([id]) => id));
  expect(line.map((sector) => sector.index)).toEqual(slots);
  for (const { index, startY, endY, centerY } of line) {
    const span = 1200 / groups.length;
    expect([startY, endY, centerY]).toEqual([
      60 + index * span,
      60 + (index + 1) * span,
      60 + (index + 0.5) * span,
    ]);
  }
});

test('a fifth of the armour stands in reserve, from five vehicles on', () => {
  expect(roles(tanks(4))).toEqual({ line_armor: 4 });
  expect(roles(tanks(10))).toEqual({ line_armor: 8, line_reserve: 2 });
  const { slots } = layout(SECTOR, tanks(10));
  // The weakest are held back, 110 behind the last column.
  expect(slots.get('tank_0')?.role).toBe('line_reserve');
  // The line bends forward by 31 at most, and 5 is allowed for noise. Eight vehicles fit in one
  // column, so the reserve stands 110 behind the line itself.
  expect(slots.get('tank_0')?.x).toBeLessThan(1000 + 31 + 5 - 110 + 1);
});

test('in a short sector every vehicle stands behind the one before', () => {
  const short = { ...SECTOR, endY: 180, centerY: 120 };
  const { slots, depth } = layout(short, tanks(4));
  // A length of 120 has room for one row, so four vehicles make four columns: three steps of 42,
  // plus the fixed 160.
  expect(depth).toBe(3 * 42 + 160);
  const [first, last] = [slots.get('tank_3')?.x ?? 0, slots.get('tank_0')?.x ?? 0];
  // The tolerance of 15 covers the noise in x and the bend between slightly different heights.
  expect(Math.abs(first - last - 3 * 42)).toBeLessThan(15);
});

test('infantry stands with its vehicle, or on the line without one', () => {
  const members: LineMember[] = [
    { id: 's1', type: 'infantry', escortId: 'tank_0', escortSlot: 4 },
    { id: 's2', type: 'infantry', escortId: 'tank_4' },
    { id: 's3', type: 'infantry', escortId: 'lost' },
    { id: 'scout', type: 'scout' },
    ...tanks(5),
  ];
  // Of five tanks one is in reserve, `tank_0`, so its escort counts as reserve too. `tank_4` is
  // the strongest and stands in front.
  const { slots } = layout(SECTOR, members);
  expect(['s1', 's2', 's3'].map((id) => slots.get(id)?.role)).toEqual([
    'reserve_escort',
    'line_infantry',
    'line_infantry',
  ]);
  // An escort faces the way its vehicle does; a soldier whose vehicle isn't placed faces straight
  // ahead.
  expect(slots.get('s1')?.facing).toBe(slots.get('tank_0')?.facing);
  expect(slots.get('s3')?.facing).toBe(0);
  expect(slots.has('scout')).toBe(false);
  // Without vehicles the armour has no depth, and the fixed 160 remains.
  expect(layout(SECTOR, [{ id: 's', type: 'infantry' }]).depth).toBe(160);
});
