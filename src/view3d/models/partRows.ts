import type { AddPart, Shape, Tint } from './modelTypes';

/**
 * One part of a model: its shape, its centre, its size, what covers it, and its turns in radians.
 * `AddPart` says what the numbers mean.
 */
export type PartRow<Cover> = readonly [
  shape: Shape,
  x: number,
  y: number,
  z: number,
  sx: number,
  sy: number,
  sz: number,
  cover: Cover,
  rx?: number,
  ry?: number,
  rz?: number,
];

/** The right and the left side of a model, as signs of y. */
export const SIDES = [-1, 1] as const;

export const QUARTER_TURN = Math.PI / 2;

export function placeParts<Cover>(
  rows: readonly PartRow<Cover>[],
  part: AddPart,
  tintOf: (cover: Cover) => Tint,
): void {
  for (const [shape, x, y, z, sx, sy, sz, cover, rx = 0, ry = 0, rz = 0] of rows) {
    part(shape, x, y, z, sx, sy, sz, tintOf(cover), rx, ry, rz);
  }
}
