/*
 * Describes each kind of prop as a list of simple coloured shapes, as plain data without three.js
 * objects. `propParts` picks a builder by the prop's kind, and the builder returns its parts in
 * the prop's own units; position, angle and scale on the map are not used here. Variety comes from
 * the prop's seed alone, and some builders ignore even that. Small helpers fill in defaults,
 * repeat parts and find points along a leaning axis.
 */
import { sineNoise } from '../../rules/battlefield/sineNoise';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import type { PropShape } from './propShapes';

type Triple = readonly [x: number, y: number, z: number];

/** One shape of a prop: in the prop's own frame, with its foot at the origin and z pointing up. */
export interface PropPart {
  shape: PropShape;
  color: string;
  at: Triple;
  /**
   * Multiplies the unit shape, so its meaning depends on `shape`. For a box these are full
   * lengths. Round shapes have radius 1, so x and y are radii; z is the full height of a cylinder
   * or cone but half the height of a sphere. A sphere of [8, 8, 9] is 16 wide and 18 high.
   */
  size: Triple;
  /** Radians about its own x, then y, then z axis. */
  turn: Triple;
}

type Builder = (prop: ThemeProp) => PropPart[];

const SWEETS = ['#f6a8c7', '#abe1d6', '#fff0ba', '#b9dfea', '#d5b8e7'];
const JEWELS = ['#9ddcff', '#dba6ee', '#83e7d4', '#ffdaa1', '#acb9ff', '#f0b4d8'];
const SIDES = [-1, 1] as const;

/**
 * The record type demands an entry for each kind, so a new kind without a builder does not
 * compile.
 */
const BUILDERS: Record<ThemeProp['kind'], Builder> = {
  crystal,
  maple: tree,
  mangrove: tree,
  palm: tree,
  cake,
  cream,
  candy,
  lollipop,
  flower,
  rainbow,
  gate,
  pine,
  ice,
  snowrock,
  sandstone,
  cactus,
  cityBlock,
  neonTower,
  billboard,
  rubble,
  ruinedWall,
  burntFrame,
  reed: stalks,
  dryplant: stalks,
};

/** What a prop consists of, in the order in which it is put together. Unknown ones are dry stalks. */
export function propParts(prop: ThemeProp): PropPart[] {
  // `hasOwn` keeps inherited names such as `toString` from being taken for builders.
  return Object.hasOwn(BUILDERS, prop.kind) ? BUILDERS[prop.kind](prop) : stalks();
}

function part(
  shape: PropShape,
  color: string,
  at: Triple,
  size: Triple | number,
  turn: Triple = [0, 0, 0],
): PropPart {
  return { shape, color, at, size: typeof size === 'number' ? [size, size, size] : size, turn };
}

/** `count` answers in a row, each from its number. */
function times<Value>(count: number, make: (j: number) => Value): Value[] {
  return Array.from({ length: count }, (_, j) => make(j));
}

function sweet(seed: number): string {
  // Needs a whole seed of at least 0: seed 7 gives index 2.
  return SWEETS[seed % SWEETS.length];
}

function crystal({ seed }: ThemeProp): PropPart[] {
  // Three to eight crystals: seed 10 gives 3 + 4 = 7.
  return times(3 + (seed % 6), (j) => {
    const distance = 12 + sineNoise(seed + j) * 35;
    // The offset of 50 keeps these samples apart from those used for the distance.
    const height = 22 + sineNoise(seed + j + 50) * 100;
    const width = 9 + 1.7 * j;
    const lean: Triple = [0.15 * Math.sin(j), 0.2 * Math.cos(j), 0];
    // Steps of 2.4 radians, close to the golden angle, spread the crystals without lining them up.
    // The middle is half of the body's 0.9 × height, so an upright body would start at 0.
    const middle: Triple = [distance * Math.cos(2.4 * j), distance * Math.sin(2.4 * j), 0.45 * height];
    const jewel = JEWELS[(seed + j) % JEWELS.length];
    // For a height of 100 the body reaches 45 from its middle along the axis. The tip's centre is
    // 55 away and half its length is 11, so it starts at 44 and overlaps the body by 1.
    return [
      part('crystal', jewel, middle, [width, width, 0.9 * height], lean),
      part('crystalTip', '#eafaff', along(middle, lean, 0.55 * height), [width, width, 0.22 * height], lean),
    ];
  }).flat();
}

/** The point that lies so far from `from` up the axis of something turned about x and y. */
function along([x, y, z]: Triple, [aboutX, aboutY]: Triple, distance: number): Triple {
  // This is the z axis after an XYZ Euler turn, so it must match the order used for the part's
  // matrix. A turn about z would not move the axis and is therefore not asked for.
  const flat = distance * Math.cos(aboutY);
  return [x + distance * Math.sin(aboutY), y - flat * Math.sin(aboutX), z + flat * Math.cos(aboutX)];
}

function tree({ kind, seed }: ThemeProp): PropPart[] {
  const height = 48 + sineNoise(seed) * 35;
  // Up to the higher leaves of a palm, which would float above it.
  const top = height + 10;
  const trunk = part('cylinder', '#786d56', [0, 0, top / 2], [4, 4, top]);
  // A count of 0 gives an empty list, so other trees simply have no roots.
  const roots = times(kind === 'mangrove' ? 5 : 0, (j) =>
    part(
      'cylinder',
      '#857c65',
      [12 * Math.cos(j), 12 * Math.sin(j), 10],
      [2, 2, 30],
      [0.6 * Math.sin(j), 0.6 * Math.cos(j), 0],
    ),
  );
  const leaves = kind === 'maple' ? ['#b84b38', '#d78240', '#c0a250'][seed % 3] : '#65916b';
  const crown = times(5, (j) => {
    // About a fifth of a full circle; odd leaves sit 10 higher than even ones.
    const turn = 1.257 * j;
    const at: Triple = [17 * Math.cos(turn), 17 * Math.sin(turn), height + 10 * (j % 2)];
    return kind === 'palm'
      ? part('box', leaves, at, [32, 10, 3], [0, 0, turn])
      : part('rock', leaves, at, [27, 24, 22], [0, 0, turn]);
  });
  return [trunk, ...roots, ...crown];
}

function cake(): PropPart[] {
  // Layers 11 high with middles 11 apart meet exactly: 1.5 to 12.5, then 12.5 to 23.5. The lid
  // starts at 43.5, inside the top layer that ends at 45.5.
  return [
    ...times(4, (j) =>
      part('cylinder', j % 2 === 0 ? '#f1abc9' : '#fff4da', [0, 0, 7 + 11 * j], [34, 34, 11]),
    ),
    part('cylinder', '#fffaf0', [0, 0, 47], [36, 36, 7]),
    ...times(9, (j) =>
      part('sphere', '#fff9eb', [27 * Math.cos(0.698 * j), 27 * Math.sin(0.698 * j), 54], [8, 8, 9]),
    ),
    part('sphere', '#e96e97', [0, 0, 59], [9, 9, 10]),
  ];
}

function cream(): PropPart[] {
  return [
    ...times(5, (j) =>
      part('sphere', '#fff7e7', [3 * Math.sin(0.8 * j), 0, 10 + 9 * j], [26 - 4 * j, 26 - 4 * j, 12]),
    ),
    part('cone', '#fffaf0', [4, 0, 53], [8, 8, 17], [0, 0.2, 0]),
  ];
}

function candy({ seed }: ThemeProp): PropPart[] {
  // A quarter turn about y lays the upright axis along x, so the cones lie in line with the sweet
  // and the rings run round it.
  const across = Math.PI / 2;
  return [
    part('sphere', sweet(seed), [0, 0, 14], [25, 13, 13]),
    ...SIDES.map((side) => part('cone', '#fff2df', [34 * side, 0, 14], [14, 14, 24], [0, side * across, 0])),
    ...[-10, 8].map((x) => part('ring', '#fff6e9', [x, 0, 14], 12, [0, across, 0])),
  ];
}

function lollipop({ seed }: ThemeProp): PropPart[] {
  // The rings lie 8 in front of the middle, which is the ball's half depth, and so show on its
  // surface.
  return [
    part('cylinder', '#fff9f0', [0, 0, 32], [3, 3, 64]),
    part('sphere', sweet(seed), [0, 0, 78], [24, 8, 24]),
    ...times(3, (j) => part('ring', '#fff3d7', [0, -8, 78], 5 + 7 * j, [Math.PI / 2, 0, 0])),
  ];
}

function flower({ seed }: ThemeProp): PropPart[] {
  return times(4, (f) => {
    // Each flower has its own stem, from the ground up to z, and five petals around its head.
    const x = 19 * Math.cos(2.4 * f);
    const y = 19 * Math.sin(2.4 * f);
    const z = 17 + 5 * f;
    return [
      part('cylinder', '#91bd9e', [x, y, z / 2], [1.8, 1.8, z]),
      ...times(5, (j) =>
        part('sphere', sweet(seed), [x + 8 * Math.cos(1.257 * j), y + 8 * Math.sin(1.257 * j), z], [7, 5, 3]),
      ),
      part('sphere', '#fff1a6', [x, y, z + 2], [4, 4, 3]),
    ];
  }).flat();
}

function rainbow(): PropPart[] {
  const bands = ['#ef96bc', '#ffd0a3', '#fff4ae', '#b7e9c5', '#a5dfea', '#cdb8ed'];
  // The arches end at height 19 with radii from 73 down to 43. The white spheres span about 35 to
  // 91 on either side and hide those ends.
  return [
    ...bands.map((color, i) => part('arch', color, [0, 0, 19], 73 - 6 * i)),
    ...SIDES.flatMap((side) =>
      times(4, (j) =>
        part('sphere', '#fffaf4', [63 * side + 9 * (j - 1.5), 0, 12 + 7 * (j % 2)], [14, 15, 12]),
      ),
    ),
  ];
}

function gate(): PropPart[] {
  return [
    ...SIDES.map((side) => part('cylinder', '#fff3cd', [32 * side, 0, 35], [5, 5, 70])),
    part('arch', '#fff3cd', [0, 0, 69], 32),
    part('box', '#c4edec', [0, 1, 34], [53, 5, 68]),
    part('sphere', '#c4edec', [0, 1, 68], [27, 3, 27]),
    part('box', '#f4a9c9', [0, -3, 43], [2, 2, 83]),
    part('sphere', '#edbc76', [12, -6, 35], 3),
    ...times(7, (j) => {
      // Seven steps from 0 to π, both ends included, so the sweets follow the upper half of a
      // circle.
      const turn = (j * Math.PI) / 6;
      return part('sphere', sweet(j), [35 * Math.cos(turn), -3, 70 + 35 * Math.sin(turn)], 6);
    }),
  ];
}

function pine(): PropPart[] {
  // Each white cone is narrower than its green one but sits 10 higher, so it shows at the top: the
  // first pair ends at 51.5 and 57.
  return [
    part('cylinder', '#768c8a', [0, 0, 22], [4, 4, 44]),
    ...times(3, (j) => [
      part('cone', '#679d99', [0, 0, 30 + 20 * j], [29 - 7 * j, 29 - 7 * j, 43]),
      part('cone', '#f1fbff', [0, 0, 40 + 20 * j], [24 - 6 * j, 24 - 6 * j, 34]),
    ]).flat(),
  ];
}

function ice(): PropPart[] {
  // Half of each height equals the height of its middle, so all three start at ground level; the
  // outer two lean away from the centre.
  return times(3, (j) =>
    part(
      'cone',
      j % 2 === 0 ? '#dcf5f8' : '#b3e3ee',
      [17 * j - 17, 9 * j, 25 + 9 * j],
      [15, 15, 50 + 18 * j],
      [0, 0.15 * (j - 1), 0],
    ),
  );
}

function snowrock(): PropPart[] {
  return [
    part('rock', '#9cbac7', [0, 0, 12], [32, 22, 21]),
    part('sphere', '#f3fcff', [-2, -1, 22], [31, 22, 10]),
  ];
}

function sandstone(): PropPart[] {
  return ['#c59772', '#dbb085', '#eed0a0'].map((color, j) =>
    part('rock', color, [0, 0, 7 + 10 * j], [32 - 4 * j, 22 - 2 * j, 10], [0, 0, 0.13 * j]),
  );
}

function cactus(): PropPart[] {
  // Each arm runs from the trunk's axis out to 22, where the upright piece begins.
  return [
    part('cylinder', '#9dbb8c', [0, 0, 30], [6, 6, 60]),
    part('sphere', '#b7cd98', [0, 0, 60], 6),
    ...SIDES.flatMap((side) => [
      part('cylinder', '#9dbb8c', [11 * side, 0, 25], [5, 5, 22], [0, Math.PI / 2, 0]),
      part('cylinder', '#9dbb8c', [22 * side, 0, 34], [5, 5, 25]),
      part('sphere', '#b7cd98', [22 * side, 0, 46], 5),
    ]),
  ];
}

function cityBlock(): PropPart[] {
  // The walls are at y = ±21 and the windows reach from 21 to 23, so they stand out instead of
  // sharing a plane with the wall.
  return [
    part('box', '#263f58', [0, 0, 34], [48, 42, 68]),
    // Two windows in front and two behind.
    ...times(4, (j) =>
      part(
        'box',
        j % 2 === 0 ? '#d692e9' : '#7ce9e3',
        [-18 + 36 * (j % 2), -22 + 44 * Math.floor(j / 2), 38],
        [4, 2, 7],
      ),
    ),
    part('box', '#152332', [0, 0, 72], [10, 10, 5]),
  ];
}

function neonTower(): PropPart[] {
  return [
    part('box', '#3f426d', [0, 0, 48], [24, 24, 96]),
    part('box', '#6be2e7', [0, -13, 48], [3, 1.5, 86]),
    part('box', '#f49cf0', [13, 0, 48], [1.5, 3, 86]),
  ];
}

function billboard(): PropPart[] {
  return [
    part('box', '#24293d', [0, 0, 42], [56, 5, 34]),
    part('box', '#ffba8e', [0, -3, 42], [38, 1, 2]),
    part('cylinder', '#829bad', [0, 0, 19], [3, 3, 38]),
  ];
}

function rubble(): PropPart[] {
  const stones = ['#6c5a4e', '#8b725d', '#b29474'];
  // The stones lie 11 apart from -22 to 22 and grow with their number.
  return times(5, (j) =>
    part(
      'rock',
      stones[j % 3],
      [11 * (j - 2), 9 * Math.sin(j), 8 + 7 * (j % 2)],
      [16 + 2 * j, 12 + j, 9 + 2 * j],
      [0, 0, 0.2 * j],
    ),
  );
}

function ruinedWall(): PropPart[] {
  return [
    part('box', '#8b7564', [0, 0, 28], [62, 7, 56]),
    part('box', '#50433c', [-15, -5, 44], [14, 10, 25]),
    part('box', '#50433c', [17, 3, 39], [12, 10, 18]),
  ];
}

function burntFrame(): PropPart[] {
  return [
    ...SIDES.map((side) => part('box', '#3e332e', [27 * side, 0, 35], [6, 6, 70])),
    part('box', '#3e332e', [0, 0, 68], [60, 6, 6]),
  ];
}

function stalks(): PropPart[] {
  // All six share one middle at height 12 and lean different ways, so they cross there and fan out
  // above. Nothing is read from the prop, which lets this serve unknown kinds too.
  return times(6, (j) =>
    part('cylinder', '#b29c75', [0, 0, 12], [1.5, 1.5, 31], [0.7 * Math.cos(j), 0.7 * Math.sin(j), 0]),
  );
}
