import { fieldsOf, listOf } from '../../rules/outsideRecord';

/** What a player keeps in the cabinets of his own room. */
export interface SpaceItem {
  id: string;
  name: string;
  /** "model", "medal", or a can of paint. */
  kind: string;
  color: string;
}

export interface SpaceCell {
  id: string;
  wall: number;
  /** The middle, in units of the room: to the right and upward. */
  x: number;
  y: number;
  width: number;
  height: number;
  color: string;
  item: string | null;
  /** A door into the game. */
  portal: typeof PORTAL | null;
  /** The back wall, seen from within the cell. */
  interior: string;
}

export interface SpaceLayout {
  walls: number;
  cells: SpaceCell[];
}

export interface SpaceRecord {
  name: string;
  layout: SpaceLayout;
  inventory: SpaceItem[];
  editable: boolean;
  /** Goes back with the next save, as it came. */
  revision: unknown;
}

export const PORTAL = 'ri-vo';
export const MOST_CELLS = 96;
/** On each wall, in rows of four from the bottom. */
export const PLACES = 12;

/** What everybody begins with. */
export const ITEMS: readonly Readonly<SpaceItem>[] = Object.freeze([
  { id: 'starter-tank', name: '小坦克', kind: 'model', color: '#739687' },
  { id: 'starter-medal', name: '启程纪念', kind: 'medal', color: '#e4c660' },
  { id: 'starter-paint', name: '天空涂装', kind: 'paint', color: '#73adc9' },
]);

const COLOR = /^#[0-9a-f]{6}$/i;
const LONGEST_TEXT = 64;
const MOST_WALLS = 24;
/** Units of the room: whatever stands farther off is out of sight, and numbers without end would stop the drawing. */
const FARTHEST = 100;

/** An empty cell at one of the wall's places. */
export function newCell(id: string, wall = 0, index = 0): SpaceCell {
  return {
    id,
    wall,
    x: -3 + (index % 4) * 2,
    y: 1 + Math.floor(index / 4) * 1.6,
    width: 1.6,
    height: 1.4,
    color: '#91aaa6',
    item: null,
    portal: null,
    interior: '#a8bac6',
  };
}

/** Makes a room of whatever its owner has sent or the service has kept. */
export function cleanLayout(value: unknown): SpaceLayout {
  const given = fieldsOf(value);
  const walls = Math.floor(numberOf(given.walls, 1, MOST_WALLS, 1));
  const cells = new Map<string, SpaceCell>();
  for (const entry of listOf(given.cells).slice(0, MOST_CELLS)) {
    const cell = cleanCell(entry, walls);
    if (cell && !cells.has(cell.id)) cells.set(cell.id, cell);
  }
  return { walls, cells: [...cells.values()] };
}

export function cleanSpace(value: unknown): SpaceRecord {
  const given = fieldsOf(value);
  return {
    name: textOf(given.name),
    layout: cleanLayout(given.layout),
    inventory: listOf(given.inventory).slice(0, MOST_CELLS).map(cleanItem),
    editable: given.editable === true,
    revision: given.revision,
  };
}

function cleanCell(value: unknown, walls: number): SpaceCell | null {
  const { id, wall, x, y, width, height, color, item, portal, interior } = fieldsOf(value);
  const usual = newCell(textOf(id));
  if (usual.id === '') return null;
  return {
    id: usual.id,
    wall: Math.floor(numberOf(wall, 0, walls - 1, 0)),
    x: numberOf(x, -FARTHEST, FARTHEST, usual.x),
    y: numberOf(y, -FARTHEST, FARTHEST, usual.y),
    width: numberOf(width, 0, FARTHEST, usual.width),
    height: numberOf(height, 0, FARTHEST, usual.height),
    color: colorOf(color, usual.color),
    item: textOf(item) || null,
    portal: portal === PORTAL ? PORTAL : null,
    interior: colorOf(interior, usual.interior),
  };
}

function cleanItem(value: unknown): SpaceItem {
  const { id, name, kind, color } = fieldsOf(value);
  return { id: textOf(id), name: textOf(name), kind: textOf(kind), color: colorOf(color, '#9aa7ad') };
}

function numberOf(value: unknown, least: number, most: number, usual: number): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return usual;
  return Math.min(most, Math.max(least, value));
}

function colorOf(value: unknown, usual: string): string {
  return typeof value === 'string' && COLOR.test(value) ? value : usual;
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value.slice(0, LONGEST_TEXT) : '';
}
