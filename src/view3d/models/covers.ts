import type { Appearance, PartRow, Tint } from './modelTypes';

/** What covers a part: a tile or region of the atlas, and the colour that stands for it on models without one. */
interface CoverRow {
  readonly tile: number | string;
  /** A colour, one of the look's paint (0 to 2), or all of it. */
  readonly color: string | number;
}

const ALL = 'paint';

const COVERS = {
  hull: { tile: 'hull', color: ALL },
  turret: { tile: 'turret', color: ALL },
  cloth: { tile: 10, color: ALL },
  skin: { tile: 11, color: '#b59b85' },
  hair: { tile: 'hair', color: '#302a26' },
  helmet: { tile: 12, color: ALL },
  helmetEdge: { tile: 12, color: 0 },
  strap: { tile: 12, color: 1 },
  firearm: { tile: 13, color: '#343a38' },
  tankFitting: { tile: 13, color: '#525e56' },
  fitting: { tile: 13, color: '#414b49' },
  track: { tile: 9, color: '#28312d' },
  tankGlass: { tile: 15, color: '#425f63' },
  glass: { tile: 15, color: '#56747a' },
  trim: { tile: 6, color: 1 },
  gun: { tile: 8, color: 0 },
  midSleeve: { tile: 8, color: 1 },
  breechSleeve: { tile: 8, color: 2 },
  warhead: { tile: 14, color: 1 },
} satisfies Record<string, CoverRow>;

export type Cover = keyof typeof COVERS;

/** A part of a soldier, a tank or a support vehicle. */
export type ModelPart = PartRow<Cover>;

export function atlasTile(cover: Cover): Tint {
  return COVERS[cover].tile;
}

export function coverColor(cover: Cover, { paint, hair }: Appearance): Tint {
  if (cover === 'hair' && hair) return hair;
  const { color } = COVERS[cover];
  if (typeof color === 'number') return paint[color];
  return color === ALL ? paint : color;
}
