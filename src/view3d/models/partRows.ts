import type { AddPart, PartRow, Tint } from './modelTypes';

/** The right and the left side of a model, as signs of y. */
export const SIDES = [-1, 1] as const;

export const QUARTER_TURN = Math.PI / 2;

export function placeParts<Cover>(
  rows: readonly PartRow<Cover>[],
  part: AddPart,
  tintOf: (cover: Cover) => Tint,
): void {
  for (const [shape, x, y, z, sx, sy, sz, cover, ...turns] of rows) {
    part(shape, x, y, z, sx, sy, sz, tintOf(cover), ...turns);
  }
}
