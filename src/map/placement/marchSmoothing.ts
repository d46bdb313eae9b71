import { squaredDistanceToSegment } from '../../battle/motion/barracksGround';
import type { Point } from '../../battle/state/battleTypes';
import type { StrokeSample } from '../orders/orderState';

// All distances are pixels of the screen: a hand shakes in pixels, whatever the zoom.

/** An order to another player's battle carries no more. */
const MOST_POINTS = 64;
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
  const line = final
    ? simplified(withRoundCorners(calm))
    : calm.slice(0, Math.min(samples.length - 1, Math.max(2, samples.length - 2)));
  return line.map(({ world }) => world);
}

/** Moves every inner sample a little towards its neighbours. */
function calmed(samples: readonly StrokeSample[]): StrokeSample[] {
  return samples.map((sample, i) => {
    if (i === 0 || i === samples.length - 1) return sample;
    const before = samples[i - 1];
    const after = samples[i + 1];
    const weight = Math.min(0.28, 3 / Math.max(1, distance(sample, before), distance(sample, after)));
    const { world } = sample;
    return {
      ...pulled(sample, before, after, weight),
      world: pulled(world, before.world, after.world, weight),
    };
  });
}

function pulled(point: Point, before: Point, after: Point, weight: number): Point {
  return {
    x: point.x + weight * (before.x + after.x - 2 * point.x),
    y: point.y + weight * (before.y + after.y - 2 * point.y),
  };
}

function withRoundCorners(line: readonly StrokeSample[]): StrokeSample[] {
  const dense = [line[0]];
  for (let i = 1; i < line.length - 1; i++) addCorner(dense, line[i - 1], line[i], line[i + 1]);
  dense.push(line[line.length - 1]);
  return dense;
}

function addCorner(
  dense: StrokeSample[],
  before: StrokeSample,
  corner: StrokeSample,
  after: StrokeSample,
): void {
  const there = distance(corner, before);
  const on = distance(corner, after);
  const radius = Math.min(CORNER_RADIUS, there / 2, on / 2);
  const shareBefore = radius / (there || 1);
  const shareAfter = radius / (on || 1);
  const steps = Math.max(3, Math.ceil(2 * radius));
  for (let step = 0; step <= steps; step++) {
    const t = step / steps;
    dense.push({
      ...onCurve(corner, before, after, shareBefore, shareAfter, t),
      world: onCurve(corner.world, before.world, after.world, shareBefore, shareAfter, t),
    });
  }
}

/** A quadratic curve over the corner, from a share of the way to one neighbour to a share of the way to the other. */
function onCurve(
  corner: Point,
  before: Point,
  after: Point,
  shareBefore: number,
  shareAfter: number,
  t: number,
): Point {
  const first = (1 - t) * (1 - t) * shareBefore;
  const last = t * t * shareAfter;
  return {
    x: corner.x + first * (before.x - corner.x) + last * (after.x - corner.x),
    y: corner.y + first * (before.y - corner.y) + last * (after.y - corner.y),
  };
}

/** A piece of the line between two points that are kept, with the point between them that lies farthest off. */
interface Piece {
  from: number;
  to: number;
  farthest: number;
  squared: number;
}

/** Keeps the ends and then always the point farthest from the line through those kept so far. */
function simplified(line: readonly StrokeSample[]): StrokeSample[] {
  const pieces = [pieceOf(line, 0, line.length - 1)];
  while (pieces.length < MOST_POINTS - 1) {
    const worst = farthestOff(pieces);
    const { from, to, farthest, squared } = pieces[worst];
    if (squared <= (pieces.length === 1 ? STRAIGHT : EXACT)) break;
    pieces.splice(worst, 1, pieceOf(line, from, farthest), pieceOf(line, farthest, to));
  }
  return [line[0], ...pieces.map(({ to }) => line[to])];
}

function farthestOff(pieces: readonly Piece[]): number {
  let worst = 0;
  for (let i = 1; i < pieces.length; i++) if (pieces[i].squared > pieces[worst].squared) worst = i;
  return worst;
}

function pieceOf(line: readonly StrokeSample[], from: number, to: number): Piece {
  const piece = { from, to, farthest: from, squared: 0 };
  for (let i = from + 1; i < to; i++) {
    const squared = squaredDistanceToSegment(line[i], line[from], line[to]);
    if (squared > piece.squared) Object.assign(piece, { farthest: i, squared });
  }
  return piece;
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}
