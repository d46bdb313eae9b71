import { Color, type Vector3 } from 'three';
import { type Batch, growBatch } from './instancedBatch';

/**
 * The part that is written next, in map coordinates. Thousands are written in each frame, so all share this one
 * record: a call that hands over a dozen numbers takes four times as long.
 */
export const part = {
  x: 0,
  y: 0,
  z: 0,
  /** Sizes along the part's own axes. */
  sx: 1,
  sy: 1,
  sz: 1,
  /** Of its heading, a map angle. */
  cos: 1,
  sin: 0,
  /** Of its tilt; a positive one lowers the front. */
  tiltCos: 1,
  tiltSin: 0,
  red: 1,
  green: 1,
  blue: 1,
  alpha: 1,
};

/** Whatever is written shrinks towards this point; the scale 1 leaves it as it is. */
export const shrinking = { x: 0, y: 0, z: 0, scale: 1 };

/** Colours turn white while the actor's regiment was just chosen, and red after a frog has marked him. */
export const highlight = { chosen: false, marked: 0 };

export function movePart(x: number, y: number, z: number): void {
  part.x = x;
  part.y = y;
  part.z = z;
}

export function sizePart(sx: number, sy: number, sz: number): void {
  part.sx = sx;
  part.sy = sy;
  part.sz = sz;
}

export function turnPart(heading: number): void {
  part.cos = Math.cos(heading);
  part.sin = Math.sin(heading);
}

export function tiltPart(tilt: number): void {
  part.tiltCos = tilt === 0 ? 1 : Math.cos(tilt);
  part.tiltSin = tilt === 0 ? 0 : Math.sin(tilt);
}

const WHITE = new Color('#ffffff');
const MARK = new Color('#ff1919');
const parsedColors = new Map<string, Color>();
const tinted = new Color();

/** `text` as in "#ff1919". */
export function paintPart(text: string): void {
  let color = parsedColors.get(text);
  if (!color) {
    color = new Color(text);
    parsedColors.set(text, color);
  }
  if (highlight.chosen) color = tinted.copy(color).lerp(WHITE, 0.28);
  else if (highlight.marked > 0) color = tinted.copy(color).lerp(MARK, 0.85 * highlight.marked);
  part.red = color.r;
  part.green = color.g;
  part.blue = color.b;
}

/** Tilts the part about its own side before turning it: barrels, hulls and limbs. */
export function writePart(batch: Batch): void {
  const { cos, sin, tiltCos, tiltSin } = part;
  const { scale } = shrinking;
  const sx = part.sx * scale;
  const sy = part.sy * scale;
  const sz = part.sz * scale;
  const at = beginInstance(batch);
  const m = batch.matrices;
  m[at] = sx * tiltCos * cos;
  m[at + 1] = -sx * tiltCos * sin;
  m[at + 2] = -sx * tiltSin;
  m[at + 4] = sy * sin;
  m[at + 5] = sy * cos;
  m[at + 6] = 0;
  m[at + 8] = sz * tiltSin * cos;
  m[at + 9] = -sz * tiltSin * sin;
  m[at + 10] = sz * tiltCos;
}

/** Turns the part first, then tilts it towards the east: plain boxes that were hit. */
export function writeToppledPart(batch: Batch): void {
  const { cos, sin, tiltCos, tiltSin } = part;
  const { scale } = shrinking;
  const sx = part.sx * scale;
  const sy = part.sy * scale;
  const sz = part.sz * scale;
  const at = beginInstance(batch);
  const m = batch.matrices;
  m[at] = sx * tiltCos * cos;
  m[at + 1] = -sx * sin;
  m[at + 2] = -sx * tiltSin * cos;
  m[at + 4] = sy * tiltCos * sin;
  m[at + 5] = sy * cos;
  m[at + 6] = -sy * tiltSin * sin;
  m[at + 8] = sz * tiltSin;
  m[at + 9] = 0;
  m[at + 10] = sz * tiltCos;
}

/** Lays a flat part on ground that rises by `dx` and `dy` along the map's axes. */
export function writeFlatPart(batch: Batch, dx: number, dy: number): void {
  const { cos, sin } = part;
  const sx = part.sx * shrinking.scale;
  const sy = part.sy * shrinking.scale;
  const at = beginInstance(batch);
  const m = batch.matrices;
  m[at] = sx * cos;
  m[at + 1] = -sx * sin;
  m[at + 2] = sx * (dx * cos + dy * sin);
  m[at + 4] = sy * sin;
  m[at + 5] = sy * cos;
  m[at + 6] = sy * (dx * sin - dy * cos);
  m[at + 8] = 0;
  m[at + 9] = 0;
  m[at + 10] = shrinking.scale;
}

/** The part's axes in scene coordinates, as long as it is. */
export function writeAxes(batch: Batch, ahead: Vector3, aside: Vector3, up: Vector3): void {
  const at = beginInstance(batch);
  const m = batch.matrices;
  m[at] = ahead.x;
  m[at + 1] = ahead.y;
  m[at + 2] = ahead.z;
  m[at + 4] = aside.x;
  m[at + 5] = aside.y;
  m[at + 6] = aside.z;
  m[at + 8] = up.x;
  m[at + 9] = up.y;
  m[at + 10] = up.z;
}

/** Writes all but the axes and answers where they go. */
function beginInstance(batch: Batch): number {
  if (batch.count === batch.capacity) growBatch(batch);
  const { count, matrices, colors, alphas } = batch;
  const { x, y, z, scale } = shrinking;
  const at = 16 * count;
  matrices[at + 3] = 0;
  matrices[at + 7] = 0;
  matrices[at + 11] = 0;
  matrices[at + 12] = x + (part.x - x) * scale;
  matrices[at + 13] = -(y + (part.y - y) * scale);
  matrices[at + 14] = z + (part.z - z) * scale;
  matrices[at + 15] = 1;
  colors[3 * count] = part.red;
  colors[3 * count + 1] = part.green;
  colors[3 * count + 2] = part.blue;
  if (alphas) alphas[count] = part.alpha;
  batch.count = count + 1;
  return at;
}
