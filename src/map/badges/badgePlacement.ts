import type { BadgeRect } from '../../page/state/badgeState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';

export interface BadgeBounds {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The map as the badges see it. */
export interface BadgeView {
  w: number;
  h: number;
  /** The small layouts keep more room free, and the command panel lies over the map. */
  narrow: boolean;
  panelWidth: number;
}

/** Pixels between a newly placed badge and the others. */
const GAP = 4;

/** Pixels that a badge may stand farther from its regiment, if that spares it a jump. */
const DETOUR = 24;

/** Where the point of a badge may lie. */
export function badgeBounds(
  { w, h, narrow, panelWidth }: BadgeView,
  width: number,
  height: number,
): BadgeBounds {
  return {
    left: width / 2 + 4,
    right: w - (narrow ? panelWidth + 20 : 4) - width / 2,
    top: Math.max(height + 6, narrow ? 112 : 46),
    bottom: h - (narrow ? 72 : 16),
  };
}

export function clampTo({ left, right, top, bottom }: BadgeBounds, { x, y }: Point): Point {
  return { x: Math.max(left, Math.min(right, x)), y: Math.max(top, Math.min(bottom, y)) };
}

/** Whether a badge at this point keeps clear of all others by a gap. */
export function isFree({ x, y, width, height }: BadgeRect, placed: readonly BadgeRect[], gap = GAP): boolean {
  for (const other of placed) {
    const beside = Math.abs(x - other.x) >= (width + other.width) / 2 + gap;
    const above = y <= other.y - other.height - gap;
    const below = y - height >= other.y + gap;
    if (!beside && !above && !below) return false;
  }
  return true;
}

/**
 * Another place for a badge that would cover one. It only steps aside: the place nearest to its regiment can lie on the
 * other side of a crowd, and a badge that changes sides can't be hit. But it must not be pushed along for ever.
 */
export function freePlace(
  badge: BadgeRect,
  home: Point,
  bounds: BadgeBounds,
  placed: readonly BadgeRect[],
): Point {
  const aside = nearestFree(badge, bounds, placed);
  if (badge.x === home.x && badge.y === home.y) return aside;
  const { width, height } = badge;
  const closest = nearestFree({ ...home, width, height }, bounds, placed);
  const farther = distance(aside, home);
  return farther <= distance(closest, home) + DETOUR ? aside : closest;
}

/** The free place nearest to where a badge wants to be; just there when the view is full. */
function nearestFree(
  wanted: BadgeRect,
  { left, right, top, bottom }: BadgeBounds,
  placed: readonly BadgeRect[],
): Point {
  const { width, height } = wanted;
  // The nearest free place touches something: the bounds, the wanted point's own lines, or another badge.
  const columns = [left, right, wanted.x];
  const rows = [top, bottom, wanted.y];
  for (const other of placed) {
    const across = (width + other.width) / 2 + GAP;
    columns.push(other.x - across, other.x + across);
    rows.push(other.y - other.height - GAP, other.y + height + GAP);
  }
  let nearest: Point = wanted;
  let best = Number.POSITIVE_INFINITY;
  for (const y of rows) {
    if (y < top || y > bottom) continue;
    for (const x of columns) {
      if (x < left || x > right) continue;
      const distance = (x - wanted.x) ** 2 + (y - wanted.y) ** 2;
      if (distance >= best || !isFree({ x, y, width, height }, placed)) continue;
      best = distance;
      nearest = { x, y };
    }
  }
  return { x: nearest.x, y: nearest.y };
}
