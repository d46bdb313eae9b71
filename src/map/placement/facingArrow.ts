import type { Point } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';

/** World units from an order's point to the place at which its arrow points. */
const REACH = 200;
const SHORTEST = 36;
const LONGEST = 140;

/** Draws where a regiment will face: a white arrow from the order's point along the heading, in radians. */
export function drawFacingArrow(
  context: CanvasRenderingContext2D,
  camera: Camera,
  point: Point,
  heading: number,
  alpha: number,
): void {
  const tail = camera.screen(point.x, point.y);
  const tip = camera.screen(point.x + Math.cos(heading) * REACH, point.y + Math.sin(heading) * REACH);
  const distance = Math.hypot(tip.x - tail.x, tip.y - tail.y);
  if (!tail.visible || !tip.visible || !Number.isFinite(distance)) return;
  const length = Math.min(LONGEST, Math.max(SHORTEST, distance));

  context.save();
  context.globalAlpha = alpha;
  context.translate(tail.x, tail.y);
  context.rotate(Math.atan2(tip.y - tail.y, tip.x - tail.x));
  const shine = context.createLinearGradient(0, 0, length, 0);
  shine.addColorStop(0, 'rgba(255,255,255,0)');
  shine.addColorStop(0.35, 'rgba(255,255,255,0.502)');
  shine.addColorStop(1, 'rgba(255,255,255,0.949)');
  context.fillStyle = shine;
  const neck = length * 0.66;
  context.beginPath();
  context.moveTo(0, -13);
  context.lineTo(neck, -10);
  context.lineTo(neck, -22);
  context.lineTo(length, 0);
  context.lineTo(neck, 22);
  context.lineTo(neck, 10);
  context.lineTo(0, 13);
  context.closePath();
  context.fill();
  context.restore();
}
