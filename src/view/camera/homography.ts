import type { Matrix4 } from 'three';
import type { Point } from '../../records/battleTypes';
import type { ScreenPoint, ViewHomography, ViewRect } from './cameraTypes';

/** Smaller values of w lie behind the viewer, or so near the horizon that the quotient means nothing. */
const IN_FRONT = 0.0001;

/** The flat top view: `scale` pixels per world unit, with the focus in the middle of the viewport. */
export function overviewHomography(
  rect: ViewRect,
  focus: Point,
  scale: number,
  portrait: boolean,
): ViewHomography {
  const x = rect.x + rect.w / 2;
  const y = rect.y + rect.h / 2;
  return portrait
    ? { a: 0, b: -scale, c: scale, d: 0, e: x - scale * focus.y, f: y + scale * focus.x, g: 0, h: 0, i: 1 }
    : { a: scale, b: 0, c: 0, d: scale, e: x - scale * focus.x, f: y - scale * focus.y, g: 0, h: 0, i: 1 };
}

/** How a lens shows the flat plane at height 0. Divided by the lens's distance, w is about 1 at the focus. */
export function lensHomography(viewProjection: Matrix4, rect: ViewRect, distance: number): ViewHomography {
  const m = viewProjection.elements;
  const x = rect.x + rect.w / 2;
  const y = rect.y + rect.h / 2;
  const halfWidth = rect.w / 2;
  const halfHeight = rect.h / 2;
  return {
    a: (x * m[3] + halfWidth * m[0]) / distance,
    b: (y * m[3] - halfHeight * m[1]) / distance,
    c: -(x * m[7] + halfWidth * m[4]) / distance,
    d: -(y * m[7] - halfHeight * m[5]) / distance,
    e: (x * m[15] + halfWidth * m[12]) / distance,
    f: (y * m[15] - halfHeight * m[13]) / distance,
    g: m[3] / distance,
    h: -m[7] / distance,
    i: m[15] / distance,
  };
}

export function screenPoint(m: ViewHomography, x: number, y: number): ScreenPoint {
  const w = m.g * x + m.h * y + m.i;
  return {
    x: (m.a * x + m.c * y + m.e) / w,
    y: (m.b * x + m.d * y + m.f) / w,
    visible: w > IN_FRONT,
  };
}

/** The point of the flat plane under a screen point; null at the horizon and behind the viewer. */
export function planePoint(m: ViewHomography, x: number, y: number): Point | null {
  const a = m.a - x * m.g;
  const b = m.b - y * m.g;
  const c = m.c - x * m.h;
  const d = m.d - y * m.h;
  const e = x * m.i - m.e;
  const f = y * m.i - m.f;
  const determinant = a * d - b * c;
  if (Math.abs(determinant) < 1e-12) return null;
  const point = { x: (e * d - f * c) / determinant, y: (f * a - e * b) / determinant };
  return m.g * point.x + m.h * point.y + m.i > IN_FRONT ? point : null;
}

/** The same view as a transform of a page layer that is drawn in map units from its top left corner. */
export function cssTransform(m: ViewHomography): string {
  return `matrix3d(${[m.a, m.b, 0, m.g, m.c, m.d, 0, m.h, 0, 0, 1, 0, m.e, m.f, 0, m.i].join(',')})`;
}
