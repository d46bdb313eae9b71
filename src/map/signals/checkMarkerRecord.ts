import type { MarkerEntry, MarkerRecord } from '../../page/state/signalState';
import { definitions, isMarkerColor, isMarkerKind } from '../../rules/markers/mapMarkers';
import { isNumber, isUpTo } from '../../rules/outsideRecord';

type CheckedMarker = Pick<MarkerEntry, 'kind' | 'color' | 'x' | 'y' | 'endX' | 'endY' | 'angle'>;

/** Shorter than this a marker has no direction. World units. */
const SHORTEST = 1;

/**
 * What can be shown of a record that may come from another machine; null for nothing. It is milder than what a
 * battle asks of a new marker, since records without an id are shown too, but a shape with a wild number in it would
 * halt the page.
 */
export function checkMarkerRecord(
  { kind, color, x, y, endX, endY, angle }: MarkerRecord,
  width: number,
  height: number,
): CheckedMarker | null {
  if (!isMarkerKind(kind) || !isUpTo(x, width) || !isUpTo(y, height)) return null;
  const marker: CheckedMarker = { kind, color: isMarkerColor(color) ? color : 'blue', x, y };
  if (kind === 'target') marker.angle = isNumber(angle) ? angle : 0;
  if (definitions[kind].minimum === undefined) return marker;
  if (!isUpTo(endX, width) || !isUpTo(endY, height)) return null;
  if (Math.hypot(endX - x, endY - y) < SHORTEST) return null;
  marker.endX = endX;
  marker.endY = endY;
  return marker;
}
