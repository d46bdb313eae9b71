/*
 * Gives each corner of a part its place in the texture atlas. The normal picks a side, tint and
 * side pick a tile, and the corner's place in the unit shape picks the point within it. Both
 * vectors must therefore arrive before the part is scaled and turned.
 */
import type { Vector3 } from 'three';
import type { CornerMark } from './assembly';
import type { Shape, Tint } from './modelTypes';

/** Pixels; four tiles in a row. */
export const ATLAS_SIZE = 1024;
export const TILE_SIZE = 256;
/** Where the hair lies in the tile of the skin. */
export const HAIR_PATCH = { at: 200, size: 48 };

export const CASING_TILE = 14;
export const SKIN_TILE = 11;
export const GLASS_TILE = 15;

/** The square of a tile that is stretched over a part. */
interface Window {
  readonly inset: number;
  readonly span: number;
}

/**
 * The 8 pixels left free at each edge keep texture filtering from drawing in the next tile. Beside
 * the hair the window ends at 196, short of the patch at 200; the hair's own runs from 207 to 241,
 * within 200 to 248.
 */
const WHOLE: Window = { inset: 8, span: 240 };
const BESIDE_HAIR: Window = { inset: 8, span: 188 };
const HAIR: Window = { inset: 207, span: 34 };

type Axis = 'x' | 'y' | 'z';

/** Stretches a tile over each part, seen along the axis that its face looks at. */
export const ATLAS_CORNER: CornerMark = {
  attribute: 'uv',
  size: 2,
  write(into, shape, tint = CASING_TILE, place, normal) {
    const axis = facing(normal);
    // Round shapes reach from -1 to 1, the others from -0.5 to 0.5; both are brought to 0 to 1.
    const extent = ROUND.has(shape) ? 2 : 1;
    const along = unit((axis === 'x' ? place.y : place.x) / extent + 0.5);
    const up = unit((axis === 'z' ? place.y : place.z) / extent + 0.5);
    const tile = tileOf(tint, axis, normal);
    const { inset, span } = tint === 'hair' ? HAIR : tint === SKIN_TILE ? BESIDE_HAIR : WHOLE;
    // Tile 6 with along 0.5 and up 1 gives x = 512 + 8 + 120 = 640 and y = 256 + 8 = 264, so uv is
    // about (0.625, 0.742). Canvas rows count downwards but v upwards, hence the two flips.
    const x = TILE_SIZE * (tile % 4) + inset + along * span;
    const y = TILE_SIZE * Math.floor(tile / 4) + inset + (1 - up) * span;
    into.push(x / ATLAS_SIZE, 1 - y / ATLAS_SIZE);
  },
};

const ROUND: ReadonlySet<Shape> = new Set<Shape>(['sphere', 'dome', 'disc', 'joint']);

function facing({ x, y, z }: Vector3): Axis {
  const [dx, dy, dz] = [Math.abs(x), Math.abs(y), Math.abs(z)];
  if (dz >= Math.max(dx, dy)) return 'z';
  return dy >= dx ? 'y' : 'x';
}

function unit(value: number): number {
  return Math.min(1, Math.max(0, value));
}

function tileOf(tint: Tint, axis: Axis, normal: Vector3): number {
  if (typeof tint === 'number') return tint;
  switch (tint) {
    case 'hull':
      return hullTile(axis, normal);
    case 'turret':
      return axis === 'z' ? 7 : 6;
    case 'hair':
      return SKIN_TILE;
    default:
      return CASING_TILE;
  }
}

function hullTile(axis: Axis, { x, y, z }: Vector3): number {
  if (axis === 'z') return z > 0 ? 2 : 3;
  if (axis === 'y') return y < 0 ? 0 : 1;
  return x > 0 ? 4 : 5;
}
