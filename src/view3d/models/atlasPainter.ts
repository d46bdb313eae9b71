/*
 * Paints a canvas of sixteen tiles, four to a row, from the colours, pattern, era, faction and
 * hair of a look. Each tile gets its base colour first, then camouflage where it applies, grain,
 * dust and treads on top. A tile's index is the number by which parts ask for it, so the order of
 * the rows is fixed. One random generator serves all tiles in turn, so an extra draw in one shifts
 * the marks on those after it.
 */
import { seededRandom } from '../../rules/seededRandom';
import { ATLAS_SIZE, GLASS_TILE, HAIR_PATCH, SKIN_TILE, TILE_SIZE } from './atlasMapping';
import type { Appearance, Paint } from './modelTypes';

type Context = CanvasRenderingContext2D;
type Random = () => number;

interface Tile {
  readonly label: string;
  /** One of the look's colours, or a colour of its own. */
  readonly base: 0 | 1 | string;
  /** Carries the pattern of the paint. */
  readonly camouflaged?: boolean;
  readonly dustless?: boolean;
}

// biome-ignore format: one tile a row
const ATLAS: readonly Tile[] = [
  { label: '车体左侧', base: 0, camouflaged: true },
  { label: '车体右侧', base: 0, camouflaged: true },
  { label: '车体顶部', base: 0, camouflaged: true },
  { label: '车体底部', base: 0, camouflaged: true },
  { label: '车体正面', base: 0, camouflaged: true },
  { label: '车体后面', base: 0, camouflaged: true },
  { label: '炮塔侧面', base: 0, camouflaged: true },
  { label: '炮塔顶部', base: 0, camouflaged: true },
  { label: '炮管', base: 0 },
  { label: '履带 / 轮胎', base: '#282b28' },
  { label: '服装 / 背包', base: 0, camouflaged: true },
  { label: '皮肤', base: '#b59b85', dustless: true },
  { label: '头盔', base: 1, camouflaged: true },
  { label: '枪械 / 金属', base: '#3c4140' },
  { label: '机器外壳', base: 0, camouflaged: true },
  { label: '玻璃 / 光学', base: '#536c71', dustless: true },
];
const TRACK_TILE = 9;
const LIT_GLASS = '#49bcff';

export const TILES: readonly string[] = ATLAS.map(({ label }) => label);

/** Everything that the painting of an atlas follows from: looks that share this text share their atlas. */
export function atlasKey({ faction, era, paint, pattern }: Appearance): string {
  // Hair is painted too but left out here: it follows from the faction, which is in the text. Role
  // and accessory change nothing in the atlas, so a tank and a soldier in the same paint share
  // one.
  return `${faction}-${era}-${paint.join('')}-${pattern}`;
}

/** Paints the sixteen tiles that all models of a look take their surfaces from. `guide`: with numbers and labels. */
export function atlas(look: Appearance, guide = false): HTMLCanvasElement {
  const context = squareCanvas(ATLAS_SIZE);
  const random = seededRandom(731);
  for (const [index, tile] of ATLAS.entries()) {
    const x = TILE_SIZE * (index % 4);
    const y = TILE_SIZE * Math.floor(index / 4);
    // The restore below undoes the clip. Without it the next tile would be cut away entirely,
    // since a new clip can only narrow the old one.
    context.save();
    context.translate(x, y);
    context.beginPath();
    context.rect(0, 0, TILE_SIZE, TILE_SIZE);
    context.clip();
    context.fillStyle = baseColor(index, tile, look);
    context.fillRect(0, 0, TILE_SIZE, TILE_SIZE);
    if (tile.camouflaged && look.pattern !== 'solid') paintCamouflage(context, look, random);
    paintGrain(context, random);
    if (!tile.dustless) paintDust(context);
    if (index === TRACK_TILE) paintTreads(context);
    context.restore();
    if (index === SKIN_TILE) {
      // Comes after the restore, so it counts from the corner of the atlas: tile 11 starts at
      // (768, 512) and the patch at (968, 712). Lying over grain and dust, it stays one plain
      // colour.
      context.fillStyle = look.hair || '#302a26';
      context.fillRect(x + HAIR_PATCH.at, y + HAIR_PATCH.at, HAIR_PATCH.size, HAIR_PATCH.size);
    }
    if (guide) writeLabel(context, `${index} ${tile.label}`, x, y);
  }
  return context.canvas;
}

export function squareCanvas(size: number): Context {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = size;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Models need a 2D canvas');
  return context;
}

function baseColor(index: number, { base }: Tile, { faction, paint }: Appearance): string {
  // This choice rests on the faction, so the faction has to be part of the atlas key.
  if (index === GLASS_TILE && faction === 'europe') return LIT_GLASS;
  return typeof base === 'number' ? paint[base] : base;
}

function paintCamouflage(context: Context, { paint, pattern, era }: Appearance, random: Random): void {
  // Blotches of 1970 let more of the base show through. The alpha is set back below, or grain and
  // dust would fade as well.
  context.globalAlpha = era === '1970' ? 0.28 : 0.72;
  for (let blotch = 0; blotch < 5; blotch++) {
    context.fillStyle = blotchColor(paint, blotch);
    const x = TILE_SIZE * random();
    const y = TILE_SIZE * random();
    // Only blobs use the radius, but it is drawn for each pattern, which keeps the count at three
    // random numbers a blotch.
    const radius = 35 + 68 * random();
    if (pattern === 'digital') context.fillRect(snapped(x, 16), snapped(y, 16), 64, 32);
    else if (pattern === 'stripe') paintBar(context, x, y, 320, 24);
    else paintBlob(context, x, y, radius);
  }
  context.globalAlpha = 1;
}

export function blotchColor(paint: Paint, blotch: number): string {
  // Of five blotches, 0, 2 and 4 take the second colour of the paint, 1 and 3 the third.
  return paint[blotch % 2 === 0 ? 1 : 2];
}

export function snapped(value: number, grid: number): number {
  // Rounds down: 37 on a grid of 16 gives 32.
  return Math.floor(value / grid) * grid;
}

/** Slanting, around its centre. */
export function paintBar(context: Context, x: number, y: number, length: number, width: number): void {
  context.save();
  context.translate(x, y);
  context.rotate(-0.6);
  context.fillRect(-length / 2, -width / 2, length, width);
  context.restore();
}

function paintBlob(context: Context, x: number, y: number, r: number): void {
  context.beginPath();
  context.moveTo(x - r, y);
  context.bezierCurveTo(x - 0.8 * r, y - r, x + 0.35 * r, y - 0.6 * r, x + r, y - 0.2 * r);
  context.bezierCurveTo(x + 0.8 * r, y + 0.85 * r, x - 0.3 * r, y + 0.45 * r, x - r, y);
  context.fill();
}

function paintGrain(context: Context, random: Random): void {
  for (let speck = 0; speck < 360; speck++) {
    // One speck in three is light, 120 of the 360.
    context.fillStyle = speck % 3 === 0 ? 'rgba(218, 210, 189, 0.1)' : 'rgba(18, 22, 20, 0.08)';
    const x = TILE_SIZE * random();
    const y = TILE_SIZE * random();
    const width = 1 + 3 * random();
    context.fillRect(x, y, width, 1 + 2 * random());
  }
}

function paintDust(context: Context): void {
  // Runs from clear at the top of the tile to 0.22 at the bottom. On upright faces the mapping
  // puts the lower end of a part there, so hulls grow dustier towards the ground.
  const dust = context.createLinearGradient(0, 0, 0, TILE_SIZE);
  dust.addColorStop(0, 'rgba(168, 156, 125, 0)');
  dust.addColorStop(0.6, 'rgba(168, 156, 125, 0.02)');
  dust.addColorStop(1, 'rgba(122, 113, 91, 0.22)');
  context.fillStyle = dust;
  context.fillRect(0, 0, TILE_SIZE, TILE_SIZE);
}

function paintTreads(context: Context): void {
  context.fillStyle = 'rgba(148, 148, 132, 0.25)';
  // Sixteen lines, each 2 pixels wide.
  for (let x = 0; x < TILE_SIZE; x += 16) context.fillRect(x, 0, 2, TILE_SIZE);
}

function writeLabel(context: Context, label: string, x: number, y: number): void {
  context.font = '24px sans-serif';
  context.fillStyle = '#ffffff';
  context.fillText(label, x + 12, y + 32);
}
