import { MOST_ROUTE_POINTS } from '../../battle/players/checkOrder';
import type { StrokeSample } from '../../page/state/orderState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';

// All distances are pixels of the screen: a hand shakes in pixels, whatever the zoom.

/** An order to another player's battle carries no more. */
const CORNER_RADIUS = 14;
/** Squared distances. A stroke that nowhere leaves its chord by more is straight; one that does is kept exactly. */
const STRAIGHT = 1.1;
const EXACT = 0.000001;

/**
 * The route that a drawn stroke means, in world units. While it is drawn (`final` false) only its shaking is
 * taken out, and the newest point waits for its neighbour.
 */
export function smoothMarch(samples: readonly StrokeSample[], final = true): Point[] {
  if (samples.length < 2) return [];
  const calm = calmed(samples);
  if (final) return simplified(withRoundCorners(calm));
  const settled = Math.min(samples.length - 1, Math.max(2, samples.length - 2));
  return calm.slice(0, settled).map(({ world }) => world);
}

/** Moves every inner sample a little towards its neighbours. */
function calmed(samples: readonly StrokeSample[]): StrokeSample[] {
  return samples.map((sample, i) => {
    if (i === 0 || i === samples.length - 1) return sample;
    const before = samples[i - 1];
    const after = samples[i + 1];
    const weight = Math.min(0.28, 3 / Math.max(1, distance(sample, before), distance(sample, after)));
    const { x, y } = pulled(sample, before, after, weight);
    return { x, y, world: pulled(sample.world, before.world, after.world, weight) };
  });
}

function pulled(point: Point, before: Point, after: Point, weight: number): Point {
  return {
    x: point.x + weight * (before.x + after.x - 2 * point.x),
    y: point.y + weight * (before.y + after.y - 2 * point.y),
  };
}

/** A line of up to a hundred thousand points: plain numbers, or a long stroke would hold up the frame. */
interface DenseLine {
  x: number[];
  y: number[];
  worldX: number[];
  worldY: number[];
}

function withRoundCorners(samples: readonly StrokeSample[]): DenseLine {
  const line: DenseLine = { x: [], y: [], worldX: [], worldY: [] };
  const newest = samples.length - 1;
  addPoint(line, samples[0]);
  for (let i = 1; i < newest; i++) addCorner(line, samples[i - 1], samples[i], samples[i + 1]);
  addPoint(line, samples[newest]);
  return line;
}

function addPoint(line: DenseLine, { x, y, world }: StrokeSample): void {
  line.x.push(x);
  line.y.push(y);
  line.worldX.push(world.x);
  line.worldY.push(world.y);
}

/** A quadratic curve over the corner, from a point on the way to one neighbour to a point on the way to the other. */
function addCorner(line: DenseLine, before: StrokeSample, corner: StrokeSample, after: StrokeSample): void {
  const there = distance(corner, before);
  const on = distance(corner, after);
  const radius = Math.min(CORNER_RADIUS, there / 2, on / 2);
  const steps = Math.max(3, Math.ceil(2 * radius));
  for (let step = 0; step <= steps; step++) {
    const t = step / steps;
    const first = ((1 - t) * (1 - t) * radius) / (there || 1);
    const last = (t * t * radius) / (on || 1);
    line.x.push(bent(corner.x, before.x, after.x, first, last));
    line.y.push(bent(corner.y, before.y, after.y, first, last));
    line.worldX.push(bent(corner.world.x, before.world.x, after.world.x, first, last));
    line.worldY.push(bent(corner.world.y, before.world.y, after.world.y, first, last));
  }
}

function bent(corner: number, before: number, after: number, first: number, last: number): number {
  return corner + first * (before - corner) + last * (after - corner);
}

/** A piece of the line between two points that are kept, with the point between them that lies farthest off. */
interface Piece {
  from: number;
  to: number;
  farthest: number;
  squared: number;
}

/** Keeps the ends and then always the point farthest from the line through those kept so far. */
function simplified(line: DenseLine): Point[] {
  const pieces = [pieceOf(line, 0, line.x.length - 1)];
  while (pieces.length < MOST_ROUTE_POINTS - 1) {
    const worst = farthestOff(pieces);
    const { from, to, farthest, squared } = pieces[worst];
    if (squared <= (pieces.length === 1 ? STRAIGHT : EXACT)) break;
    pieces.splice(worst, 1, pieceOf(line, from, farthest), pieceOf(line, farthest, to));
  }
  return [0, ...pieces.map(({ to }) => to)].map((i) => ({ x: line.worldX[i], y: line.worldY[i] }));
}

function farthestOff(pieces: readonly Piece[]): number {
  let worst = 0;
  for (let i = 1; i < pieces.length; i++) if (pieces[i].squared > pieces[worst].squared) worst = i;
  return worst;
}

function pieceOf({ x, y }: DenseLine, from: number, to: number): Piece {
  const startX = x[from];
  const startY = y[from];
  const dx = x[to] - startX;
  const dy = y[to] - startY;
  const length = dx * dx + dy * dy || 1;
  let farthest = from;
  let most = 0;
  for (let i = from + 1; i < to; i++) {
    const offX = x[i] - startX;
    const offY = y[i] - startY;
    const share = Math.min(1, Math.max(0, (offX * dx + offY * dy) / length));
    const besideX = offX - share * dx;
    const besideY = offY - share * dy;
    const squared = besideX * besideX + besideY * besideY;
    if (squared > most) {
      most = squared;
      farthest = i;
    }
  }
  return { from, to, farthest, squared: most };
}
