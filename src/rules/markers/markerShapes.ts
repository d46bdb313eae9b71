import type { Point } from '../../records/battleTypes';
import type { MapMarker } from './mapMarkers';
import { definitions } from './mapMarkers';

/** What a marker looks like on the map: convex polygons in world units, in drawing order. */
export interface MarkerGeometry {
  length: number;
  width: number;
  polygons: Point[][];
}

export type ShapedMarker = Pick<MapMarker, 'kind' | 'x' | 'y' | 'angle' | 'endX' | 'endY'> & {
  /** The owner's side; the teeth of a front point at the other one. */
  team?: number;
};

/** A marker's own axes: `along` leads in its direction, `across` is turned to the right of it on the map. */
interface Frame {
  anchor: Point;
  along: Point;
  across: Point;
}

/** Signals, and strokes without a direction, have no shape. */
export function shape(marker: ShapedMarker, mapWidth: number, mapHeight: number): MarkerGeometry | null {
  if (marker.kind === 'target') {
    const angle = marker.angle ?? 0;
    return targetShape(frame(marker, Math.cos(angle), Math.sin(angle)));
  }
  const minimum = definitions[marker.kind].minimum;
  if (minimum === undefined) return null;
  const dx = (marker.endX ?? marker.x) - marker.x;
  const dy = (marker.endY ?? marker.y) - marker.y;
  const drawn = Math.hypot(dx, dy);
  if (drawn === 0) return null;
  const axes = frame(marker, dx / drawn, dy / drawn);
  const length = Math.max(minimum, drawn);
  if (marker.kind === 'arrow') return arrowShape(axes, length, { x: mapWidth / 2, y: mapHeight / 2 });
  return frontShape(axes, length, { x: marker.team === 1 ? 0 : mapWidth, y: mapHeight / 2 });
}

const TARGET_SIZE = 240;
const RING_PARTS = 32;

/** A ring with a tick on each side. */
function targetShape(axes: Frame): MarkerGeometry {
  const polygons: Point[][] = [];
  const step = (2 * Math.PI) / RING_PARTS;
  for (let part = 0; part < RING_PARTS; part += 1) {
    const from = part * step;
    const to = (part + 1) * step;
    polygons.push([
      onRing(axes, 70, from),
      onRing(axes, 84, from),
      onRing(axes, 84, to),
      onRing(axes, 70, to),
    ]);
  }
  for (const sign of [-1, 1]) {
    polygons.push(strip(axes, 60 * sign, -7, 7, 120 * sign, -7, 7));
    polygons.push(strip(axes, -7, 60 * sign, 120 * sign, 7, 60 * sign, 120 * sign));
  }
  return { length: TARGET_SIZE, width: TARGET_SIZE, polygons };
}

/** A long body that bows away from the middle of the map, so that arrows side by side stay apart. */
function arrowShape(axes: Frame, length: number, mapCenter: Point): MarkerGeometry {
  const neck = length - Math.min(170, length / 4);
  const outward = -offsetAcross(axes, length / 2, mapCenter) / 300;
  const bow = Math.min(90, 0.045 * length) * Math.min(1, Math.max(-1, outward));
  const center = (a: number) => bow * Math.sin((Math.PI * a) / length);
  const polygons: Point[][] = [];
  const parts = Math.ceil(neck / 80);
  for (let part = 0; part < parts; part += 1) {
    const from = (neck * part) / parts;
    const to = (neck * (part + 1)) / parts;
    polygons.push(
      strip(axes, from, center(from) - 48, center(from) + 48, to, center(to) - 48, center(to) + 48),
    );
  }
  const shoulder = center(neck);
  polygons.push([at(axes, neck, shoulder - 120), at(axes, length, 0), at(axes, neck, shoulder + 120)]);
  return { length, width: definitions.arrow.width ?? 0, polygons };
}

/** A wall with a tooth on every other part, on the side of the enemy. */
function frontShape(axes: Frame, length: number, enemy: Point): MarkerGeometry {
  const curve = Math.min(80, 0.035 * length);
  const facing = offsetAcross(axes, length / 2, enemy) >= 0 ? 1 : -1;
  const center = (a: number) => curve * Math.sin((Math.PI * a) / length);
  const polygons: Point[][] = [];
  const parts = Math.ceil(length / 80);
  for (let part = 0; part < parts; part += 1) {
    const from = (length * part) / parts;
    const to = (length * (part + 1)) / parts;
    const band = (inner: number, outer: number) =>
      strip(
        axes,
        from,
        center(from) + inner * facing,
        center(from) + outer * facing,
        to,
        center(to) + inner * facing,
        center(to) + outer * facing,
      );
    polygons.push(band(-20, 20));
    if (part % 2 === 0) polygons.push(band(20, 60));
  }
  return { length, width: definitions.front.width ?? 0, polygons };
}

function frame(anchor: Point, x: number, y: number): Frame {
  return { anchor, along: { x, y }, across: { x: -y, y: x } };
}

function at({ anchor, along, across }: Frame, a: number, b: number): Point {
  return { x: anchor.x + a * along.x + b * across.x, y: anchor.y + a * along.y + b * across.y };
}

function onRing(axes: Frame, radius: number, angle: number): Point {
  return at(axes, radius * Math.cos(angle), radius * Math.sin(angle));
}

/** The piece between two cross-sections, each at its place along the marker with its two edges. */
function strip(
  axes: Frame,
  from: number,
  fromLow: number,
  fromHigh: number,
  to: number,
  toLow: number,
  toHigh: number,
): Point[] {
  return [at(axes, from, fromLow), at(axes, from, fromHigh), at(axes, to, toHigh), at(axes, to, toLow)];
}

/** How far a point lies to the side of the marker's axis, seen from the place `a` on it. */
function offsetAcross(axes: Frame, a: number, point: Point): number {
  const middle = at(axes, a, 0);
  return axes.across.x * (point.x - middle.x) + axes.across.y * (point.y - middle.y);
}
