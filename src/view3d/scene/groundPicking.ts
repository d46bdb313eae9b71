import { Raycaster, Vector2 } from 'three';
import type { Point } from '../../records/battleTypes';
import type { Scene } from './scene';

const ray = new Raycaster();
const place = new Vector2();

/** The map point of the drawn ground under a screen point, also while the view shakes. */
export function pickSurface({ camera, ground }: Scene, x: number, y: number): Point | null {
  camera.matrix();
  const { rect } = camera;
  place.set((2 * (x - rect.x)) / rect.w - 1, 1 - (2 * (y - rect.y)) / rect.h);
  ray.setFromCamera(place, camera.drawnLens);
  const [nearest] = ray.intersectObject(ground, false);
  return nearest ? { x: nearest.point.x, y: -nearest.point.y } : null;
}
