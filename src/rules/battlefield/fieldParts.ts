import { HEIGHT, WIDTH } from './battlefieldLayout';

/** A square of the battlefield. The outermost ones have no outer side: whoever is off the map belongs to them. */
export interface FieldPart {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const SIDE = 256;
const COLUMNS = Math.ceil(WIDTH / SIDE);
const ROWS = Math.ceil(HEIGHT / SIDE);

/**
 * Those who fight stand together in a few parts of the field. What all of them would ask alike, like who is near
 * enough to matter at all, is worked out once for their part.
 */
export const FIELD_PARTS: readonly FieldPart[] = Array.from({ length: COLUMNS * ROWS }, (_, part) => {
  const column = part % COLUMNS;
  const row = Math.floor(part / COLUMNS);
  return {
    left: column === 0 ? Number.NEGATIVE_INFINITY : column * SIDE,
    top: row === 0 ? Number.NEGATIVE_INFINITY : row * SIDE,
    right: column === COLUMNS - 1 ? Number.POSITIVE_INFINITY : (column + 1) * SIDE,
    bottom: row === ROWS - 1 ? Number.POSITIVE_INFINITY : (row + 1) * SIDE,
  };
});

export function fieldPartAt(x: number, y: number): number {
  const column = Math.max(0, Math.min(COLUMNS - 1, Math.floor(x / SIDE)));
  const row = Math.max(0, Math.min(ROWS - 1, Math.floor(y / SIDE)));
  return row * COLUMNS + column;
}

/** The squared distance from (x, y) to the nearest place of a part. */
export function squaredGap({ left, top, right, bottom }: FieldPart, x: number, y: number): number {
  const dx = Math.max(0, left - x, x - right);
  const dy = Math.max(0, top - y, y - bottom);
  return dx * dx + dy * dy;
}

/** The squared distance between the nearest places of two parts. */
export function squaredGapBetween(one: FieldPart, other: FieldPart): number {
  const dx = Math.max(0, one.left - other.right, other.left - one.right);
  const dy = Math.max(0, one.top - other.bottom, other.top - one.bottom);
  return dx * dx + dy * dy;
}

/** The squared distance from (x, y) to the farthest. */
export function squaredSpan({ left, top, right, bottom }: FieldPart, x: number, y: number): number {
  const dx = Math.max(x - left, right - x);
  const dy = Math.max(y - top, bottom - y);
  return dx * dx + dy * dy;
}
