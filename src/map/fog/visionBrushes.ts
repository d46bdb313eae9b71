/*
 * Makes the soft round brushes with which the fog is wiped away. The plain one is painted once and
 * shared. The other is built from it for a single observer, with the areas he can't see into cut
 * out again.
 */
import type { Point } from '../../records/battleTypes';
import { paintSpot } from '../sprites/spriteCanvas';

const SIZE = 128;
const BLOCKED_SIZE = 256;

export type VisionShadows = readonly (readonly Point[])[];

let clear: HTMLCanvasElement | null = null;
let blocked: HTMLCanvasElement | null = null;

/** Wipes the fog away: wholly out to two thirds of the range, then softly. */
export function visionBrush(): HTMLCanvasElement {
  clear ??= paintBrush();
  return clear;
}

/** The same without what the observer cannot see into. Valid until the next call. */
export function blockedVisionBrush(
  observer: Point,
  range: number,
  shadows: VisionShadows,
): HTMLCanvasElement {
  blocked ??= document.createElement('canvas');
  // Setting the size also resets the transform and the composite mode of the last call, without
  // which the plain brush would land in the wrong place.
  blocked.width = BLOCKED_SIZE;
  blocked.height = BLOCKED_SIZE;
  const context = blocked.getContext('2d');
  if (!context) return blocked;
  context.drawImage(visionBrush(), 0, 0, BLOCKED_SIZE, BLOCKED_SIZE);
  // Maps the map's units onto the brush with the observer in its centre. With a range of 300, a
  // point 300 to the east falls on 128 + 300 * 128 / 300 = 256, the right edge.
  const scale = BLOCKED_SIZE / 2 / range;
  context.setTransform(
    scale,
    0,
    0,
    scale,
    BLOCKED_SIZE / 2 - observer.x * scale,
    BLOCKED_SIZE / 2 - observer.y * scale,
  );
  // Shadows erase the brush, and where the brush is empty the fog stays.
  context.globalCompositeOperation = 'destination-out';
  context.fillStyle = '#000';
  for (const shadow of shadows) {
    context.beginPath();
    for (const { x, y } of shadow) context.lineTo(x, y);
    context.fill();
  }
  return blocked;
}

function paintBrush(): HTMLCanvasElement {
  return paintSpot(SIZE, 0.68, [
    [0, 'rgba(0, 0, 0, 1)'],
    [0.25, 'rgba(0, 0, 0, 0.839)'],
    [0.5, 'rgba(0, 0, 0, 0.502)'],
    [0.75, 'rgba(0, 0, 0, 0.161)'],
    [1, 'rgba(0, 0, 0, 0)'],
  ]);
}
