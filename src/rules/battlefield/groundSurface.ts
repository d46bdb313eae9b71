/*
 * Scatters elliptical patches round cluster centres and answers which kind of ground lies at a
 * point. Patches and buckets are worked out once, when the module loads; a lookup then tests only
 * the patches of the one square that holds the point. Where patches overlap their order decides,
 * so filtering and bucketing both keep it.
 */
import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from './battlefieldLayout';
import { inside } from './battlefieldOutline';
import { sineNoise } from './sineNoise';

export type SurfaceKind = 'dry' | 'wet' | 'stone' | 'water';

/** An axis-aligned ellipse of one kind of ground. */
export interface SurfacePatch extends Point {
  kind: SurfaceKind;
  rx: number;
  ry: number;
  /**
   * The patch's index before the filter, so the numbers may skip where a patch was dropped.
   */
  seed: number;
}

const CLUSTERS = 19;
const PATCHES = 145;
const CLUSTER_KINDS: readonly SurfaceKind[] = ['dry', 'wet', 'stone', 'dry', 'water', 'wet'];
const BUCKET = 200;

export const surfacePatches: readonly Readonly<SurfacePatch>[] = scatterPatches();
/**
 * Has to come after `surfacePatches`, which `bucketPatches` reads while the module loads.
 */
const buckets = bucketPatches();

export function surfaceAt(x: number, y: number): SurfaceKind {
  const patches = buckets.get(bucketKey(Math.floor(x / BUCKET), Math.floor(y / BUCKET)));
  if (!patches) return 'dry';
  // The last patch lies on top.
  for (let i = patches.length - 1; i >= 0; i--) {
    const patch = patches[i];
    const u = (x - patch.x) / patch.rx;
    const v = (y - patch.y) / patch.ry;
    if (u * u + v * v < 1) return patch.kind;
  }
  return 'dry';
}

function scatterPatches(): SurfacePatch[] {
  const clusters = Array.from({ length: CLUSTERS }, (_, i) => ({
    x: 250 + sineNoise(i + 1) * (WIDTH - 500),
    y: 350 + sineNoise(i + 90) * (HEIGHT - 700),
    kind: CLUSTER_KINDS[i % CLUSTER_KINDS.length],
  }));
  const patches = Array.from({ length: PATCHES }, (_, i): SurfacePatch => {
    const cluster = clusters[i % CLUSTERS];
    // A noise of 0.5 gives 0.25 + 0.25 * 2.8 = 0.95, so a half-width of 123.5, or 61.75 for water.
    const size = 0.25 + sineNoise(i + 220) ** 2 * 2.8;
    const water = cluster.kind === 'water';
    return {
      kind: cluster.kind,
      x: cluster.x + (sineNoise(i + 430) - 0.5) * 600,
      y: cluster.y + (sineNoise(i + 780) - 0.5) * 400,
      rx: (water ? 65 : 130) * size,
      ry: (water ? 34 : 75) * size,
      seed: i,
    };
  });
  return patches.filter((patch) => inside(patch.x, patch.y));
}

function bucketPatches(): Map<number, SurfacePatch[]> {
  const filled = new Map<number, SurfacePatch[]>();
  for (const patch of surfacePatches) {
    // A patch goes into every bucket that its bounding box touches: x 390 with rx 30 spans 360 to
    // 420, columns 1 and 2. The box may touch a bucket that the ellipse misses; `surfaceAt` tests
    // the ellipse itself.
    const right = Math.floor((patch.x + patch.rx) / BUCKET);
    const bottom = Math.floor((patch.y + patch.ry) / BUCKET);
    for (let column = Math.floor((patch.x - patch.rx) / BUCKET); column <= right; column++) {
      for (let row = Math.floor((patch.y - patch.ry) / BUCKET); row <= bottom; row++) {
        const key = bucketKey(column, row);
        const bucket = filled.get(key);
        if (bucket) bucket.push(patch);
        else filled.set(key, [patch]);
      }
    }
  }
  return filled;
}

function bucketKey(column: number, row: number): number {
  // Keys stay distinct while the rows in use span fewer than 4096; row -1 is fine, too.
  return column * 4096 + row;
}
