import type {
  Actor,
  BattleState,
  Formation,
  MovementProfile,
  Placement,
  Point,
} from '../../records/battleTypes';
import type { FormationOffset } from '../../records/layoutTypes';
import { buildings, HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { slopeAt } from '../../rules/battlefield/groundHeight';
import { passable } from '../../rules/battlefield/passability';
import { nearest } from '../../rules/battlefield/pathGrid';
import { clamp } from '../../rules/clamp';
import { layout as lineLayout } from '../../rules/formations/defenseLineLayout';
import { layout } from '../../rules/formations/formationLayout';
import { pace } from '../../rules/formations/shapeOffsets';
import { activeFormations, formationMembers } from '../state/forces';

/** Stations and goals keep this distance from the edges of the map. */
export const EDGE = 35;
/** Cover within this distance of a wall is the building's, else the soldiers dig in. */
const WALL_COVER = 60;

/** A centre whose formation may have been shrunk to fit on the map. */
export type StationCenter = Point & { scale?: number };

/** The members' places in the formation's own frame, by the shape in force. */
export function formationOffsets(
  s: BattleState,
  f: Formation,
  members: readonly Actor[],
  defending: boolean,
): Map<string, FormationOffset> {
  if (f.shape !== '联排' && f.shape !== '联防') return layout(f, members, defending);
  return lineOffsets(s, f, members);
}

/** A stretch of defence line without a sector of its own: as long as one of the era's sectors would be. */
function lineOffsets(s: BattleState, f: Formation, members: readonly Actor[]): Map<string, FormationOffset> {
  const half = (HEIGHT - 120) / Math.max(1, activeFormations(s, f.era).length) / 2;
  const stretch = { id: f.id, index: 0, lineX: 0, startY: -half, endY: half, centerY: 0 };
  const size = f.pocketScale || 1;
  const offsets = new Map<string, FormationOffset>();
  for (const [id, { x, y, role, facing }] of lineLayout(stretch, members).slots) {
    offsets.set(id, { x: x * size, y: y * size, role, sector: facing, pace: pace(id) });
  }
  return offsets;
}

/** Moves a shield off the edges of the map, and shrinks one that is larger than the map. */
export function fitShield(
  center: Point,
  heading: number,
  offsets: Iterable<FormationOffset>,
): Point & { scale: number } {
  const ahead = Math.cos(heading);
  const aside = Math.sin(heading);
  let left = 0;
  let right = 0;
  let top = 0;
  let bottom = 0;
  for (const offset of offsets) {
    const x = offset.x * ahead - offset.y * aside;
    const y = offset.x * aside + offset.y * ahead;
    if (x < left) left = x;
    else if (x > right) right = x;
    if (y < top) top = y;
    else if (y > bottom) bottom = y;
  }
  const scale = Math.min(1, (WIDTH - 2 * EDGE) / (right - left), (HEIGHT - 2 * EDGE) / (bottom - top));
  return {
    x: clamp(center.x, EDGE - left * scale, WIDTH - EDGE - right * scale),
    y: clamp(center.y, EDGE - top * scale, HEIGHT - EDGE - bottom * scale),
    scale,
  };
}

/** The point of the map that belongs to a place in the formation's frame. */
export function formationPoint(center: StationCenter, offset: Point, heading: number): Point {
  const scale = center.scale ?? 1;
  const ahead = Math.cos(heading);
  const aside = Math.sin(heading);
  return offTheEdge(
    center.x + (offset.x * ahead - offset.y * aside) * scale,
    center.y + (offset.x * aside + offset.y * ahead) * scale,
  );
}

/** The reverse of `formationPoint`: a point of the map as seen from a formation that stands at `frame`. */
export function inFrame(frame: Placement, point: Point): Point {
  const dx = point.x - frame.x;
  const dy = point.y - frame.y;
  const ahead = Math.cos(frame.heading);
  const aside = Math.sin(frame.heading);
  return { x: dx * ahead + dy * aside, y: -dx * aside + dy * ahead };
}

export function offTheEdge(x: number, y: number): Point {
  return { x: clamp(x, EDGE, WIDTH - EDGE), y: clamp(y, EDGE, HEIGHT - EDGE) };
}

/** Where an order to this point puts the centre of a formation. */
export function commandCenter(point: Point): Point {
  return openGround(offTheEdge(point.x, point.y));
}

/** Where somebody can go who is sent to a point; a formation goes where its vehicles can. */
export function openGround(point: Point, type: MovementProfile = 'vehicle'): Point {
  const { x, y } = nearest(point, type);
  return { x, y };
}

/** The best cover within 48 of a point: close to a wall, on level ground, and not far away. */
export function coverPosition(
  point: Point,
  navigationProfile: MovementProfile,
): Point & { score: number; natural: boolean } {
  const best = { x: point.x, y: point.y, score: Number.POSITIVE_INFINITY, natural: false };
  tryCover(best, point.x, point.y, 0, navigationProfile);
  for (let reach = 24; reach <= 48; reach += 24) {
    for (let turn = 0; turn < 8; turn++) {
      const angle = (turn * Math.PI) / 4;
      const x = point.x + Math.cos(angle) * reach;
      tryCover(best, x, point.y + Math.sin(angle) * reach, reach, navigationProfile);
    }
  }
  return best;
}

function tryCover(
  best: Point & { score: number; natural: boolean },
  x: number,
  y: number,
  reach: number,
  type: MovementProfile,
): void {
  const wall = distanceToWall(x, y);
  const level = Math.min(120, wall) + reach * 0.65;
  // A slope only adds to the score, so ground that has lost already needn't be measured.
  if (level >= best.score || !passable(x, y, type)) return;
  const score = level + slopeAt(x, y) * 30;
  if (score >= best.score) return;
  best.x = x;
  best.y = y;
  best.score = score;
  best.natural = wall < WALL_COVER;
}

function distanceToWall(x: number, y: number): number {
  let best = Number.POSITIVE_INFINITY;
  for (const building of buildings) {
    const dx = Math.max(building.x - x, 0, x - building.x - building.w);
    const dy = Math.max(building.y - y, 0, y - building.y - building.h);
    best = Math.min(best, dx * dx + dy * dy);
  }
  return Math.sqrt(best);
}

/** Where the members stand now, in the frame of their last stations: what the shape "保持" repeats. */
export function presentArrangement(s: BattleState, f: Formation): Record<string, FormationOffset> {
  const { stationOrigin } = f;
  return Object.fromEntries(layout({ shape: '保持', stationOrigin }, formationMembers(s, f), false));
}
