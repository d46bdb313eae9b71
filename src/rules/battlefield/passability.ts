/*
 * Decides whether a point or a straight way is open to a type of movement, by outline, building
 * margins and slope. Cheap answers come first, and only a way that they leave undecided is walked
 * point by point through `passable`.
 */
import type { Point } from '../../records/battleTypes';
import type { MovementType } from '../../records/navigatorTypes';
import { HEIGHT, WIDTH } from './battlefieldLayout';
import { inside } from './battlefieldOutline';
import { besideBuilding, segmentMeetsBuilding } from './buildingMargins';
import { slopeAt } from './groundHeight';
import { certifiedSlope } from './slopeBound';

export function passable(x: number, y: number, type: MovementType = 'vehicle'): boolean {
  if (!inside(x, y)) return false;
  if (type === 'ghost') return true;
  if (besideBuilding(x, y)) return false;
  const limit = slopeLimit(type);
  // At about 0.4461 the certified slope is under both limits, so no slope is measured as long as
  // that holds.
  return certifiedSlope < limit || slopeAt(x, y) < limit;
}

/** A ghost only has to start and end inside the outline. */
export function segmentPassable(a: Point, b: Point, type: MovementType = 'vehicle'): boolean {
  if (type === 'ghost') return inside(a.x, a.y) && inside(b.x, b.y);
  if (segmentMeetsBuilding(a, b)) return false;
  // This shortcut knows nothing of buildings, so they must have been ruled out before it.
  if (wellInside(a) && wellInside(b) && certifiedSlope < slopeLimit(type)) return true;
  return everyStepPassable(a, b, type);
}

function everyStepPassable(a: Point, b: Point, type: MovementType): boolean {
  const dx = b.x - a.x;
  const dy = b.y - a.y;
  // A way of 200 units gets 50 steps and 51 tested points; one of no length still gets one step,
  // which keeps the divisions below from 0 / 0.
  const steps = Math.max(1, Math.ceil(Math.sqrt(dx * dx + dy * dy) / 4));
  // With a NaN count the loop would not run at all and the way would pass.
  if (!Number.isFinite(steps)) return false;
  for (let i = 0; i <= steps; i++) {
    if (!passable(a.x + (dx * i) / steps, a.y + (dy * i) / steps, type)) return false;
  }
  return true;
}

/** The outline never comes near a segment between two such points. */
function wellInside(point: Point): boolean {
  return point.x >= 120 && point.x <= WIDTH - 120 && point.y >= 300 && point.y <= HEIGHT - 300;
}

function slopeLimit(type: MovementType): number {
  return type === 'infantry' ? 0.78 : 0.48;
}
