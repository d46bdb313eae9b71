import { passable } from '../../rules/battlefield/passability';
import { GOLDEN_ANGLE } from '../../rules/bearings';
import { profile } from '../state/actorFactory';
import type { Actor, Formation, Point } from '../state/battleTypes';
import { isFree, type OccupiedGround, occupy, stationRadius } from './occupiedGround';
import { coverPosition, inFrame, offTheEdge } from './stationPlacement';

const MOST_TESTS = 4096;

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
    const cover = coverPosition(wanted, profile(u));
    u.coverKind = cover.natural ? 'natural' : 'fieldwork';
    place = { x: cover.x, y: cover.y };
  }
  place = spreadOut(u, place, ground);
  growArea(f, place);
  return place;
}

function spreadOut(u: Actor, wanted: Point, ground: OccupiedGround): Point {
  const radius = stationRadius(u.type);
  const type = profile(u);
  let place = wanted;
  for (let k = 0; k < MOST_TESTS; k++) {
    if (passable(place.x, place.y, type) && isFree(ground, place, radius)) break;
    const reach = 8 * Math.sqrt(k + 1);
    const angle = k * GOLDEN_ANGLE;
    place = offTheEdge(wanted.x + Math.cos(angle) * reach, wanted.y + Math.sin(angle) * reach);
  }
  occupy(ground, place, radius);
  return place;
}

function growArea(f: Formation, place: Point): void {
  if (!f.area || !f.stationOrigin) return;
  const { x, y } = inFrame(f.stationOrigin, place);
  f.area.rx = Math.max(f.area.rx, Math.abs(x) + 30);
  f.area.ry = Math.max(f.area.ry, Math.abs(y) + 30);
}
