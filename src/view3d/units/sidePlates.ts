import { PlaneGeometry } from 'three';
import type { Actor } from '../../records/battleTypes';
import { SIDE_COLORS } from '../../view/sideColors';
import { LYING, makeBatch } from './batchTable';
import { plateTexture } from './effectTextures';
import { isMotor } from './figure';
import type { Batch } from './instancedBatch';
import { liftOf, slopeAround } from './standing';
import type { Units } from './units';
import { movePart, paintPart, part, sizePart, writeFlatPart } from './writePart';

/** So many pixels a plate is wide at least: a soldier is lost from afar, his plate is not. */
const LEAST_PIXELS = 4;

/**
 * Lays a plate in the colour of his side under an actor, as miniatures have one. `pixel`: the size of one there, in
 * world units.
 */
export function drawPlate(units: Units, a: Actor, ground: number, pixel: number): void {
  const motor = isMotor(a);
  const width = Math.max(motor ? 42 : a.modernRole ? 24 : 10, LEAST_PIXELS * pixel);
  const depth = motor ? 0.72 * width : width;
  movePart(a.x, a.y, ground + liftOf(width));
  sizePart(width, depth, 1);
  part.cos = Math.cos(a.heading);
  part.sin = Math.sin(a.heading);
  part.alpha = 1;
  paintPart(SIDE_COLORS[a.team]);
  const { dx, dy } = slopeAround(units, a.x, a.y);
  writeFlatPart(plateBatch(units), dx, dy);
}

function plateBatch(units: Units): Batch {
  const known = units.batches.get('sidePlate');
  if (known) return known;
  const batch = makeBatch(units, 'sidePlate', new PlaneGeometry(), {
    unlit: true,
    fading: true,
    texture: plateTexture(),
  });
  batch.mesh.material.setValues({ ...LYING, alphaTest: 0 });
  // Over the shadow; fire and smoke come over both.
  batch.mesh.renderOrder = -1;
  return batch;
}
