/*
 * Spreads arriving soldiers evenly over a formation's vehicles: one pass records the places that
 * settled soldiers hold, and each soldier who then joins is entered in the same map, so that the
 * next one sees him.
 */
import type { Actor } from '../../records/battleTypes';

/** The soldiers' places behind each vehicle that are taken. */
export type EscortLoads = Map<Actor, Set<number>>;

export function escortLoads(members: readonly Actor[], newcomers: ReadonlySet<Actor>): EscortLoads {
  const loads: EscortLoads = new Map();
  const vehicles = new Map<string, Actor>();
  for (const u of members) {
    if (u.type !== 'vehicle') continue;
    loads.set(u, new Set());
    vehicles.set(u.id, u);
  }
  for (const u of members) {
    if (u.type !== 'infantry' || newcomers.has(u) || !u.escortId) continue;
    const vehicle = vehicles.get(u.escortId);
    if (vehicle) loads.get(vehicle)?.add(u.escortSlot ?? 0);
  }
  return loads;
}

/** Puts a soldier behind the vehicle with the fewest escorts, on a tie his present one. */
export function joinEscorts(loads: EscortLoads, u: Actor): Actor | null {
  let vehicle: Actor | null = null;
  let taken: Set<number> | undefined;
  for (const [candidate, load] of loads) {
    if (candidate.joiningNeedsSlot) continue;
    if (taken && load.size > taken.size) continue;
    // Among equals the first in the map stays chosen unless a later one is the soldier's present
    // escort.
    if (taken && load.size === taken.size && candidate.id !== u.escortId) continue;
    vehicle = candidate;
    taken = load;
  }
  u.escortId = vehicle?.id ?? null;
  if (!taken) return null;
  let slot = 0;
  // The lowest gap is filled: with 0 and 2 taken he gets 1.
  while (taken.has(slot)) slot++;
  taken.add(slot);
  u.escortSlot = slot;
  return vehicle;
}
