export type MarkerKind = 'arrow' | 'front' | 'target' | 'probe' | 'danger';

export interface MarkerDefinition {
  readonly label: string;
  /** Name in the icon set. */
  readonly icon: string;
  /** Shortest drawn length in world units; only the kinds that are drawn from one point to another have it. */
  readonly minimum?: number;
  readonly width?: number;
  /** Stays until its owner removes it; the others are signals of two seconds. */
  readonly persistent: boolean;
  /** The most of this kind that a player may have at a time. */
  readonly limit: number;
}

export type MarkerColor =
  'red' | 'orange' | 'yellow' | 'green' | 'cyan' | 'blue' | 'purple' | 'black' | 'white';

/** A marker that a player has put on the map, in world units. */
export interface MapMarker {
  markerId: string;
  kind: MarkerKind;
  x: number;
  y: number;
  color: MarkerColor;
  /** Of a target: radians. */
  angle?: number;
  /** Of an arrow or a front: where it leads. */
  endX?: number;
  endY?: number;
}

/** In the order of the marker bar. */
export const definitions: Readonly<Record<MarkerKind, MarkerDefinition>> = frozenRows({
  arrow: { label: '进攻箭头', icon: 'move-up-right', minimum: 500, width: 360, persistent: true, limit: 6 },
  front: { label: '防线', icon: 'castle', minimum: 300, width: 80, persistent: true, limit: 6 },
  target: { label: '目标', icon: 'crosshair', persistent: true, limit: 6 },
  probe: { label: '支援', icon: 'radar', persistent: false, limit: 3 },
  danger: { label: '警惕', icon: 'triangle-alert', persistent: false, limit: 3 },
});

export const colors: Readonly<Record<MarkerColor, string>> = Object.freeze({
  red: '#dc525a',
  orange: '#e89842',
  yellow: '#e4d752',
  green: '#54ac70',
  cyan: '#46b6bf',
  blue: '#508ccc',
  purple: '#a079c5',
  black: '#16191d',
  white: '#f4f5f5',
});

/** Whether a player already has all the markers of a kind that he may have. */
export function atLimit(
  markers: Iterable<{ player?: string | null; kind: string }>,
  player: string,
  kind: string,
): boolean {
  const limit = isMarkerKind(kind) ? definitions[kind].limit : 1;
  let count = 0;
  for (const marker of markers) {
    if (marker.player === player && marker.kind === kind) count += 1;
  }
  return count >= limit;
}

/** Own keys only: a kind "constructor" would reach every player's drawing and fail there. */
export function isMarkerKind(kind: unknown): kind is MarkerKind {
  return typeof kind === 'string' && Object.hasOwn(definitions, kind);
}

export function isMarkerColor(color: unknown): color is MarkerColor {
  return typeof color === 'string' && Object.hasOwn(colors, color);
}

function frozenRows<Table extends object>(table: Table): Readonly<Table> {
  for (const row of Object.values(table)) Object.freeze(row);
  return Object.freeze(table);
}
