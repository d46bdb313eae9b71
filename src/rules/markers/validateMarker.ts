/*
 * Builds a fresh marker from a value of unknown form, copying a field only after its check has
 * passed. The order matters: the kind must be known before its row in the definitions is read, and
 * the start point before the length to the end is measured.
 */
import { wrap } from '../bearings';
import { isNumber, isUpTo } from '../outsideRecord';
import type { MapMarker } from './mapMarkers';
import { definitions, isMarkerColor, isMarkerKind } from './mapMarkers';

const MARKER_ID = /^[A-Za-z0-9_-]{1,64}$/;

/** Makes a marker of what a player sent; throws what is wrong with it. Unknown fields are left behind. */
export function validate(value: unknown, width: number, height: number): MapMarker {
  // Null and undefined become an empty record, so they fail at the kind check instead of here.
  const { kind, markerId, x, y, color, angle, endX, endY } = (value ?? {}) as Record<string, unknown>;
  if (!isMarkerKind(kind) || typeof markerId !== 'string' || !MARKER_ID.test(markerId)) {
    throw new Error('Invalid map marker');
  }
  if (!isUpTo(x, width) || !isUpTo(y, height)) throw new Error('Invalid map marker point');
  if (!isMarkerColor(color)) throw new Error('Invalid map marker color');
  const marker: MapMarker = { markerId, kind, x, y, color };
  if (angle !== undefined) {
    if (kind !== 'target' || !isNumber(angle)) throw new Error('Invalid map marker angle');
    // An angle within ±π is kept exactly as sent; only others go through `wrap`.
    marker.angle = Math.abs(angle) <= Math.PI ? angle : wrap(angle);
  }
  if (definitions[kind].minimum !== undefined) {
    if (!isUpTo(endX, width) || !isUpTo(endY, height)) throw new Error('Invalid map marker end');
    // From (100, 100) to (100.5, 100) is 0.5 units and throws; a stroke of no length would get no
    // shape.
    if (Math.hypot(endX - x, endY - y) < 1) throw new Error('Map marker needs a direction');
    marker.endX = endX;
    marker.endY = endY;
  }
  return marker;
}
