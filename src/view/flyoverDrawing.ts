/*
 * Draws the planes of a battle state as jets seen from above. The overview asks the flight course
 * for the planes of the moment and passes them one by one to the drawing of a single jet, which
 * places one shared outline by moving and turning the canvas.
 */
import { type FlyoverPlane, planes } from '../ai/flyovers/flightCourse';
import type { BattleState } from '../records/battleTypes';

/** What the drawing needs of a 2D canvas; its transform maps world units. */
export interface PlaneCanvas {
  globalAlpha: number;
  fillStyle: unknown;
  strokeStyle: unknown;
  lineWidth: number;
  save(): void;
  restore(): void;
  translate(x: number, y: number): void;
  rotate(angle: number): void;
  beginPath(): void;
  moveTo(x: number, y: number): void;
  lineTo(x: number, y: number): void;
  closePath(): void;
  fill(): void;
  stroke(): void;
}

/** A jet from above, its nose to the right. */
export const JET_OUTLINE = [
  [60, 0],
  [0, -12],
  [-16, -67],
  [-34, -67],
  [-25, -10],
  [-50, -26],
  [-60, -26],
  [-52, 0],
  [-60, 26],
  [-50, 26],
  [-25, 10],
  [-34, 67],
  [-16, 67],
  [0, 12],
] as const;

export function drawOverview(context: PlaneCanvas, s: BattleState, width: number, height: number): void {
  for (const plane of planes(s, width, height)) drawPlane(context, plane);
}

export function drawPlane(
  context: PlaneCanvas,
  plane: Pick<FlyoverPlane, 'x' | 'y' | 'direction' | 'opacity'>,
): void {
  // Position, turn, opacity and colours all end with the restore below; without it each plane
  // would be placed relative to the one before.
  context.save();
  context.globalAlpha = plane.opacity;
  context.translate(plane.x, plane.y);
  // Turning after the move spins the jet about its own middle: the nose at (60, 0) comes to (-60,
  // 0).
  if (plane.direction < 0) context.rotate(Math.PI);
  context.fillStyle = '#d0dbe0';
  context.strokeStyle = '#304f64';
  context.lineWidth = 3;
  context.beginPath();
  for (const [index, [x, y]] of JET_OUTLINE.entries()) {
    if (index === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  }
  context.closePath();
  context.fill();
  context.stroke();
  context.restore();
}
