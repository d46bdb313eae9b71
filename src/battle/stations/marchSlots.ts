import { squaredDistance } from '../../rules/distances';
import type { FormationOffset } from '../../rules/formations/formationTypes';
import type { Actor, Formation, LayoutShape } from '../state/battleTypes';
import { fitShield, formationPoint, type StationCentre } from './stationPlacement';

interface MarchSlots {
  shape: LayoutShape;
  offsets: Map<string, FormationOffset>;
}

/**
 * Who marches where in a formation's shape; null when a new order wants the slots dealt anew. Not saved: a
 * restored battle reads it from the stations that the last deal led to.
 */
const marchSlots = new WeakMap<Formation, MarchSlots | null>();

/** The slots of a march; the same units keep the same ones through every bend of the route. */
export function marchingOffsets(
  f: Formation,
  members: readonly Actor[],
  offsets: Map<string, FormationOffset>,
  center: StationCentre,
  heading: number,
): Map<string, FormationOffset> {
  const known = marchSlots.get(f);
  if (known?.shape === f.shape && holdsExactly(known.offsets, members)) return known.offsets;
  const dealt = known === undefined ? dealtBefore(f, members, offsets) : null;
  const matched = dealt ?? matchFormationOffsets(members, offsets, center, heading);
  marchSlots.set(f, { shape: f.shape, offsets: matched });
  return matched;
}

export function forgetMarchSlots(f: Formation): void {
  marchSlots.set(f, null);
}

/**
 * Gives each slot to the nearest free unit of its kind, the slots of the strongest first, so that paths
 * don't cross when a marching formation changes its shape.
 */
export function matchFormationOffsets(
  members: readonly Actor[],
  offsets: Map<string, FormationOffset>,
  center: StationCentre,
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

/**
 * The slots that the members hold according to their last stations, or null when that was another march. Only
 * the vehicles' paces differ, and soldiers have the pace of their vehicle: among them the place decides.
 */
function dealtBefore(
  f: Formation,
  members: readonly Actor[],
  offsets: Map<string, FormationOffset>,
): Map<string, FormationOffset> | null {
  const { stationOrigin: origin, stationSlots: stations } = f;
  if (!origin || f.stationShape !== f.shape || f.stationDefending) return null;
  if (stations.length !== members.length) return null;
  const center = f.shape === '强盾' ? fitShield(origin, origin.heading, offsets.values()) : origin;
  const free = new Set(offsets.values());
  const dealt = new Map<string, FormationOffset>();
  for (const station of stations) {
    let slot: FormationOffset | null = null;
    let nearest = Number.POSITIVE_INFINITY;
    for (const offset of free) {
      if (offset.pace !== station.pace || offset.role !== station.tacticalRole) continue;
      const distance = squaredDistance(formationPoint(center, offset, origin.heading), station);
      if (distance >= nearest) continue;
      slot = offset;
      nearest = distance;
    }
    if (!slot) return null;
    free.delete(slot);
    dealt.set(station.unitId, slot);
  }
  return holdsExactly(dealt, members) ? dealt : null;
}

function holdsExactly(offsets: Map<string, FormationOffset>, members: readonly Actor[]): boolean {
  return offsets.size === members.length && members.every((u) => offsets.has(u.id));
}
