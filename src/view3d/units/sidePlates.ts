import { Color, PlaneGeometry } from 'three';
import { isMotor } from '../../battle/motion/movementKinds';
import type { Actor } from '../../records/battleTypes';
import { SIDE_COLORS } from '../../view/sideColors';
import { LYING, makeBatch } from './batchTable';
import { plateTexture } from './effectTextures';
import type { Batch } from './instancedBatch';
import { heightFor, liftOf, slopeAround } from './standing';
import type { Units } from './units';
import { movePart, paintPart, part, sizePart, writeFlatPart } from './writePart';

/** Brighter than on the flat map: here the ground may be dark, and the plates lie in the shade of their models. */
const PLATE_COLORS = SIDE_COLORS.map((color) => `#${new Color(color).multiplyScalar(1.7).getHexString()}`);

/** So many pixels a plate is wide at least: a soldier is lost from afar, his plate is not. */
const LEAST_PIXELS = 4;
/** The share of his plate's width that the spot under a flyer has. */
const SPOT = 0.35;

/**
 * Lays a plate in the colour of his side under an actor, as miniatures have one. `pixel`: the size of one there, in
 * world units.
 */
export function drawPlate(units: Units, a: Actor, ground: number, pixel: number): void {
  const width = Math.max(widthOf(a), LEAST_PIXELS * pixel);
  const { dx, dy } = slopeAround(units, a.x, a.y);
  part.cos = Math.cos(a.heading);
  part.sin = Math.sin(a.heading);
  part.alpha = 1;
  paintPart(PLATE_COLORS[a.team]);
  if (!a.flying) {
    layPlate(units, a, ground + liftOf(width), width, isMotor(a) ? 0.72 * width : width, dx, dy);
    return;
  }
  // Who flies is far from his place on the ground: he takes his plate along, and leaves a spot.
  layPlate(units, a, heightFor(units, a) - 1, width, width, 0, 0);
  layPlate(units, a, ground + liftOf(width), SPOT * width, SPOT * width, dx, dy);
}

function widthOf(a: Actor): number {
  if (isMotor(a)) return 42;
  return a.modernRole || a.flying ? 24 : 10;
}

function layPlate(
  units: Units,
  { x, y }: Actor,
  z: number,
  length: number,
  width: number,
  dx: number,
  dy: number,
): void {
  movePart(x, y, z);
  sizePart(length, width, 1);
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
