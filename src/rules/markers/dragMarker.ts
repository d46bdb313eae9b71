import type { Point } from '../../records/battleTypes';
import { clamp } from '../clamp';
import type { MapMarker } from './mapMarkers';
import { definitions } from './mapMarkers';

/** The marker after a drag from `start` to `point`; it never leaves the map. */
export function transform<Marker extends MapMarker>(
  marker: Marker,
  mode: string,
  start: Point,
  point: Point,
  width: number,
  height: number,
): Marker {
  return mode === 'rotate'
    ? turned(marker, point, width, height)
    : moved(marker, start, point, width, height);
}

function turned<Marker extends MapMarker>(
  marker: Marker,
  point: Point,
  width: number,
  height: number,
): Marker {
  const dx = point.x - marker.x;
  const dy = point.y - marker.y;
  const angle = Math.atan2(dy, dx);
  if (marker.kind === 'target') return { ...marker, angle };
  const minimum = definitions[marker.kind].minimum;
  if (minimum === undefined) return { ...marker };
  const length = Math.min(Math.hypot(width, height), Math.max(minimum, Math.hypot(dx, dy)));
  const endX = marker.x + length * Math.cos(angle);
  const endY = marker.y + length * Math.sin(angle);
  if (endX < 0 || endX > width || endY < 0 || endY > height) return { ...marker };
  return { ...marker, endX, endY };
}

function moved<Marker extends MapMarker>(
  marker: Marker,
  start: Point,
  point: Point,
  width: number,
  height: number,
): Marker {
  const { x, y, endX, endY } = marker;
  const dx = stepInside(point.x - start.x, x, endX ?? x, width);
  const dy = stepInside(point.y - start.y, y, endY ?? y, height);
  const result = { ...marker, x: clamp(x + dx, 0, width), y: clamp(y + dy, 0, height) };
  // The sum of a coordinate and its way to the edge may be rounded past the edge: hence the clamps.
  if (endX !== undefined) result.endX = clamp(endX + dx, 0, width);
  if (endY !== undefined) result.endY = clamp(endY + dy, 0, height);
  return result;
}

/** As much of a step as keeps both ends between 0 and the limit. */
function stepInside(step: number, from: number, to: number, limit: number): number {
  return clamp(step, -Math.min(from, to), limit - Math.max(from, to));
}
