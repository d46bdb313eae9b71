import type { Point } from '../../records/battleTypes';
import { buildings } from './battlefieldLayout';

/** Nobody stands closer to a wall than this. */
export const STANDING_MARGIN = 12;
/** Routes keep a hair more, so that every point of a free segment is a free place too. */
const PASSING_MARGIN = 12.1;
/** From so far away every way along a wall or past its corner is free. */
const OPEN_MARGIN = 18;

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

const standingBoxes = grown(STANDING_MARGIN);
const passingBoxes = grown(PASSING_MARGIN);
const openBoxes = grown(OPEN_MARGIN);

export function besideBuilding(x: number, y: number): boolean {
  for (const box of standingBoxes) {
    if (x > box.left && x < box.right && y > box.top && y < box.bottom) return true;
  }
  return false;
}

/** The point itself or, where no way is free since it lies in a building or right at its wall, the nearest one outside. */
export function clearOfBuildings(point: Point): Point {
  const { x, y } = point;
  const at = passingBoxes.findIndex(
    (box) => x >= box.left && x <= box.right && y >= box.top && y <= box.bottom,
  );
  if (at < 0) return point;
  const { left, right, top, bottom } = openBoxes[at];
  const nearest = Math.min(x - left, right - x, y - top, bottom - y);
  if (nearest === x - left) return { x: left, y };
  if (nearest === right - x) return { x: right, y };
  return { x, y: nearest === y - top ? top : bottom };
}

export function segmentMeetsBuilding(a: Point, b: Point): boolean {
  for (const box of passingBoxes) {
    if (a.x < box.left && b.x < box.left) continue;
    if (a.x > box.right && b.x > box.right) continue;
    if (a.y < box.top && b.y < box.top) continue;
    if (a.y > box.bottom && b.y > box.bottom) continue;
    if (meets(a, b, box)) return true;
  }
  return false;
}

/** Clips the segment axis by axis; a slanted one that only touches a corner meets the box. */
function meets(a: Point, b: Point, box: Box): boolean {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  let enter = 0;
  let leave = 1;
  if (Math.abs(dx) < 1e-9) {
    if (a.x <= box.left || a.x >= box.right) return false;
  } else {
    const left = (box.left - a.x) / dx;
    const right = (box.right - a.x) / dx;
    enter = Math.max(enter, Math.min(left, right));
    leave = Math.min(leave, Math.max(left, right));
  }
  if (Math.abs(dy) < 1e-9) {
    if (a.y <= box.top || a.y >= box.bottom) return false;
  } else {
    const top = (box.top - a.y) / dy;
    const bottom = (box.bottom - a.y) / dy;
    enter = Math.max(enter, Math.min(top, bottom));
    leave = Math.min(leave, Math.max(top, bottom));
  }
  return !(enter > leave);
}

function grown(margin: number): Box[] {
  return buildings.map(({ x, y, w, h }) => ({
    left: x - margin,
    right: x + w + margin,
    top: y - margin,
    bottom: y + h + margin,
  }));
}
