import type { Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from './battlefieldLayout';
import { inside, verticalBoundsAt } from './battlefieldOutline';
import { get, type ThemeId } from './mapThemes';
import { passable } from './passability';
import { sineNoise } from './sineNoise';

/** One thing that stands on the map. */
export interface ThemeProp extends Point {
  kind: PropKind;
  /** Nothing else stands closer than this. */
  radius: number;
  scale: number;
  angle: number;
  /** The number it was drawn from, for details of its looks. */
  seed: number;
}

/** What stands on the map of each theme, in turn, and how many places are tried. */
const THEME_PROPS = {
  oasis: { tries: 160, kinds: ['palm', 'palm', 'reed', 'sandstone'] },
  dunes: { tries: 160, kinds: ['sandstone', 'cactus', 'sandstone', 'dryplant'] },
  snow: { tries: 160, kinds: ['pine', 'pine', 'ice', 'snowrock'] },
  mud: { tries: 300, kinds: ['maple', 'maple', 'maple', 'mangrove', 'maple', 'reed'] },
  crystal: { tries: 220, kinds: ['crystal'] },
  dream: {
    tries: 160,
    kinds: ['cake', 'cream', 'candy', 'flower', 'lollipop', 'flower', 'gate', 'rainbow'],
  },
  neon: { tries: 190, kinds: ['cityBlock', 'neonTower', 'billboard', 'cityBlock'] },
  warzone: { tries: 190, kinds: ['rubble', 'ruinedWall', 'burntFrame', 'sandstone'] },
} as const satisfies Record<ThemeId, { tries: number; kinds: readonly string[] }>;

export type PropKind = (typeof THEME_PROPS)[ThemeId]['kinds'][number];

/** So many props line the top and the bottom edge; the others stand in clusters. */
const EDGE_PROPS = 108;
/** Centres of the clusters, in parts of the battlefield's width and height. */
const CLUSTERS = [
  [0.23, 0.36],
  [0.24, 0.64],
  [0.49, 0.32],
  [0.54, 0.68],
  [0.77, 0.32],
  [0.79, 0.64],
] as const;
const RESERVED_CLEARANCE = 145;

/** The props of a theme, the same on every device; none stands near the reserved points. */
export function props(id: string, reserved: readonly Point[] = []): ThemeProp[] {
  const theme = get(id);
  const { tries, kinds } = THEME_PROPS[theme.id];
  const placed: ThemeProp[] = [];
  for (let i = 0; i < tries; i++) {
    const seed = i + theme.seed;
    const { x, y } = i < EDGE_PROPS ? placeAtEdge(i, seed) : placeInCluster(i, seed);
    const kind: PropKind = kinds[i % kinds.length];
    const radius = kind === 'gate' || kind === 'rainbow' ? 95 : 44;
    if (!hasRoom(x, y, radius, reserved, placed)) continue;
    const size = sineNoise(seed + 700);
    const scale = theme.id === 'crystal' ? 0.5 + size ** 2 * 1.4 : 0.75 + size * 0.55;
    placed.push({ x, y, kind, radius, scale, angle: sineNoise(seed + 900) * 2 * Math.PI, seed });
  }
  return placed;
}

function placeAtEdge(i: number, seed: number): Point {
  const x = 180 + sineNoise(seed) * (WIDTH - 360);
  const { top, bottom } = verticalBoundsAt(x);
  const inset = 65 + sineNoise(seed + 500) * 180;
  return { x, y: i % 2 === 1 ? top + inset : bottom - inset };
}

function placeInCluster(i: number, seed: number): Point {
  const [across, down] = CLUSTERS[i % CLUSTERS.length];
  return {
    x: WIDTH * across + (sineNoise(seed) - 0.5) * 350,
    y: HEIGHT * down + (sineNoise(seed + 500) - 0.5) * 180,
  };
}

function hasRoom(
  x: number,
  y: number,
  radius: number,
  reserved: readonly Point[],
  placed: readonly ThemeProp[],
): boolean {
  return (
    passable(x, y, 'vehicle') &&
    inside(x - radius, y) &&
    inside(x + radius, y) &&
    inside(x, y - radius) &&
    inside(x, y + radius) &&
    reserved.every((site) => Math.hypot(site.x - x, site.y - y) >= radius + RESERVED_CLEARANCE) &&
    placed.every((prop) => Math.hypot(prop.x - x, prop.y - y) >= radius + prop.radius)
  );
}
