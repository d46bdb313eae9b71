/*
 * Draws the circle of a fire order and condenses the looks of all numbered circles into one
 * number. Both take colour, alpha and flash from `fireAreaFrame`, so the stamp follows the same
 * values that the drawing uses.
 */
import { canvasColor } from '../../page/canvasTools';
import type { BattlePage } from '../../page/pageState';
import { fireAreaFrame } from '../../page/presentation/fireAreaMarks';
import type { FireMark } from '../../page/state/orderState';
import type { Area } from '../../records/battleTypes';
import { drawLabel } from './mapLabel';

const FLASH = '#ff5a32';

/** The circle of a fire order: it flashes when its last shot is placed, and shows its number until then. */
export function drawFireArea(
  page: BattlePage,
  point: Area,
  mark: FireMark | undefined,
  kind: 'artillery' | 'rocket',
  now: number,
): void {
  const { camera, ctx, projection } = page;
  const look = fireAreaFrame(mark, kind, now, camera.is3D);
  ctx.save();
  // Multiplied, not set, so that a fade already put on the context by the caller still counts.
  ctx.globalAlpha *= look.alpha;
  ctx.lineWidth = 2 / projection.scale;
  ctx.beginPath();
  ctx.arc(point.x, point.y, point.radius, 0, 2 * Math.PI);
  ctx.fillStyle = canvasColor(`${look.color}28`);
  ctx.strokeStyle = look.color;
  ctx.fill();
  ctx.stroke();
  // The path from above is still current, so the flash is laid over the same circle.
  if (look.flash > 0) {
    ctx.globalAlpha *= look.flash;
    ctx.fillStyle = canvasColor(`${FLASH}99`);
    ctx.strokeStyle = FLASH;
    ctx.fill();
    ctx.stroke();
  }
  ctx.restore();
  // After `restore`, so the fading of the circle does not touch the number.
  if (mark && look.numberAlpha > 0) drawLabel(page, String(mark.number), point.x, point.y, '#fff7d5', true);
}

/** Changes whenever an artillery circle looks different. */
export function fireAreaStamp({ camera, fireNumberMarks }: BattlePage): number {
  if (fireNumberMarks.size === 0) return 0;
  const now = performance.now();
  let stamp = 0;
  for (const mark of fireNumberMarks.values()) {
    const { alpha, flash, numberAlpha } = fireAreaFrame(mark, 'artillery', now, camera.is3D);
    // Flash and alpha are rounded to 32 steps, which spares redraws for tiny changes. With a flash
    // from 0 to 1 the middle term reaches at most 64, so 66 keeps the alpha apart from it: number
    // 1, flash 0.5 and alpha 1 give 1 + 32 + 2112 = 2145.
    stamp += numberAlpha + 2 * Math.round(flash * 32) + 66 * Math.round(alpha * 32);
  }
  return stamp;
}
