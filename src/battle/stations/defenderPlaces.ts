/*
 * Turns the place that a formation's shape wants for a defender into one where he can stand. Cover
 * may move it first, then a spiral search leads it away from ground that is taken or impassable,
 * and at last the formation's area grows around the result. The defenders of one assignment share
 * `ground`, so the order in which they are placed decides who has to give way.
 */
import type { Actor, Formation, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable } from '../../rules/battlefield/passability';
import { clamp } from '../../rules/clamp';
import { isCrowded, isFree, type OccupiedGround, occupy, stationRadius } from './occupiedGround';
import { SPIRAL_POINTS, spiralCos, spiralSin } from './placeSpiral';
import { coverPosition, EDGE, inFrame } from './stationPlacement';

/** Where a defender digs in: in cover on a fresh hold, and never on a comrade's place. */
export function defenderPlace(
  f: Formation,
  u: Actor,
  wanted: Point,
  ground: OccupiedGround,
  seeksCover: boolean,
): Point {
  let place = wanted;
  if (seeksCover) {
    const cover = coverPosition(wanted, movementProfile(u));
    u.coverKind = cover.natural ? 'natural' : 'fieldwork';
    place = { x: cover.x, y: cover.y };
  }
  place = spreadOut(u, place, ground);
  growArea(f, place);
  return place;
}

function spreadOut(u: Actor, wanted: Point, ground: OccupiedGround): Point {
  const radius = stationRadius(u.type);
  const type = movementProfile(u);
  const place = { x: wanted.x, y: wanted.y };
  // The first pass tries the wanted place itself. After that the reach grows with the root of the
  // step, 8, 11.3, 13.9 and so on, which keeps the candidates evenly dense.
  for (let k = 0; k < SPIRAL_POINTS; k++) {
    const open = !isCrowded(ground, place) && passable(place.x, place.y, type);
    if (open && isFree(ground, place, radius)) break;
    const reach = 8 * Math.sqrt(k + 1);
    place.x = clamp(wanted.x + spiralCos[k] * reach, EDGE, WIDTH - EDGE);
    place.y = clamp(wanted.y + spiralSin[k] * reach, EDGE, HEIGHT - EDGE);
  }
  // Whoever is placed next must find this ground taken.
  occupy(ground, place, radius);
  return place;
}

/** Widens the ground that a formation covers until it holds a new station. */
export function growArea(f: Formation, place: Point): void {
  if (!f.area || !f.stationOrigin) return;
  const { x, y } = inFrame(f.stationOrigin, place);
  // In the formation's own frame, a place at x 100 and y -40 makes rx at least 130 and ry at least
  // 70. The area never shrinks here.
  f.area.rx = Math.max(f.area.rx, Math.abs(x) + 30);
  f.area.ry = Math.max(f.area.ry, Math.abs(y) + 30);
}
