import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from './battlefieldLayout';

/** The wavy edge never reaches into the rectangle that leaves this much on each side. */
const SIDE_RIM = 90;
const END_RIM = 275;

export function inside(x: number, y: number): boolean {
  return (
    (x >= SIDE_RIM || x >= leftAt(y)) &&
    (x <= WIDTH - SIDE_RIM || x <= rightAt(y)) &&
    (y >= END_RIM || isBelowTop(x, y)) &&
    (y <= HEIGHT - END_RIM || isAboveBottom(x, y))
  );
}

/**
 * Both long edges at every whole x. They bend by less than `BEND` from one to the next, which settles nearly
 * every question: soldiers who dig in near an edge ask it tens of thousands of times.
 */
const tops = Float64Array.from({ length: Math.ceil(WIDTH) + 1 }, (_, x) => topAt(x));
const bottoms = Float64Array.from({ length: Math.ceil(WIDTH) + 1 }, (_, x) => bottomAt(x));
const BEND = 2;

function isBelowTop(x: number, y: number): boolean {
  const top = tops[Math.floor(clamp(x, 0, WIDTH))];
  return Math.abs(y - top) > BEND ? y > top : y >= topAt(x);
}

function isAboveBottom(x: number, y: number): boolean {
  const bottom = bottoms[Math.floor(clamp(x, 0, WIDTH))];
  return Math.abs(y - bottom) > BEND ? y < bottom : y <= bottomAt(x);
}

export function boundsAt(y: number): { left: number; right: number } {
  return { left: leftAt(y), right: rightAt(y) };
}

export function verticalBoundsAt(x: number): { top: number; bottom: number } {
  return { top: topAt(x), bottom: bottomAt(x) };
}

/** Distance from the edge that moving actors keep. */
const MARGIN = 3;

/**
 * Whether the point is certain to be one that `constrain` leaves where it is. Every moving actor asks twice a
 * step, and whole regiments march along the edges.
 */
export function isWellInside(x: number, y: number): boolean {
  const side = SIDE_RIM + MARGIN;
  if (!(x >= side && x <= WIDTH - side)) return false;
  const end = END_RIM + MARGIN;
  return (
    (y >= end || y > tops[Math.floor(x)] + BEND + MARGIN) &&
    (y <= HEIGHT - end || y < bottoms[Math.floor(x)] - BEND - MARGIN)
  );
}

/** The point itself when it lies in the inner rectangle, else a new one inside the outline. */
export function constrain(point: Point, margin = MARGIN): Point {
  const side = SIDE_RIM + margin;
  const end = END_RIM + margin;
  const isInner = point.x >= side && point.x <= WIDTH - side && point.y >= end && point.y <= HEIGHT - end;
  if (isInner) return point;
  const x = clamp(point.x, side, WIDTH - side);
  let y = clamp(point.y, 0, HEIGHT);
  let moved = x;
  // Each edge bends with the other coordinate, so the two clamps have to settle.
  for (let turn = 0; turn < 3; turn++) {
    y = clamp(y, topAt(moved) + margin, bottomAt(moved) - margin);
    moved = clamp(moved, leftAt(y) + margin, rightAt(y) - margin);
  }
  return { x: moved, y };
}

/** The route as actors can follow it: some open cells at the edge have their centres where nobody gets to. */
export function routeInside(points: readonly Point[]): Point[] {
  return points.map((point) => constrain(point));
}

/** The outline as a closed polygon, clockwise on the map from the top left. */
export const boundary: readonly Readonly<Point>[] = outline();

function outline(): Point[] {
  const columns = Array.from({ length: 81 }, (_, i) => 85 + ((WIDTH - 170) * i) / 80);
  const rows = Array.from({ length: 41 }, (_, i) => 225 + ((HEIGHT - 450) * i) / 40);
  return [
    ...columns.map((x) => ({ x, y: topAt(x) })),
    ...rows.map((y) => ({ x: rightAt(y), y })),
    ...columns.reverse().map((x) => ({ x, y: bottomAt(x) })),
    ...rows.reverse().map((y) => ({ x: leftAt(y), y })),
  ];
}

function leftAt(y: number): number {
  return edgeInset(y / HEIGHT, 0);
}

function rightAt(y: number): number {
  return WIDTH - edgeInset(y / HEIGHT, 1.4);
}

function topAt(x: number): number {
  const t = clamp(x / WIDTH, 0, 1);
  return edgeInset(t, 2) + 185 - 205 * bulge(t, 0.43, 0.235, 1);
}

function bottomAt(x: number): number {
  const t = clamp(x / WIDTH, 0, 1);
  return HEIGHT - edgeInset(t, 3) - 185 + 205 * bulge(t, 0.58, 0.225, 3);
}

function edgeInset(t: number, phase: number): number {
  return 32 + 18 * (1 + Math.sin(27 * t + phase)) + 11 * (1 + Math.sin(61 * t + phase));
}

function bulge(t: number, centre: number, width: number, phase: number): number {
  const d = Math.abs(t - centre) / (width / 2);
  if (d >= 1) return 0;
  const ripple = 0.83 + 0.1 * Math.sin(113 * t + phase) + 0.07 * Math.cos(207 * t);
  return Math.cos((d * Math.PI) / 2) ** 1.3 * ripple;
}

/** Answers the lower limit for a value that is not a number: none may reach a battle. */
function clamp(value: number, low: number, high: number): number {
  return value > low ? Math.min(high, value) : low;
}
