import type { Actor, Formation, LayoutShape, MarchPlace } from '../../records/battleTypes';
import type { FormationOffset } from '../../records/layoutTypes';
import { formationPoint, type StationCenter } from './stationPlacement';

/** Who marches where; it stands with the members' stations, and so in every save. */
export type MarchPlaces = ReadonlyMap<string, MarchPlace>;

export function marchPlaces(f: Formation): MarchPlaces {
  const places = new Map<string, MarchPlace>();
  for (const { unitId, march } of f.stationSlots) if (march) places.set(unitId, march);
  return places;
}

/** The places of a march; the same units keep the same ones through every bend of the route. */
export function marchingPlaces(
  known: MarchPlaces,
  shape: LayoutShape,
  members: readonly Actor[],
  offsets: ReadonlyMap<string, FormationOffset>,
  center: StationCenter,
  heading: number,
): MarchPlaces {
  const total = members.length;
  const keepsPlace = ({ id }: Actor) => {
    const place = known.get(id);
    return place?.shape === shape && place.total === total;
  };
  if (members.every(keepsPlace)) return known;
  const dealt = new Map<string, MarchPlace>();
  for (const [id, offset] of matchFormationOffsets(members, offsets, center, heading)) {
    dealt.set(id, { ...offset, shape, total });
  }
  return dealt;
}

/** A new order deals the places anew. */
export function forgetMarchPlaces(f: Formation): void {
  for (const station of f.stationSlots) station.march = undefined;
}

/**
 * Gives each slot to the nearest free unit of its kind, the slots of the strongest first, so that paths
 * don't cross when a marching formation changes its shape.
 */
export function matchFormationOffsets(
  members: readonly Actor[],
  offsets: ReadonlyMap<string, FormationOffset>,
  center: StationCenter,
  heading: number,
): Map<string, FormationOffset> {
  const freeByType = new Map<string, Actor[]>();
  for (const u of members) {
    const free = freeByType.get(u.type);
    if (free) free.push(u);
    else freeByType.set(u.type, [u]);
  }
  const matched = new Map<string, FormationOffset>();
  for (const { id, type } of members) {
    const offset = offsets.get(id);
    const free = freeByType.get(type);
    if (!offset || !free) continue;
    const { x, y } = formationPoint(center, offset, heading);
    let best = 0;
    let bestDistance = Number.POSITIVE_INFINITY;
    for (let i = 0; i < free.length; i++) {
      const dx = free[i].x - x;
      const dy = free[i].y - y;
      const distance = dx * dx + dy * dy;
      if (distance < bestDistance) {
        bestDistance = distance;
        best = i;
      }
    }
    matched.set(free[best].id, offset);
    free.splice(best, 1);
  }
  return matched;
}
