import type { GroundPoint } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';
import { heightFor } from './standing';
import type { Units } from './units';

/** World units around the view in which actors and shots are still drawn. */
export const NARROW_MARGIN = 180;
/** The same for blasts, wrecks and buildings. */
export const WIDE_MARGIN = 450;

/** Takes over the camera's view. Without one everything is in view and near. */
export function lookThrough(units: Units, camera: Camera | null | undefined): void {
  units.cameraBasis = null;
  units.nearDepth = Number.POSITIVE_INFINITY;
  if (!camera) return;
  camera.matrix();
  const { lens, displayLens, rect } = camera;
  units.cameraBasis = (displayLens ?? lens).matrixWorld;
  units.viewMatrix.multiplyMatrices(lens.projectionMatrix, lens.matrixWorldInverse);
  units.frustum.setFromProjectionMatrix(units.viewMatrix);
  units.nearDepth = Math.max(1, (rect.h * Math.abs(lens.projectionMatrix.elements[5])) / 2);
}

export function isInView(units: Units, record: GroundPoint & { flying?: boolean }, margin: number): boolean {
  if (!units.cameraBasis) return true;
  const { x, y } = record;
  const z = heightFor(units, record);
  for (const { normal, constant } of units.frustum.planes) {
    if (normal.x * x - normal.y * y + normal.z * z + constant < -margin) return false;
  }
  return true;
}

/** How far something lies before the lens; 0 without a camera. */
export function depthOf(units: Units, record: GroundPoint & { flying?: boolean }): number {
  if (!units.cameraBasis) return 0;
  const m = units.viewMatrix.elements;
  return m[3] * record.x - m[7] * record.y + m[11] * heightFor(units, record) + m[15];
}
