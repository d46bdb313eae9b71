import type { Actor, BattleState, DangerZone } from '../../records/battleTypes';
import { contains, type ZoneFootprint } from '../battlefield/zoneFootprints';

/** Half-size copies, by the footprint that they were made from. */
const cores = new WeakMap<ZoneFootprint, ZoneFootprint>();

/** Whether the player has one of the two test rules switched on. */
export function enabled(s: BattleState, key: 'barracksPassThrough' | 'dangerRadius'): boolean {
  return s.navigationProfile !== 'mobile-reserved' && s.navigationTests[key] === true;
}

/** Notes in which of the present danger zones a unit stands when it gets an order. */
export function recordOrder(
  s: BattleState,
  u: Actor,
  zones: readonly DangerZone[],
  hazard: (s: BattleState, zone: DangerZone, moving: boolean) => ZoneFootprint,
): void {
  if (!enabled(s, 'dangerRadius')) return;
  const places = new Map<string, 'inside' | 'outside'>();
  for (const zone of zones) places.set(zone.id, contains(hazard(s, zone, true), u) ? 'inside' : 'outside');
  u.testHazardOrder = places;
}

/**
 * The zones that a unit must honour on its way: not those it stood in when it was ordered, only the middle
 * of those it stood outside, and the whole of those that came later.
 */
export function hazards(s: BattleState, u: Actor, list: ZoneFootprint[]): ZoneFootprint[] {
  const places = u.testHazardOrder;
  if (!places?.size || !enabled(s, 'dangerRadius')) return list;
  const honoured: ZoneFootprint[] = [];
  for (const zone of list) {
    const place = zone.id === undefined ? undefined : places.get(zone.id);
    if (place !== 'inside') honoured.push(place === 'outside' ? core(zone) : zone);
  }
  return honoured;
}

function core(zone: ZoneFootprint): ZoneFootprint {
  let half = cores.get(zone);
  if (!half) {
    half = {
      ...zone,
      radius: zone.radius / 2,
      maxRadius: zone.maxRadius / 2,
      radii: zone.radii.map((radius) => radius / 2),
      halfRadiusRule: true,
    };
    cores.set(zone, half);
  }
  return half;
}
