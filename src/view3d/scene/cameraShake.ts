import type { Point } from '../../records/battleTypes';
import type { Scene } from './scene';

/** Strongest shake. */
const LIMIT = 0.85;
/** Seconds between two jolts: at least so many, and up to so many more. */
const PAUSE = 10;
const LONGER_PAUSE = 5;

/** How near a place on the map is to what the camera looks at: 0 to 1. */
export function proximity({ camera }: Pick<Scene, 'camera'>, point: Point | null | undefined): number {
  if (!point || !camera.is3D) return 0;
  const reach = Math.min(300, 90 + 450 / camera.zoom);
  return Math.max(0, 1 - Math.hypot(point.x - camera.x, point.y - camera.y) / reach);
}

export type Shaken = Pick<
  Scene,
  'camera' | 'reducedMotion' | 'effectTime' | 'nextImpulseAt' | 'secondImpulse' | 'shake'
>;

/** Something happens at a place that may shake the view. Battle and its chances are not touched by `random`. */
export function impulse(
  scene: Shaken,
  point: Point | null | undefined,
  strength: number,
  random: () => number = Math.random,
): void {
  const now = scene.effectTime ?? 0;
  if (scene.reducedMotion.matches || now < scene.nextImpulseAt) return;
  const near = proximity(scene, point);
  if (near === 0 || (near < 0.5 && random() > 0.12)) return;
  scene.shake = Math.min(LIMIT, strength * near * (near < 0.5 ? 0.3 : 0.75));
  scene.nextImpulseAt = now + PAUSE + LONGER_PAUSE * random();
  const echoes = near > 0.7 && random() < 0.2;
  scene.secondImpulse = echoes ? { at: now + 0.32, strength: 0.48 * scene.shake } : null;
}

/** How far the picture is moved, in pixels, and how strongly it shakes. */
export interface ShakeOffset extends Point {
  strength: number;
}

/** `now` in page ms. */
export function shakeOffset({ reducedMotion, shake }: Scene, now: number, offset: ShakeOffset): void {
  const strength = reducedMotion.matches ? 0 : shake;
  offset.strength = strength;
  offset.x = (Math.sin(0.049 * now) + 0.35 * Math.sin(0.093 * now)) * 6 * strength;
  offset.y = (Math.sin(0.063 * now + 1) + 0.3 * Math.sin(0.117 * now)) * 4.5 * strength;
}
