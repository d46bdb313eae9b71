import type { Point } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';

export interface Size {
  width: number;
  height: number;
}

/** Where the player has put the rotation zones: their middles as shares of the map's sides. */
export type ZonePlaces = Record<string, Point | undefined>;

/** How much of a zone may lie beyond the edge of the map. */
const BEYOND = 0.3;

/** The upper left corner of a zone that is to stand at this one. */
export function zoneCorner(region: Size, zone: Size, { x, y }: Point): Point {
  const limit = (place: number, room: number, side: number) =>
    clamp(place, -BEYOND * side, room - (1 - BEYOND) * side);
  return { x: limit(x, region.width, zone.width), y: limit(y, region.height, zone.height) };
}

/** The corner that belongs to a stored place; null for a zone that was never moved. */
export function storedCorner(region: Size, zone: Size, place: Point | undefined): Point | null {
  if (!Number.isFinite(place?.x) || !Number.isFinite(place?.y) || !place) return null;
  const x = place.x * region.width - zone.width / 2;
  const y = place.y * region.height - zone.height / 2;
  return zoneCorner(region, zone, { x, y });
}

export function readPlaces(text: string | null): ZonePlaces {
  try {
    // Whatever was stored, new places must find room in it.
    return { ...JSON.parse(text ?? '{}') };
  } catch {
    return {};
  }
}
