/*
 * Checks the painted strata against a second, slower reckoning. The image is laid once and both
 * tests read it. One works out every pixel of five rows by itself, where layStrata carries lattice
 * rows and split sines along; the other compares the seam between last and first column with steps
 * inside the picture.
 */
import { expect, test } from 'vitest';
import { grain, HEIGHT, layStrata, rockWave, soilWave, WIDTH } from './strataPixels';

const pixels = new Uint8ClampedArray(4 * WIDTH * HEIGHT);
layStrata(pixels);

/** The noise of one pixel by itself: between the four points of the lattice around it. */
function noise(x: number, y: number, cell: number): number {
  const left = Math.floor(x / cell);
  const top = Math.floor(y / cell);
  // The lattice closes in a ring: with cells of 8 pixels, point 255 is followed by point 0.
  const right = (left + 1) % (WIDTH / cell);
  const ease = (t: number) => t * t * (3 - 2 * t);
  const across = ease(x / cell - left);
  const row = (lattice: number) =>
    grain(left, lattice) + (grain(right, lattice) - grain(left, lattice)) * across;
  return row(top) + (row(top + 1) - row(top)) * ease(y / cell - top);
}

/** How light or dark a pixel is against the colour of its layer. */
function shadeAt(x: number, y: number): number {
  const turn = (2 * Math.PI * x) / WIDTH;
  const depth = y - (y < 206 ? soilWave(x) : rockWave(x));
  const speck = grain(x, y);
  const clod = noise(x, y, 8);
  let shade = 17 * (speck - 0.5) + 15 * (clod - 0.5);
  shade += (y > 100 && y < 210 ? 28 : 15) * (noise(x, y, 64) - 0.5);
  // Takes the sine of the whole angle, which ripples puts together from a row part and a column
  // part.
  if (y > 185) shade += 3.5 * Math.sin(0.77 * depth + 1.4 * Math.sin(6 * turn));
  if (y > 250 && y < 330) shade += 3 * Math.sin(0.37 * depth + 14 * Math.sin(2 * turn));
  // Pores are rare specks, and appear only where the clod noise is low.
  return speck > 0.978 && clod < 0.44 ? shade - 25 : shade;
}

// Rows that lie within one layer all along, whatever its waves.
test.each([
  [90, [103, 91, 67]],
  [190, [139, 116, 79]],
  [230, [153, 143, 112]],
  [290, [126, 132, 123]],
  [490, [143, 141, 124]],
])('the layer in row %i has its colour, grain and beds', (y, color) => {
  // Gathers every wrong column, so that a failure shows where along the row it lies.
  const wrong: number[] = [];
  for (let x = 0; x < WIDTH; x++) {
    const wanted = color.map((channel) => Math.round(channel + shadeAt(x, y)));
    const at = 4 * (y * WIDTH + x);
    // One step of tolerance covers different rounding.
    if (wanted.some((channel, i) => Math.abs(channel - pixels[at + i]) > 1)) wrong.push(x);
  }
  expect(wrong).toEqual([]);
});

test('the picture of the strata joins its own end', () => {
  // Mean difference in red between two columns, over all rows.
  const step = (x: number, next: number) => {
    let sum = 0;
    for (let y = 0; y < HEIGHT; y++)
      sum += Math.abs(pixels[4 * (y * WIDTH + x)] - pixels[4 * (y * WIDTH + next)]);
    return sum / HEIGHT;
  };
  // Samples 64 pairs of neighbours, 32 columns apart; the seam may be no rougher than the roughest
  // of them.
  const usual = Array.from({ length: 64 }, (_, i) => step(32 * i, 32 * i + 1));
  expect(step(WIDTH - 1, 0)).toBeLessThanOrEqual(Math.max(...usual));
});
