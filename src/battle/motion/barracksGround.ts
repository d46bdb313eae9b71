import type { Actor, BattleState, Point, Team } from '../../records/battleTypes';
import { wrap } from '../../rules/bearings';
import { isWithin } from '../../rules/distances';
import { BASE_IDS, BASES } from '../state/battleTables';

/** Nobody who may not stay in a barracks comes this near to its centre. */
export const BARRACKS_RADIUS = 205;
/** Routes bend round a barracks that they would pass nearer than this, on a circle a little wider. */
const BYPASS_DISTANCE = 210;
const BYPASS_RADIUS = 232;
const BYPASS_TURN = 0.22;

/** Enemy barracks, unless he is to blow them up; his own once he has left it. */
export function isForbidden(a: Actor, base: { team: Team }): boolean {
  return base.team === a.team ? a.leftBarracks === true : !storms(a, base);
}

/** Whether the actor carries a charge to these barracks. */
export function storms(a: Actor, { team }: { team: Team }): boolean {
  return a.demolition != null && a.demolition.labId === BASE_IDS[team];
}

/** The barracks that keeps the actor from the point. */
export function blockingBase(s: BattleState, a: Actor, x: number, y: number): Point | null {
  if (s.barracksPassThrough) return null;
  for (let i = 0; i < BASES.length; i++) {
    const base = BASES[i];
    if (squaredDistanceTo(base, x, y) >= BARRACKS_RADIUS * BARRACKS_RADIUS) continue;
    if (isForbidden(a, base)) return base;
  }
  return null;
}

function squaredDistanceTo(base: Point, x: number, y: number): number {
  const dx = x - base.x;
  const dy = y - base.y;
  return dx * dx + dy * dy;
}

/** The point on the circle round a centre that lies on the actor's side. */
export function pointOnSideOf(a: Point, center: Point, radius: number): Point {
  return pointAt(center, Math.atan2(a.y - center.y, a.x - center.x), radius);
}

/** Squared distance of a point from the segment between two others. */
export function squaredDistanceToSegment(center: Point, from: Point, to: Point): number {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const squared = dx * dx + dy * dy;
  const along = squared > 0 ? ((center.x - from.x) * dx + (center.y - from.y) * dy) / squared : 0;
  const t = Math.min(1, Math.max(0, along));
  const offX = from.x + dx * t - center.x;
  const offY = from.y + dy * t - center.y;
  return offX * offX + offY * offY;
}

/** The way from the actor to a point, bent round the barracks that it may not enter. */
export function directWaypoints(a: Actor, end: Point): Point[] {
  const waypoints: Point[] = [];
  let start: Point = a;
  for (const base of BASES) {
    if (!isForbidden(a, base)) continue;
    if (squaredDistanceToSegment(base, start, end) >= BYPASS_DISTANCE * BYPASS_DISTANCE) continue;
    start = bypass(waypoints, base, start, end);
  }
  waypoints.push({ x: end.x, y: end.y });
  return waypoints;
}

/** The planned route, bent round barracks that it crosses: where all other ground is dearer, plans lead through them. */
export function roundBarracks(a: Actor, route: readonly Point[]): Point[] {
  const waypoints: Point[] = [];
  let start: Point = a;
  for (const point of route) {
    if (BASES.some((base) => isForbidden(a, base) && isWithin(point, base, BARRACKS_RADIUS))) continue;
    for (const base of BASES) {
      if (isForbidden(a, base) && leadsInto(base, start, point))
        start = bypass(waypoints, base, start, point);
    }
    waypoints.push(point);
    start = point;
  }
  return waypoints;
}

/** Whoever stands at the edge of the barracks may leave it. */
function leadsInto(base: Point, start: Point, end: Point): boolean {
  const nearest = squaredDistanceToSegment(base, start, end);
  return (
    nearest < BARRACKS_RADIUS * BARRACKS_RADIUS && nearest < squaredDistanceTo(base, start.x, start.y) - 1
  );
}

/** Adds the way along the circle round a barracks, and answers its last point. */
function bypass(waypoints: Point[], base: Point, start: Point, end: Point): Point {
  const first = Math.atan2(start.y - base.y, start.x - base.x);
  waypoints.push(pointAt(base, first, BYPASS_RADIUS));
  bendRound(waypoints, base, first, end, BYPASS_RADIUS, BYPASS_TURN);
  return waypoints[waypoints.length - 1];
}

/** Adds the points of the shorter arc from an angle to the side of the centre on which a point lies. */
export function bendRound(
  waypoints: Point[],
  center: Point,
  first: number,
  toward: Point,
  radius: number,
  widestTurn: number,
): void {
  const last = Math.atan2(toward.y - center.y, toward.x - center.x);
  const turn = wrap(last - first);
  const steps = Math.max(1, Math.ceil(Math.abs(turn) / widestTurn));
  for (let i = 1; i <= steps; i++) waypoints.push(pointAt(center, first + (turn * i) / steps, radius));
}

function pointAt(center: Point, angle: number, radius: number): Point {
  return { x: center.x + Math.cos(angle) * radius, y: center.y + Math.sin(angle) * radius };
}
