import { Vector3 } from 'three';
import { isWanted } from './renderSwitches';
import { slopeAround } from './standing';
import type { Units } from './units';
import {
  movePart,
  paintPart,
  part,
  sizePart,
  tiltPart,
  turnPart,
  writeAxes,
  writeFlatPart,
  writePart,
  writeToppledPart,
} from './writePart';

/** What is all but transparent is not drawn. */
const UNSEEN = 0.01;

const right = new Vector3();
const up = new Vector3();
const back = new Vector3();

/**
 * Adds a part to a batch, in map coordinates; the player may have switched its kind off. For figures, which consist of
 * many parts, see `writePart`. `localTilt`: a positive tilt lowers the front, whatever the heading.
 */
export function add(
  units: Units,
  key: string,
  x: number,
  y: number,
  z: number,
  sx: number,
  sy: number,
  sz: number,
  heading: number,
  color: string,
  alpha = 1,
  tilt = 0,
  localTilt = false,
): void {
  const batch = units.batches.get(key);
  if (!batch) throw new Error(`No batch is named ${key}`);
  if (alpha <= UNSEEN || !isWanted(key, color)) return;
  movePart(x, y, z);
  sizePart(sx, sy, sz);
  turnPart(heading);
  tiltPart(tilt);
  paintPart(color);
  part.alpha = alpha;
  if (key === 'groundShadow') {
    const slope = slopeAround(units, x, y);
    writeFlatPart(batch, slope.dx, slope.dy);
  } else if (key === 'muzzle' && units.cameraBasis) {
    units.cameraBasis.extractBasis(right, up, back);
    writeAxes(batch, right.multiplyScalar(sx), up.multiplyScalar(sy), back);
  } else if (localTilt) {
    writePart(batch);
  } else {
    writeToppledPart(batch);
  }
}
