import type { Point } from '../../records/battleTypes';
import type { MovementType } from '../../records/navigatorTypes';
import { segmentPassable } from './passability';
import { segmentClear, type Zone } from './zoneFootprints';

/** Plain circles are kept at this distance, irregular outlines at the smaller one. */
const CIRCLE_PAD = 45;
const OUTLINE_PAD = 35;
/** Distance between the places of a move at which its distance from a circle is looked at. */
const SAMPLE_STEP = 12;

/** Turns a walk from cell to cell, after a first one, into few long legs from the actor's own position. */
export function smoothRoute(
  from: Point,
  first: Point,
  cells: readonly Point[],
  type: MovementType,
  avoid: readonly Zone[],
): Point[] {
  const corners = cornersOf(first, cells);
  const points: Point[] = [];
  let previous = from;
  for (let i = 0; i < corners.length; i++) {
    let furthest = corners.length - 1;
    while (furthest > i && !safeMove(previous, corners[furthest], type, avoid)) furthest--;
    i = furthest;
    previous = corners[i];
    points.push({ x: previous.x, y: previous.y });
  }
  return points;
}

/** The first and the last cell, and those between where the walk turns. */
export function cornersOf(first: Point, cells: readonly Point[]): Point[] {
  const corners = [first];
  let before = first;
  for (let i = 0; i < cells.length; i++) {
    const after = i + 1 < cells.length ? cells[i + 1] : null;
    if (!after || (before.x !== after.x && before.y !== after.y)) corners.push(cells[i]);
    before = cells[i];
  }
  return corners;
}

function safeMove(a: Point, b: Point, type: MovementType, avoid: readonly Zone[]): boolean {
  for (const zone of avoid) {
    if (zone.radii ? !segmentClear(a, b, zone, OUTLINE_PAD) : !keepsFromCircle(a, b, zone)) return false;
  }
  return segmentPassable(a, b, type);
}

/** A move that starts inside a circle may leave it, but may not dive deeper. */
function keepsFromCircle(a: Point, b: Point, circle: Zone): boolean {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  const squared = dx * dx + dy * dy;
  const steps = Math.ceil(Math.sqrt(squared) / SAMPLE_STEP);
  if (steps < 2) return true;
  const along = ((circle.x - a.x) * dx + (circle.y - a.y) * dy) / squared;
  const i = Math.min(steps - 1, Math.max(1, Math.round(along * steps)));
  const offX = a.x + (dx * i) / steps - circle.x;
  const offY = a.y + (dy * i) / steps - circle.y;
  const distance = Math.sqrt(offX * offX + offY * offY);
  if (distance >= circle.radius + CIRCLE_PAD) return true;
  const fromA = Math.hypot(a.x - circle.x, a.y - circle.y);
  const fromB = Math.hypot(b.x - circle.x, b.y - circle.y);
  return distance >= Math.min(circle.radius + CIRCLE_PAD, fromA, fromB) - 0.1;
}
