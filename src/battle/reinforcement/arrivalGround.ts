import type { Actor, ActorType, BattleState, Formation, Point } from '../../records/battleTypes';
import { movementProfile } from '../../rules/battlefield/movementProfile';
import { passable } from '../../rules/battlefield/passability';
import { clamp } from '../../rules/clamp';
import { isWithin } from '../../rules/distances';
import { BASES } from '../state/battleTables';
import { jointPoint } from '../stations/jointLineFrame';
import { emptyGround, isFree, type OccupiedGround, occupy } from '../stations/occupiedGround';
import { spiralCos, spiralSin } from '../stations/placeSpiral';
import { offTheEdge } from '../stations/stationPlacement';

const WRECK_RADIUS = 18;
/** Every route ends outside this distance of a barracks: nobody would ever come to a station within it. */
const BARRACKS_GROUND = 220;

/** The ground on which arrivals look for their stations: what is taken, and where their formation's ends. */
export interface ArrivalGround {
  taken: OccupiedGround;
  f: Formation;
}

/** Everybody keeps the place where he stands, the one he is going to and his station. */
export function arrivalGround(s: BattleState, f: Formation, arriving: ReadonlySet<Actor>): ArrivalGround {
  const taken = emptyGround();
  for (const side of [s.units, s.supportUnits]) {
    for (const u of side) {
      if (!u.alive || arriving.has(u)) continue;
      const radius = bodyRadius(u.type);
      occupy(taken, u, radius);
      if (u.goal) occupy(taken, u.goal, radius);
      if (u.formationStation) occupy(taken, u.formationStation, radius);
    }
  }
  for (const wreck of s.wrecks) occupy(taken, wreck, WRECK_RADIUS);
  return { taken, f };
}

/** The first free place on a spiral around a point, or null. */
export function seekPlace(ground: ArrivalGround, u: Actor, around: Point, attempts: number): Point | null {
  const center = withinBounds(ground.f, around.x, around.y);
  const radius = bodyRadius(u.type);
  const type = movementProfile(u);
  for (let i = 0; i < attempts; i++) {
    const reach = 8 * Math.sqrt(i);
    const place = withinBounds(ground.f, center.x + spiralCos[i] * reach, center.y + spiralSin[i] * reach);
    if (isInBarracks(place) || !isFree(ground.taken, place, radius)) continue;
    if (passable(place.x, place.y, type)) return place;
  }
  return null;
}

export function takePlace(ground: ArrivalGround, u: Actor, place: Point): void {
  occupy(ground.taken, place, bodyRadius(u.type));
}

/** On a joint line arrivals stay behind it and within their sector, which lies in the line's own frame. */
function withinBounds({ jointSector, jointTransform }: Formation, x: number, y: number): Point {
  if (!jointSector) return offTheEdge(x, y);
  const { lineX, startY, endY } = jointSector;
  const inLine = jointPoint({ x, y }, jointTransform, true);
  const kept = jointPoint(
    { x: clamp(inLine.x, 35, lineX - 15), y: clamp(inLine.y, startY + 8, endY - 8) },
    jointTransform,
  );
  return offTheEdge(kept.x, kept.y);
}

function isInBarracks(place: Point): boolean {
  return isWithin(place, BASES[0], BARRACKS_GROUND) || isWithin(place, BASES[1], BARRACKS_GROUND);
}

function bodyRadius(type: ActorType): number {
  return type === 'vehicle' || type === 'artillery' || type === 'rocket' ? 18 : 5;
}
