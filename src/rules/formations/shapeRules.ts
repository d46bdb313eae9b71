import type { FormationInput, FormationMember, FormationOffset } from '../../records/layoutTypes';
import { GOLDEN_ANGLE } from '../bearings';
import type { Band } from './shapeCatalogue';

/** What the rule of a shape knows of the member that it places, and of the formation around it. */
export interface Place {
  f: FormationInput;
  total: number;
  /** 1 up to sixty members, growing with the root of their number. */
  scale: number;
  bandTotals: number[];
  infantryTotal: number;
  columnLength: number;
  centerX: number;
  centerY: number;

  member: FormationMember;
  index: number;
  onFoot: boolean;
  /** Index among the infantry, or among all others. */
  armIndex: number;
  band: Band;
  /** Index within the band. */
  rank: number;
  /** Length of the column ahead of the member. */
  station: number;
  /** Two stable values of the member's own in [0, 1), and the jitter made of them. */
  a: number;
  n: number;
  jitterX: number;
  jitterY: number;
}

/** Writes position and sector, and the role where it isn't the band's own. */
export type ShapeRule = (o: FormationOffset, p: Place) => void;

export function shapeRule(shape: string, defending: boolean): ShapeRule {
  const always = ALWAYS.get(shape);
  if (always) return always;
  return defending ? (DEFENDING.get(shape) ?? bandRing) : (MARCHING.get(shape) ?? marchingBlock);
}

/** Shapes that look the same on the march and in defence. */
const ALWAYS = new Map<string, ShapeRule>([
  ['保持', keepPlaces],
  ['列队', column],
  ['强盾', shield],
  ['尖刺', spike],
  ['口袋', pocket],
  ['运动', ellipse],
]);

const MARCHING = new Map<string, ShapeRule>([
  ['单列', marchingFile],
  ['分散', marchingCloud],
]);

const DEFENDING = new Map<string, ShapeRule>([
  ['分散', strongpoints],
  ['并行', bandLines],
  ['联排', bandLines],
  ['单列', threeNodes],
]);

function keepPlaces(o: FormationOffset, p: Place): void {
  const { heldOffsets, stationOrigin } = p.f;
  const { id, x, y } = p.member;
  const held = heldOffsets && Object.hasOwn(heldOffsets, id) ? heldOffsets[id] : undefined;
  const heading = stationOrigin?.heading ?? 0;
  const dx = x - p.centerX;
  const dy = y - p.centerY;
  o.x = held?.x ?? dx * Math.cos(heading) + dy * Math.sin(heading);
  o.y = held?.y ?? -dx * Math.sin(heading) + dy * Math.cos(heading);
}

function column(o: FormationOffset, p: Place): void {
  o.x = p.columnLength / 2 - p.station;
  o.y = p.jitterY * 0.15;
}

function shield(o: FormationOffset, p: Place): void {
  if (p.onFoot) {
    const angle = (2 * Math.PI * p.armIndex) / Math.max(1, p.infantryTotal);
    o.x = Math.cos(angle) * 110 * p.scale + p.jitterX;
    o.y = Math.sin(angle) * 185 * p.scale + p.jitterY;
    return;
  }
  const columns = Math.ceil((p.total - p.infantryTotal) / 2);
  o.x = p.armIndex < columns ? 48 : -20;
  o.y = ((p.armIndex % columns) - (columns - 1) / 2) * 45 + p.jitterY * 0.3;
}

function spike(o: FormationOffset, p: Place): void {
  const tier = Math.floor(Math.sqrt(p.index));
  const wing = tier * 28 + p.n * 12;
  o.x = (3 - tier) * 30 + p.jitterX;
  o.y = p.index % 2 ? wing : -wing;
}

function pocket(o: FormationOffset, p: Place): void {
  const angle = Math.PI / 2 + (p.index / Math.max(1, p.total - 1)) * Math.PI;
  o.x = Math.cos(angle) * 155 * p.scale + p.jitterX;
  o.y = Math.sin(angle) * 245 * p.scale + p.jitterY;
  o.sector = -Math.sign(o.y) * 0.35;
}

function ellipse(o: FormationOffset, p: Place): void {
  const angle = p.index * GOLDEN_ANGLE;
  const reach = Math.sqrt((p.index + 0.5) / p.total);
  o.x = Math.cos(angle) * reach * 190 * p.scale;
  o.y = Math.sin(angle) * reach * 260 * p.scale;
}

function marchingFile(o: FormationOffset, p: Place): void {
  o.role = 'march';
  o.x = -p.index * Math.min(12, (480 * p.scale) / p.total);
  o.y = (p.a - 0.5) * 34;
}

function marchingCloud(o: FormationOffset, p: Place): void {
  const angle = p.index * GOLDEN_ANGLE;
  const reach = Math.sqrt((p.index + 0.5) / p.total);
  o.role = 'march';
  o.x = Math.cos(angle) * reach * 250 * p.scale + p.jitterX;
  o.y = Math.sin(angle) * reach * 350 * p.scale + p.jitterY;
}

function marchingBlock(o: FormationOffset, p: Place): void {
  const columns = Math.max(5, Math.ceil(Math.sqrt(p.total) * 1.5));
  const row = Math.floor(p.index / columns);
  o.role = 'march';
  o.x = (2 - row) * 23 + (p.a - 0.5) * 38;
  o.y = ((p.index % columns) - (columns - 1) / 2) * 24 + (p.n - 0.5) * 19;
}

const STRONGPOINT_X = [10, -20, 25, -20, 10];
const STRONGPOINT_BAND_X = [55, 10, -30, -85];
const STRONGPOINT_SECTOR = [-0.22, -0.22, 0, 0.22, 0.22];

/** Five staggered strongpoints side by side, each with all bands in depth. */
function strongpoints(o: FormationOffset, p: Place): void {
  const cell = p.rank % 5;
  const depth = Math.floor(p.rank / 5);
  const front = (STRONGPOINT_X[cell] + STRONGPOINT_BAND_X[p.band]) * p.scale;
  o.x = (front - (depth % 3) * 15 + p.jitterX) * 1.5;
  o.y = ((cell - 2) * 73 * p.scale + (Math.floor(depth / 3) - 0.5) * 18 + p.jitterY) * 1.45;
  o.sector = STRONGPOINT_SECTOR[cell];
}

const LINE_BAND_X = [70, 28, -30, -95];

/** A line for each band, one behind the other. */
function bandLines(o: FormationOffset, p: Place): void {
  const width = p.member.type === 'vehicle' ? 38 : 15;
  const columns = Math.max(3, Math.floor((340 * p.scale) / width));
  const inRow = Math.min(columns, p.bandTotals[p.band]);
  const stagger = p.band === 1 || p.band === 3 ? 8 : 0;
  o.x = LINE_BAND_X[p.band] * p.scale - Math.floor(p.rank / columns) * 18 + p.jitterX * 0.5;
  o.y = ((p.rank % columns) - (inRow - 1) / 2) * width + stagger + p.jitterY * 0.5;
  o.sector = Math.abs(o.y) > 120 * p.scale ? Math.sign(o.y) * 0.2 : 0;
}

/** Three groups one behind the other on a narrow front. */
function threeNodes(o: FormationOffset, p: Place): void {
  const node = Math.min(2, Math.floor((p.index / p.total) * 3));
  const local = p.index % Math.ceil(p.total / 3);
  const columns = Math.max(3, Math.ceil(Math.sqrt(p.total / 3)));
  o.x = (125 - node * 115) * p.scale - Math.floor(local / columns) * 15 + p.jitterX * 0.5;
  o.y = ((local % columns) - (columns - 1) / 2) * 17 + p.jitterY * 0.5;
  if (node > 0) o.sector = o.y < 0 ? -0.42 : 0.42;
}

/** Armour on both wings in front, guard and flanks on arcs round the rear, the reserve behind them. */
function bandRing(o: FormationOffset, p: Place): void {
  const { rank, scale } = p;
  const bandTotal = p.bandTotals[p.band];
  if (p.band === 0) {
    const side = rank % 2 ? 1 : -1;
    o.x = 75 * scale + p.jitterX;
    o.y = side * (135 * scale + Math.floor(rank / 2) * 25);
    o.sector = -side * 0.4;
  } else if (p.band === 3) {
    o.x = -115 * scale + p.jitterX;
    o.y = (rank - (bandTotal - 1) / 2) * 13 + p.jitterY;
  } else {
    const angle = Math.PI / 3 + ((rank + 0.5) / Math.max(1, bandTotal)) * ((4 * Math.PI) / 3);
    o.x = Math.cos(angle) * (p.band === 2 ? 135 : 100) * scale + p.jitterX;
    o.y = Math.sin(angle) * (p.band === 2 ? 170 : 130) * scale + p.jitterY;
    o.sector = -Math.sign(o.y) * 0.4;
  }
}
