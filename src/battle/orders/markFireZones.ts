import type { Area, BattleState, Era, MapClickResult, ModeOf, Point } from '../../records/battleTypes';
import { emit } from '../events/eventLog';
import { ARTILLERY_RADIUS } from '../state/battleTables';
import { cancelInput } from '../state/selection';

/** Zones of an artillery order: the first half for the guns of 1970, the other for those of 2030. */
export const FIRE_ZONES = 6;
/** A tap closer than this to a marked zone is a slip of the finger. */
const SLIP = 12;

/** Marks the next artillery zone; the sixth starts the fire. */
export function markFireZone(s: BattleState, mode: ModeOf<'fire'>, point: Point): MapClickResult {
  const { points } = mode;
  if (isMarked(points, point)) {
    return { kind: 'fire_duplicate', count: points.length };
  }
  const remaining = FIRE_ZONES - 1 - points.length;
  points.push({ ...point, radius: ARTILLERY_RADIUS, remaining, markedAt: s.elapsed });
  if (remaining > 0) return { kind: 'fire_point', remaining };
  openFire(s, '1970', points.slice(0, 3));
  openFire(s, '2030', points.slice(3));
  cancelInput(s);
  emit(s, 'artillery_zones_set', { count: FIRE_ZONES, era: mode.era });
  return { kind: 'fire_complete' };
}

/** The player meant a zone that he has marked already. */
export function isMarked(points: readonly Point[], { x, y }: Point): boolean {
  return points.some((zone) => Math.hypot(zone.x - x, zone.y - y) < SLIP);
}

function openFire(s: BattleState, era: Era, zones: Area[]): void {
  const mission = s.fires[era];
  mission.zones = zones;
  mission.enabled = true;
  mission.cursor = 0;
}
