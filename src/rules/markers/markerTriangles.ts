import type { Point } from '../../records/battleTypes';
import type { MarkerGeometry } from './markerShapes';

/** Longer edges would cut through the hills that they are draped over. */
const LONGEST_EDGE = 128;
const ABOVE_GROUND = 6;

/** The triangles of a marker in the scene: nine numbers each, x, −y and height of three corners. */
export function triangles(
  geometry: Pick<MarkerGeometry, 'polygons'>,
  heightAt: (x: number, y: number) => number,
): Float32Array {
  const packed: number[] = [];
  const put = (point: Point) => packed.push(point.x, -point.y, heightAt(point.x, point.y) + ABOVE_GROUND);
  const split = (a: Point, b: Point, c: Point): void => {
    if (short(a, b) && short(b, c) && short(c, a)) {
      put(a);
      put(b);
      put(c);
      return;
    }
    const ab = middle(a, b);
    const bc = middle(b, c);
    const ca = middle(c, a);
    split(a, ab, ca);
    split(ab, b, bc);
    split(ca, bc, c);
    split(ab, bc, ca);
  };
  for (const polygon of geometry.polygons) {
    const [first, ...rest] = polygon;
    let previous: Point | undefined;
    for (const point of rest) {
      if (first && previous) split(first, previous, point);
      previous = point;
    }
  }
  return Float32Array.from(packed);
}

function short(a: Point, b: Point): boolean {
  return (a.x - b.x) ** 2 + (a.y - b.y) ** 2 <= LONGEST_EDGE ** 2;
}

function middle(a: Point, b: Point): Point {
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
}
