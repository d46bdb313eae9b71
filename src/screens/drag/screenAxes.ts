import type { Point } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';

// What stands around a button may be turned, scaled or mirrored; a finger moves it over the screen all the same.

export interface Area extends Point {
  width: number;
  height: number;
}

/** How far a button moves on the screen for each pixel of its own `left` and of its own `top`. */
export interface ScreenAxes {
  left: Point;
  top: Point;
}

/** Below this the axes nearly coincide, and not every place can be reached. */
const LEAST_DETERMINANT = 0.001;

/** The nearest place at which the whole area can be seen. What is larger than the view stands in its upper left corner. */
export function clampPoint(x: number, y: number, width: number, height: number, view: Area): Point {
  return {
    x: clamp(x, view.x, view.x + Math.max(0, view.width - width)),
    y: clamp(y, view.y, view.y + Math.max(0, view.height - height)),
  };
}

/** `left` and `top` that move a button by these pixels of the screen; null when no such values exist. */
export function alongAxes({ left, top }: ScreenAxes, { x, y }: Point): { left: number; top: number } | null {
  const determinant = left.x * top.y - left.y * top.x;
  if (Math.abs(determinant) < LEAST_DETERMINANT) return null;
  return { left: (x * top.y - y * top.x) / determinant, top: (y * left.x - x * left.y) / determinant };
}

/** How much of a slide is left when bounds from `start` to `end` may touch the edges of the view and no more. */
export function limitSlide(slide: number, start: number, end: number, size: number): number {
  return clamp(slide, Math.min(0, -start), Math.max(0, size - end));
}
