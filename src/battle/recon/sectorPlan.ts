import type { Point, ScoutPlan, ScoutSlot } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { noise } from '../../rules/formations/stableNoise';
import { openGround } from '../stations/stationPlacement';

export type ReconnaissancePlan = ScoutPlan & { slots: ScoutSlot[] };

/** How far a post may lie from the corners of its sector. */
const RADIUS = 300;
const CANDIDATES = 48;

let surveyed: ReconnaissancePlan | undefined;

/** Divides the battlefield into sectors small enough for one scout each. A fresh copy at every call. */
export function reconnaissancePlan(): ReconnaissancePlan {
  surveyed ??= survey();
  return { ...surveyed, slots: surveyed.slots.map((slot) => ({ ...slot })) };
}

function survey(): ReconnaissancePlan {
  const spacing = Math.SQRT2 * RADIUS * 0.85;
  const columns = Math.ceil(WIDTH / spacing);
  const rows = Math.ceil(HEIGHT / spacing);
  const dx = WIDTH / columns;
  const dy = HEIGHT / rows;
  const slots: ScoutSlot[] = [];
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const id = `sector_${column}_${row}`;
      const center = { x: (column + 0.5) * dx, y: (row + 0.5) * dy };
      slots.push({ id, ...findPost(id, center, dx, dy), scoutId: null, needsReplacement: false });
    }
  }
  return { radius: RADIUS, columns, rows, dx, dy, count: slots.length, slots };
}

/** A place off the sector's centre, so that the posts form no grid, from which all of the sector is in sight. */
function findPost(id: string, center: Point, dx: number, dy: number): Point {
  for (let k = 0; k < CANDIDATES; k++) {
    const angle = noise(id, 140 + 2 * k) * 2 * Math.PI;
    const distance = 25 + noise(id, 141 + 2 * k) * 55;
    const x = center.x + Math.cos(angle) * distance;
    const y = center.y + Math.sin(angle) * distance;
    const post = openGround({ x, y }, 'infantry');
    // The corner furthest away decides.
    const reachX = Math.abs(post.x - center.x) + dx / 2;
    const reachY = Math.abs(post.y - center.y) + dy / 2;
    if (Math.hypot(reachX, reachY) <= RADIUS - 2) return post;
  }
  return openGround(center, 'infantry');
}
