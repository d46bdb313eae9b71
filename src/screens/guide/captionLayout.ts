import type { Point } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';

export interface Rect extends Point {
  width: number;
  height: number;
}

/** A control with something to say about it. */
export interface LabelledControl {
  box: Rect;
  /** Captions keep off it. */
  solid: boolean;
}

/** Pixels between two things that do not touch. */
const GAP = 3;
const BESIDE = 4;
const EDGE = 3;
/** The clock and the way out of the guide stand at the top. */
const TOP_EDGE = 35;
const BOTTOM_EDGE = 4;

/** Rings around the control on which a caption may stand, in caption sizes. */
const RINGS = [1, 1.5, 2, 2.5, 3];
const PLACES_ON_RING = 12;

/** What it costs to cover the card or another caption, and to cover a control. */
const COVERS_TEXT = 100_000;
const COVERS_CONTROL = 10_000;

/**
 * Finds a place for a square caption beside each control, one after the other, as near to it as may be. Answers their
 * upper left corners; null for a control outside the area.
 */
export function placeCaptions(
  controls: readonly LabelledControl[],
  card: Rect,
  area: { width: number; height: number },
  size: number,
): (Point | null)[] {
  const texts = [card];
  const solid = controls.filter((control) => control.solid).map(({ box }) => box);
  return controls.map(({ box }) => {
    const centre = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
    if (centre.x < 0 || centre.y < 0 || centre.x > area.width || centre.y > area.height) return null;
    let best: Rect | null = null;
    let lowest = Number.POSITIVE_INFINITY;
    for (const candidate of candidates(box, centre, size)) {
      const place = {
        x: clamp(candidate.x, EDGE, area.width - size - EDGE),
        y: clamp(candidate.y, TOP_EDGE, area.height - size - BOTTOM_EDGE),
        width: size,
        height: size,
      };
      const score =
        COVERS_TEXT * countClashes(place, texts) +
        COVERS_CONTROL * countClashes(place, solid) +
        Math.hypot(place.x + size / 2 - centre.x, place.y + size / 2 - centre.y);
      if (score < lowest) {
        lowest = score;
        best = place;
      }
    }
    if (best) texts.push(best);
    return best;
  });
}

/** Right, left, below and above, then around. */
function candidates(box: Rect, { x, y }: Point, size: number): Point[] {
  const half = size / 2;
  const places = [
    { x: box.x + box.width + BESIDE, y: y - half },
    { x: box.x - size - BESIDE, y: y - half },
    { x: x - half, y: box.y + box.height + BESIDE },
    { x: x - half, y: box.y - size - BESIDE },
  ];
  for (const ring of RINGS) {
    for (let i = 0; i < PLACES_ON_RING; i++) {
      const angle = (i * 2 * Math.PI) / PLACES_ON_RING;
      const radius = ring * size;
      places.push({ x: x + Math.cos(angle) * radius - half, y: y + Math.sin(angle) * radius - half });
    }
  }
  return places;
}

function countClashes(a: Rect, others: readonly Rect[]): number {
  return others.filter(
    (b) =>
      a.x < b.x + b.width + GAP &&
      a.x + a.width + GAP > b.x &&
      a.y < b.y + b.height + GAP &&
      a.y + a.height + GAP > b.y,
  ).length;
}
