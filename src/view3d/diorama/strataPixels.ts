export const WIDTH = 2048;
export const HEIGHT = 512;

/** Soil above, rock below: the row in which each layer begins, and its colour. */
const STRATA = [
  { top: 0, color: [53, 57, 42] },
  { top: 14, color: [72, 66, 49] },
  { top: 53, color: [103, 91, 67] },
  { top: 126, color: [139, 116, 79] },
  { top: 206, color: [153, 143, 112] },
  { top: 257, color: [126, 132, 123] },
  { top: 329, color: [156, 148, 120] },
  { top: 401, color: [116, 125, 123] },
  { top: 467, color: [143, 141, 124] },
];
const ROCK_TOP = 206;
// As plain numbers for a million pixels. The first layer reaches up without end, and the last one down.
const TOPS = Float64Array.of(-Infinity, ...STRATA.slice(1).map(({ top }) => top), Infinity);
const [RED, GREEN, BLUE] = [0, 1, 2].map((channel) =>
  Float64Array.from([...STRATA, ...STRATA.slice(-1)], ({ color }) => color[channel]),
);
/** Each layer passes into the one below over so many rows. */
const PASSAGE = 6;

/** How far layers swing up and down along the wall, in whole waves, so that the picture joins its own end. */
export function soilWave(x: number): number {
  const turn = (2 * Math.PI * x) / WIDTH;
  return 4 * Math.sin(2 * turn) + 2 * Math.sin(7 * turn + 0.5);
}

export function rockWave(x: number): number {
  const turn = (2 * Math.PI * x) / WIDTH;
  return 9 * Math.sin(3 * turn + 0.2) + 2 * Math.sin(9 * turn);
}

/** The grain of the ground, in [0, 1), for whole numbers. */
export function grain(x: number, y: number): number {
  let n = Math.imul(x + 19, 374761393) ^ Math.imul(y + 31, 668265263);
  n = Math.imul(n ^ (n >>> 13), 1274126177);
  return ((n ^ (n >>> 16)) >>> 0) / 2 ** 32;
}

/**
 * Fills an image of WIDTH × HEIGHT pixels with the layers of the ground, before pebbles, roots and cracks. The page
 * waits for this, so it goes row by row, with everything that a row or a column has in common worked out once.
 */
export function layStrata(pixels: Uint8ClampedArray): void {
  const soil = columns(soilWave);
  const rock = columns(rockWave);
  const fold = (x: number) => 1.4 * Math.sin((12 * Math.PI * x) / WIDTH);
  const soilBeds = ripples(0.77, 3.5, soil, fold);
  const rockBeds = ripples(0.77, 3.5, rock, fold);
  const crossBeds = ripples(0.37, 3, rock, (x) => 14 * Math.sin((4 * Math.PI * x) / WIDTH));
  const clods = softNoise(8);
  const mottles = softNoise(64);
  const shade = new Float64Array(WIDTH);
  for (let y = 0; y < HEIGHT; y++) {
    const mottling = y > 100 && y < 210 ? 28 : 15;
    scatterGrain(shade, y, clods(y), mottles(y), mottling);
    if (y >= ROCK_TOP) rockBeds(shade, y);
    else if (y > 185) soilBeds(shade, y);
    if (y > 250 && y < 330) crossBeds(shade, y);
    paintRow(pixels, y, y < ROCK_TOP ? soil : rock, shade);
  }
}

function columns(value: (x: number) => number): Float64Array {
  return Float64Array.from({ length: WIDTH }, (_, x) => value(x));
}

function scatterGrain(
  shade: Float64Array,
  y: number,
  clods: Float64Array,
  mottles: Float64Array,
  mottling: number,
): void {
  for (let x = 0; x < WIDTH; x++) {
    const speck = grain(x, y);
    const pore = speck > 0.978 && clods[x] < 0.44 ? -25 : 0;
    shade[x] = 17 * (speck - 0.5) + 15 * (clods[x] - 0.5) + mottling * (mottles[x] - 0.5) + pore;
  }
}

/** Fine beds that follow the waves of their layer. Each pixel's sine comes from one of its row and one of its column. */
function ripples(
  density: number,
  strength: number,
  waves: Float64Array,
  phase: (x: number) => number,
): (shade: Float64Array, y: number) => void {
  const sines = columns((x) => strength * Math.sin(phase(x) - density * waves[x]));
  const cosines = columns((x) => strength * Math.cos(phase(x) - density * waves[x]));
  return (shade, y) => {
    const sine = Math.sin(density * y);
    const cosine = Math.cos(density * y);
    for (let x = 0; x < WIDTH; x++) shade[x] += sine * cosines[x] + cosine * sines[x];
  };
}

function paintRow(pixels: Uint8ClampedArray, y: number, waves: Float64Array, shade: Float64Array): void {
  let layer = 0;
  for (let x = 0, at = 4 * WIDTH * y; x < WIDTH; x++, at += 4) {
    const depth = y - waves[x];
    while (depth < TOPS[layer]) layer--;
    while (depth >= TOPS[layer + 1]) layer++;
    const passed = Math.max(0, 1 - (TOPS[layer + 1] - depth) / PASSAGE);
    const kept = 1 - passed;
    pixels[at] = RED[layer] * kept + RED[layer + 1] * passed + shade[x];
    pixels[at + 1] = GREEN[layer] * kept + GREEN[layer + 1] * passed + shade[x];
    pixels[at + 2] = BLUE[layer] * kept + BLUE[layer + 1] * passed + shade[x];
    pixels[at + 3] = 255;
  }
}

/** Noise between the points of a lattice, for one row of pixels after the other, beginning at the top. */
function softNoise(cell: number): (y: number) => Float64Array {
  const points = WIDTH / cell;
  const steps = Float64Array.from({ length: cell }, (_, i) => ease(i / cell));
  const row = new Float64Array(WIDTH);
  let above = latticeRow(0, points);
  let below = latticeRow(1, points);
  return (y) => {
    if (y > 0 && y % cell === 0) {
      above = below;
      below = latticeRow(y / cell + 1, points);
    }
    blendRow(row, above, below, steps, steps[y % cell]);
    return row;
  };
}

function latticeRow(y: number, points: number): Float64Array {
  return Float64Array.from({ length: points }, (_, x) => grain(x, y));
}

function blendRow(
  row: Float64Array,
  above: Float64Array,
  below: Float64Array,
  steps: Float64Array,
  down: number,
): void {
  const points = above.length;
  for (let point = 0, x = 0; point < points; point++) {
    const following = (point + 1) % points;
    const left = above[point] + (below[point] - above[point]) * down;
    const right = above[following] + (below[following] - above[following]) * down;
    for (let i = 0; i < steps.length; i++, x++) row[x] = left + (right - left) * steps[i];
  }
}

function ease(t: number): number {
  return t * t * (3 - 2 * t);
}
