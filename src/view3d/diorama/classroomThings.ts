/*
 * Lays out the things in the room as one flat list of boxes, each given by its centre, then width,
 * depth, height and colour. The list is put together once, as the module loads, by one function
 * for each group of things. Functions are hoisted, but the palettes and measures they read are
 * constants, so these have to stay above the list.
 */
import type { BoxRow } from './boxes';

// What children and teachers brought into the room. Without it the table stands before bare walls.

const WOOD = ['#d6b98c', '#d0b184', '#dabf94', '#ccab7c'];
const CHEERFUL = ['#e2795f', '#f0bd5a', '#5fa8a0', '#7f9fd0', '#b58ac0', '#8fbb6a'];

/**
 * The upper face of the room's floor, whose box is 80 high around -3300: -3300 + 40 = -3260.
 */
const FLOOR = -3260;
const BOARD = { length: 3000, width: 500 };

export const LIVED_IN: readonly BoxRow[] = [
  ...floorBoards(),
  ...carpet(),
  ...panelling(),
  ...cupboards(),
  ...worldMap(),
  ...elementTable(),
  ...coatRack(),
  ...satchels(),
  ...drawings(),
];

function cheerful(i: number): string {
  return CHEERFUL[i % CHEERFUL.length];
}

/** `count` rows of boxes, each from its number. */
function each(count: number, make: (i: number) => BoxRow[]): BoxRow[] {
  return Array.from({ length: count }, (_, i) => make(i)).flat();
}

function floorBoards(): BoxRow[] {
  const { length, width } = BOARD;
  return each(40, (row) =>
    each(9, (i) => {
      // Odd rows are shifted by half a board, 1500, so that the joints don't line up. Rows run on
      // past the walls at either end, even ones from -13500 to 13500, so the shift leaves no gap.
      const x = -12000 + length * (i + (row % 2) / 2);
      const color = WOOD[(3 * row + 5 * i + ((row * i) % 3)) % WOOD.length];
      return [[x, -9750 + width * row, FLOOR + 5, length - 20, width - 20, 10, color]];
    }),
  );
}

/** Under the table with the battlefield. */
function carpet(): BoxRow[] {
  // The centres rise by 3 from layer to layer, so each smaller one lies above the larger and
  // leaves its rim showing as a border.
  return [
    [0, -4000, FLOOR + 12, 9600, 6400, 10, '#3f7f86'],
    [0, -4000, FLOOR + 15, 9000, 5800, 10, '#e9d8b0'],
    [0, -4000, FLOOR + 18, 8700, 5500, 10, '#5a9a98'],
  ];
}

/** Around the foot of the walls. */
function panelling(): BoxRow[] {
  return [
    [11950, 0, -2500, 60, 20000, 1600, '#ead9b8'],
    [11930, 0, -1680, 100, 20000, 80, '#f6ecd6'],
    [0, 9950, -2500, 24000, 60, 1600, '#d9ead8'],
    [0, 9930, -1680, 24000, 100, 80, '#f1f6ea'],
    [-11950, 0, -2500, 60, 20000, 1600, '#f3ead0'],
    [0, -9950, -2500, 24000, 60, 1600, '#a9c9c0'],
    [0, -9930, -1680, 24000, 100, 80, '#f1f6ea'],
  ];
}

/** Along the wall with the shelves, with plants and boxes on them. */
function cupboards(): BoxRow[] {
  return each(7, (i) => {
    const y = -8700 + 1800 * i;
    // The top of the cupboard is at -2560 + 700 = -1860, and what stands on it starts there.
    // toyBoxes has that height worked into its own numbers, so both must change together.
    return [
      [11450, y, -2560, 900, 1740, 1400, '#f2e6cc'],
      [10985, y - 430, -2560, 40, 800, 1240, cheerful(i)],
      [10985, y + 430, -2560, 40, 800, 1240, cheerful(i)],
      ...(i % 2 === 0 ? plant(11450, y, -1860) : toyBoxes(11450, y, i)),
    ];
  });
}

function plant(x: number, y: number, z: number): BoxRow[] {
  return [
    [x, y, z + 170, 380, 380, 340, '#c96f4d'],
    [x, y, z + 620, 700, 640, 560, '#5f9a56'],
    [x + 60, y + 140, z + 1020, 460, 420, 420, '#7db267'],
  ];
}

function toyBoxes(x: number, y: number, i: number): BoxRow[] {
  return [
    [x, y - 380, -1640, 520, 620, 440, cheerful(i + 2)],
    [x, y + 330, -1700, 520, 560, 320, cheerful(i + 4)],
    [x, y + 330, -1420, 440, 460, 240, cheerful(i + 1)],
  ];
}

function worldMap(): BoxRow[] {
  const land: readonly [y: number, z: number, wide: number, high: number, color: string][] = [
    [-1500, 850, 1100, 800, '#8fbb6a'],
    [-1900, -50, 560, 900, '#d9b45f'],
    [-3500, 1050, 900, 560, '#c98a6b'],
    [-3450, 150, 800, 1000, '#e0c06c'],
    [-4700, 900, 1500, 900, '#9ab86a'],
    [-5400, -250, 700, 460, '#cf8f58'],
  ];
  return [
    [11930, -3400, 450, 60, 5400, 2500, '#fbf5e3'],
    [11890, -3400, 450, 60, 5100, 2200, '#9fd0df'],
    ...land.map(([y, z, wide, high, color]): BoxRow => [11850, y, z, 60, wide, high, color]),
  ];
}

/** The chemical elements, in their families. */
function elementTable(): BoxRow[] {
  const cells = each(54, (i) => {
    const column = i % 9;
    const row = Math.floor(i / 9);
    if (row < 2 && column > 1 && column < 7) return [];
    // The order of the tests decides. In row 5, cell 45 is in column 0 and stays family 0, while
    // cell 52 in column 7 gets 4, not 5.
    const family = column < 2 ? column : row > 4 ? 4 : column > 6 ? 5 : 2 + (column % 2);
    return [[-400 - 470 * column, 9880, 1650 - 430 * row, 420, 40, 380, cheerful(family)]];
  });
  return [[-2280, 9930, 560, 4700, 60, 2900, '#fdf8ea'], ...cells];
}

/** On the wall behind the desks. */
function coatRack(): BoxRow[] {
  // Longer coats have lower centres, so all of them hang from the same height: -420 + 450 and -600
  // + 630 both give 30.
  return [
    [5000, 9900, 300, 6400, 80, 200, '#c79f6c'],
    ...each(9, (i) => [
      [2200 + 700 * i, 9800, -420 - 90 * (i % 3), 460, 260, 900 + 180 * (i % 3), cheerful(5 * i + 1)],
    ]),
  ];
}

/** Lined up below the chalkboard. */
function satchels(): BoxRow[] {
  // With 3 * i alone the colours would alternate between two of the six; adding i % 4 makes the
  // first four 0, 4, 2, 0.
  return each(12, (i) => [
    [-5200 + 950 * i, -9640, -2900, 620, 380, 700 + 120 * (i % 2), cheerful(3 * i + (i % 4))],
    [-5200 + 950 * i, -9430, -2980, 420, 60, 340, '#f4ead2'],
  ]);
}

/** Pinned up beside the chalkboard. */
function drawings(): BoxRow[] {
  return each(8, (i) => {
    const x = 6560 + 620 * (i % 4);
    const z = 1900 - 900 * Math.floor(i / 4);
    return [
      [x, -9760, z, 500, 20, 680, '#fdfaf0'],
      [x, -9740, z + 60, 340, 20, 320, cheerful(i)],
    ];
  });
}
