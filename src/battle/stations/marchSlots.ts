import type { Actor, Formation, LayoutShape } from '../../records/battleTypes';
import type { FormationOffset } from '../../records/layoutTypes';
import { formationPoint, type StationCenter } from './stationPlacement';

type Offsets = ReadonlyMap<string, FormationOffset>;

/** Who marches where in a formation's shape. Not saved: after a restore the next bend deals anew. */
const marchSlots = new WeakMap<Formation, { shape: LayoutShape; offsets: Offsets }>();

/** The slots of a march; the same units keep the same ones through every bend of the route. */
export function marchingOffsets(
  f: Formation,
  members: readonly Actor[],
  offsets: Offsets,
  center: StationCenter,
  heading: number,
): Offsets {
  const known = marchSlots.get(f);
  if (known?.shape === f.shape && holdsExactly(known.offsets, members)) return known.offsets;
  const matched = matchFormationOffsets(members, offsets, center, heading);
  marchSlots.set(f, { shape: f.shape, offsets: matched });
  return matched;
}

/** A new order deals the slots anew. */
export function forgetMarchSlots(f: Formation): void {
  marchSlots.delete(f);
}

/**
 * Gives each slot to the nearest free unit of its kind, the slots of the strongest first, so that paths
 * don't cross when a marching formation changes its shape.
 */
export function matchFormationOffsets(
  members: readonly Actor[],
  offsets: Offsets,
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

function holdsExactly(offsets: Offsets, members: readonly Actor[]): boolean {
  return offsets.size === members.length && members.every((u) => offsets.has(u.id));
}
