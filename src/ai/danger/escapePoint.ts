import type { Actor, Formation, Point } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable, segmentPassable } from '../../rules/battlefield/passability';
import { radiusAt, type ZoneFootprint } from '../../rules/battlefield/zoneFootprints';
import { GOAL_PAD, insideAny } from './hazards';

/** Directions to try, in twelfths of a turn from the wanted one. */
const TURNS = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6];
const TWELFTH = Math.PI / 6;
/** Distance from the edge of the danger. */
const CLEARANCE = 75;
const LEGS = 4;
const WIDEST_SWING = 35;

/** Somebody who has to get out of a danger zone. */
export interface Fugitive {
  a: Actor;
  zone: ZoneFootprint;
  hazards: readonly ZoneFootprint[];
  /** Where he wants to be when it is over. */
  goal: Point;
  travels: boolean;
  formation: Formation | undefined;
}

/** The free place beyond the edge of the zone that lies nearest to a direction, seen from the zone's centre. */
export function escapePoint(fugitive: Fugitive, direction: number): Point | null {
  const { a, zone, hazards, goal } = fugitive;
  const type = movementProfile(a);
  for (const turn of TURNS) {
    const angle = direction + turn * TWELFTH;
    const reach = radiusAt(zone, angle) + CLEARANCE;
    const point = { x: zone.x + reach * Math.cos(angle), y: zone.y + reach * Math.sin(angle) };
    if (a.commandActive && isBehind(a, point, goal)) continue;
    if (passable(point.x, point.y, type) && !insideAny(hazards, point, GOAL_PAD)) return point;
  }
  return null;
}

/** An S-curve, so as to be harder to hit; null where the ground leaves no room for it. */
export function weavingPath(a: Actor, end: Point): Point[] | null {
  const type = movementProfile(a);
  const dx = end.x - a.x;
  const dy = end.y - a.y;
  const distance = Math.hypot(dx, dy);
  const swing = Math.min(WIDEST_SWING, 0.12 * distance) / (distance || 1);
  const path: Point[] = [];
  let from: Point = a;
  for (let leg = 1; leg <= LEGS; leg++) {
    const t = leg / LEGS;
    const aside = Math.sin(2 * Math.PI * t) * swing;
    const point = { x: a.x + dx * t - dy * aside, y: a.y + dy * t + dx * aside };
    if (!passable(point.x, point.y, type) || !segmentPassable(from, point, type)) return null;
    path.push(point);
    from = point;
  }
  return path;
}

function isBehind(a: Actor, point: Point, goal: Point): boolean {
  return (point.x - a.x) * (goal.x - a.x) + (point.y - a.y) * (goal.y - a.y) < 0;
}
