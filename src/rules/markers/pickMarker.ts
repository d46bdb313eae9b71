import type { Point } from '../../records/battleTypes';
import type { ShapedMarker } from './markerShapes';
import { shape } from './markerShapes';

const TARGET_RADIUS = 120;

/** Whether a press at (x, y) takes hold of the marker; signals can't be held. */
export function hit(
  marker: ShapedMarker,
  x: number,
  y: number,
  mapWidth: number,
  mapHeight: number,
): boolean {
  if (marker.kind === 'target') return Math.hypot(x - marker.x, y - marker.y) <= TARGET_RADIUS;
  const geometry = shape(marker, mapWidth, mapHeight);
  return geometry?.polygons.some((polygon) => encloses(polygon, x, y)) ?? false;
}

/** A ray to the right leaves the polygon an odd number of times. */
function encloses(polygon: readonly Point[], x: number, y: number): boolean {
  let inside = false;
  let from = polygon.at(-1);
  for (const to of polygon) {
    if (from && from.y > y !== to.y > y && x < to.x + ((from.x - to.x) * (y - to.y)) / (from.y - to.y)) {
      inside = !inside;
    }
    from = to;
  }
  return inside;
}
