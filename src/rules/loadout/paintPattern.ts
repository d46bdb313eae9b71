/** Which of the paint's three colours, 0 to 2, covers a point of the surface. Runs for every texel. */
export function patternIndex(pattern: string, x: number, y: number, z = 0): number {
  switch (pattern) {
    case 'solid':
      return 0;
    case 'horizontal':
      return band(y / 8);
    case 'vertical':
      return band(x / 8);
    case 'stripe':
      return band((x + y) / 4);
    case 'spots':
      return inCell(pattern, 10, x, y, z);
    case 'speckle':
      return inCell(pattern, 3, x, y, z);
    case 'geometry':
    case 'trefoil':
    case 'cinquefoil':
      return inCell(pattern, 7, x, y, z);
    case 'puzzle1':
      return puzzle(1, 9, z, x, y, z);
    case 'puzzle2':
      return puzzle(2, 9, y, x, y, z);
    case 'puzzle3':
      return puzzle(3, 5, z, x, y, z);
    case 'digital':
      return patch(cellSeed(7, x, y, z));
    default:
      return patch(Math.abs(Math.floor(x / 11) + 3 * Math.floor(y / 11) + 5 * Math.floor(z / 11)));
  }
}

function band(place: number): number {
  return Math.abs(Math.floor(place)) % 3;
}

/** Four parts of the first colour to two of the second and one of the third. */
function patch(seed: number): number {
  const part = seed % 7;
  if (part < 4) return 0;
  return part < 6 ? 1 : 2;
}

function cellSeed(size: number, x: number, y: number, z: number): number {
  return Math.abs(13 * Math.floor(x / size) + 7 * Math.floor(y / size) + 3 * Math.floor(z / size));
}

/** One figure in the middle of each cell, on a ground of the first colour. */
function inCell(pattern: string, size: number, x: number, y: number, z: number): number {
  const a = x / size - Math.floor(x / size) - 0.5;
  const b = y / size - Math.floor(y / size) - 0.5;
  return covered(pattern, a, b) ? 1 + (cellSeed(size, x, y, z) % 2) : 0;
}

function covered(pattern: string, a: number, b: number): boolean {
  if (pattern === 'geometry') return Math.abs(a + b) < 0.12 || Math.abs(a - b) < 0.1;
  if (pattern === 'spots' || pattern === 'speckle') return a * a + b * b < 0.12;
  const leaves = pattern === 'trefoil' ? 3 : 5;
  const radius = 0.27 + 0.13 * Math.cos(leaves * Math.atan2(b, a));
  return a * a + b * b < radius * radius;
}

/** Wavy pieces, shifted by `step` from one row to the next. */
function puzzle(step: number, width: number, along: number, x: number, y: number, z: number): number {
  const wave = 2 * Math.sin((x + along) / 2);
  return Math.abs(Math.floor((x + wave) / width) + Math.floor(y / 7) * step + Math.floor(z / 7)) % 3;
}
