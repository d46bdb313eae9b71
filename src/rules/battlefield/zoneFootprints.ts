import type { Area, Point } from '../../records/battleTypes';
import { plainHash } from './plainHash';

/** A danger zone, target area or obstacle. Without `radii` it is a plain circle. */
export interface Zone extends Area {
  id?: string;
  kind?: string;
  /** Outline radii at equal angles, from angle 0 and with increasing angle. */
  radii?: number[];
  /** The largest of `radii`. */
  maxRadius?: number;
  /** Discs that count as outside. */
  exclusions?: readonly Area[];
  /** Marks a hazard core, which no route may cross. */
  halfRadiusRule?: boolean;
}

export interface ZoneFootprint extends Zone {
  radii: number[];
  maxRadius: number;
  hard?: boolean;
  margin?: number;
}

const CORNERS = 32;
const TURN = 2 * Math.PI;
/** An outline never comes nearer to its middle than this share of the zone's radius: further in no angle is needed. */
const SURE = 0.75;
/** Distance between the points of a segment that are tested against an irregular outline. */
const SAMPLE_STEP = 12;

const footprints = new WeakMap<Zone, Map<number, ZoneFootprint>>();

/**
 * The irregular outline of a zone, with the area of its circle. The same record is answered until the zone
 * moves: callers hang marks of their own on it.
 */
export function footprint(zone: Zone, multiplier = 1): ZoneFootprint {
  const radius = zone.radius * multiplier;
  let sizes = footprints.get(zone);
  if (!sizes) {
    sizes = new Map();
    footprints.set(zone, sizes);
  }
  const known = sizes.get(radius);
  if (known && known.x === zone.x && known.y === zone.y) return known;
  const made = makeFootprint(zone, radius);
  sizes.set(radius, made);
  return made;
}

export function radiusAt(zone: Zone, angle: number): number {
  return zone.radii ? outlineAt(zone.radii, angle) : zone.radius;
}

/** Whether the point lies inside the outline grown by `pad`, and in none of the zone's exclusions. */
export function contains(zone: Zone, point: Point, pad = 0): boolean {
  const dx = point.x - zone.x;
  const dy = point.y - zone.y;
  const squared = dx * dx + dy * dy;
  const reach = (zone.maxRadius ?? zone.radius) + pad;
  if (squared > reach * reach) return false;
  if (zone.exclusions && excluded(zone.exclusions, point.x, point.y)) return false;
  const sure = SURE * zone.radius + pad;
  if (squared < sure * sure) return true;
  const radius = zone.radii ? outlineAt(zone.radii, Math.atan2(dy, dx)) : zone.radius;
  return Math.sqrt(squared) < radius + pad;
}

export function points(zone: Zone): Point[] {
  return Array.from({ length: CORNERS }, (_, i) => {
    const angle = (i * TURN) / CORNERS;
    const radius = radiusAt(zone, angle);
    return { x: zone.x + radius * Math.cos(angle), y: zone.y + radius * Math.sin(angle) };
  });
}

/** Whether the segment stays outside the outline grown by `pad`. */
export function segmentClear(a: Point, b: Point, zone: Zone, pad = 0): boolean {
  // Zones and ends come in many shapes, which makes each look at a field dear: take them once for all places.
  const { x: startX, y: startY } = a;
  const { x, y, radii, exclusions } = zone;
  const dx = b.x - startX;
  const dy = b.y - startY;
  const squared = dx * dx + dy * dy;
  const t = Math.min(1, Math.max(0, ((x - startX) * dx + (y - startY) * dy) / (squared || 1)));
  const offX = startX + dx * t - x;
  const offY = startY + dy * t - y;
  const reach = (zone.maxRadius ?? zone.radius) + pad;
  const sure = SURE * zone.radius + pad;
  if (offX * offX + offY * offY >= reach * reach) return true;
  if (!radii) return false;

  const length = Math.sqrt(squared);
  const steps = Math.max(1, Math.ceil(length / SAMPLE_STEP));
  const span = reach / Math.max(1, length);
  const first = Math.max(0, Math.floor((t - span) * steps));
  const last = Math.min(steps, Math.ceil((t + span) * steps));
  // A segment that crosses the zone mostly does so where it comes nearest to its middle: begin there.
  const nearest = Math.round(t * steps);
  for (let n = 0; n <= last - first; n++) {
    const i = nearest + n <= last ? nearest + n : last - n;
    const placeX = startX + (dx * i) / steps;
    const placeY = startY + (dy * i) / steps;
    const besideX = placeX - x;
    const besideY = placeY - y;
    const away = besideX * besideX + besideY * besideY;
    if (away > reach * reach || (exclusions && excluded(exclusions, placeX, placeY))) continue;
    if (away < sure * sure) return false;
    if (Math.sqrt(away) < outlineAt(radii, Math.atan2(besideY, besideX)) + pad) return false;
  }
  return true;
}

function outlineAt(radii: readonly number[], angle: number): number {
  const turns = angle / TURN;
  const t = (turns - Math.floor(turns)) * radii.length;
  const i = Math.floor(t);
  const f = t - i;
  return radii[i % radii.length] * (1 - f) + radii[(i + 1) % radii.length] * f;
}

function excluded(exclusions: readonly Area[], x: number, y: number): boolean {
  for (const disc of exclusions) {
    const dx = x - disc.x;
    const dy = y - disc.y;
    if (dx * dx + dy * dy <= disc.radius * disc.radius) return true;
  }
  return false;
}

function makeFootprint(zone: Zone, radius: number): ZoneFootprint {
  const identity = zone.id || [zone.kind, zone.x, zone.y].join(':');
  const phase = ((plainHash(identity) % 1000) / 1000) * TURN;
  const unit = Array.from({ length: CORNERS }, (_, i) => {
    const angle = (i * TURN) / CORNERS;
    return (
      1 +
      0.12 * Math.sin(3 * angle + phase) +
      0.07 * Math.sin(5 * angle - phase) +
      0.035 * Math.sin(9 * angle + 2 * phase)
    );
  });
  let area = 0;
  for (let i = 0; i < CORNERS; i++) {
    area += (unit[i] * unit[(i + 1) % CORNERS] * Math.sin(TURN / CORNERS)) / 2;
  }
  const norm = Math.sqrt(Math.PI / area) * radius;
  const radii = unit.map((corner) => corner * norm);
  return {
    x: zone.x,
    y: zone.y,
    id: zone.id,
    kind: zone.kind,
    radius,
    radii,
    maxRadius: Math.max(...radii),
    // Marks that callers set.
    exclusions: undefined,
    hard: undefined,
    margin: undefined,
    halfRadiusRule: undefined,
  };
}
