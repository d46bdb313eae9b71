import { Matrix4, type PerspectiveCamera, Vector3 } from 'three';
import type { Point } from '../../records/battleTypes';
import type { HeightMap } from '../../rules/battlefield/groundHeight';
import type { ScreenPoint, ViewRect } from './cameraTypes';

/** Where the 3D view looks from. Angles are radians; the scene's axes are x = map x, y = −map y, z = height. */
export interface LensPose {
  focus: Point;
  /** Height of the point looked at. */
  lift: number;
  /** Pixels that a world unit covers at the focus. */
  scale: number;
  heading: number;
  pitch: number;
  focalLength: number;
}

/** Projects a point at `height` above the ground; who knows the ground's height there hands it over. */
export interface Projector {
  (x: number, y: number, height?: number, ground?: number): ScreenPoint;
  /**
   * False when a ball at this scene height certainly covers less than the given fraction of the viewport. Only the
   * 3D view can tell.
   */
  couldCover?(x: number, y: number, z: number, radius: number, fraction: number): boolean;
}

/** World units above the ground from which one still looks over it. */
const CLEARANCE = 20;

const scratch = new Vector3();

/** Sets the lens up and answers its distance from the focus. */
export function placeLens(lens: PerspectiveCamera, rect: ViewRect, pose: LensPose): number {
  const { focus, lift, heading, pitch } = pose;
  lens.aspect = rect.w / rect.h;
  lens.setFocalLength(pose.focalLength);
  const distance = (rect.h * lens.projectionMatrix.elements[5]) / (2 * pose.scale);
  const away = distance * Math.cos(pitch);
  lens.position.set(
    focus.x + Math.sin(heading) * away,
    -focus.y - Math.cos(heading) * away,
    distance * Math.sin(pitch) + lift,
  );
  lens.up.set(-Math.sin(heading) * Math.sin(pitch), Math.cos(heading) * Math.sin(pitch), Math.cos(pitch));
  lens.lookAt(focus.x, -focus.y, lift);
  lens.updateMatrixWorld();
  return distance;
}

/** The lens itself; where it lies in a hill, `spare` becomes the same lens above that. */
export function liftLens(lens: PerspectiveCamera, spare: PerspectiveCamera, ground: HeightMap) {
  const { x, y, z } = lens.position;
  const lowest = ground.heightAt(x, -y) + CLEARANCE;
  if (z >= lowest) return lens;
  spare.copy(lens, false).position.z = lowest;
  spare.updateMatrixWorld();
  return spare;
}

export function lensPoint(
  lens: PerspectiveCamera,
  rect: ViewRect,
  x: number,
  y: number,
  z: number,
): ScreenPoint {
  const point = scratch.set(x, -y, z).project(lens);
  return {
    x: rect.x + ((point.x + 1) * rect.w) / 2,
    y: rect.y + ((1 - point.y) * rect.h) / 2,
    visible: point.z >= -1 && point.z < 1,
  };
}

/** The map point at which the ray through a screen point meets the horizontal plane at `height`. */
export function lensPlanePoint(
  lens: PerspectiveCamera,
  rect: ViewRect,
  x: number,
  y: number,
  height: number,
  farthest: number,
): Point | null {
  const eye = lens.position;
  const ray = scratch
    .set(((x - rect.x) / rect.w) * 2 - 1, 1 - ((y - rect.y) / rect.h) * 2, 0.5)
    .unproject(lens)
    .sub(eye)
    .normalize();
  if (Math.abs(ray.z) < 0.00001) return null;
  const distance = (height - eye.z) / ray.z;
  if (distance < 0 || distance > farthest) return null;
  return { x: eye.x + ray.x * distance, y: -(eye.y + ray.y * distance) };
}

/** `lensPoint` for many points: fetches the lens's matrix once and allocates nothing but the results. */
export function lensProjector(lens: PerspectiveCamera, rect: ViewRect, ground: HeightMap): Projector {
  const m = new Matrix4().multiplyMatrices(lens.projectionMatrix, lens.matrixWorldInverse).elements;
  const [x0, y0, z0, w0, x1, y1, z1, w1, x2, y2, z2, w2, x3, y3, z3, w3] = m;
  const { x: left, y: top, w: width, h: height } = rect;

  const project: Projector = (x, y, above = 0, floor = ground.heightAt(x, y)) => {
    const z = floor + above;
    const w = w0 * x - w1 * y + w2 * z + w3;
    const depth = (z0 * x - z1 * y + z2 * z + z3) / w;
    return {
      x: left + (((x0 * x - x1 * y + x2 * z + x3) / w + 1) * width) / 2,
      y: top + ((1 - (y0 * x - y1 * y + y2 * z + y3) / w) * height) / 2,
      visible: w > 0 && depth >= -1 && depth < 1,
    };
  };

  const spreadX = Math.hypot(x0, x1, x2);
  const spreadY = Math.hypot(y0, y1, y2);
  const spreadW = Math.hypot(w0, w1, w2);
  project.couldCover = (x, y, z, radius, fraction) => {
    const w = w0 * x - w1 * y + w2 * z + w3;
    const nearer = radius * spreadW;
    if (w <= nearer) return true;
    const acrossX = Math.abs((x0 * x - x1 * y + x2 * z + x3) / w);
    const acrossY = Math.abs((y0 * x - y1 * y + y2 * z + y3) / w);
    const halfWidth = Math.min(1, (radius * spreadX + acrossX * nearer) / (w - nearer));
    const halfHeight = Math.min(1, (radius * spreadY + acrossY * nearer) / (w - nearer));
    return halfWidth * halfHeight >= fraction;
  };
  return project;
}
