/*
 * Writes outlined text at a battlefield point by replacing the context's transform for the time of
 * the writing.
 */
import type { BattlePage } from '../../page/pageState';

const FONT = '11px "Microsoft YaHei", "Noto Sans CJK SC", sans-serif';

/** Writes at a point of the battlefield, always in the same size on the screen. */
export function drawLabel(
  page: BattlePage,
  text: string,
  x: number,
  y: number,
  color: string,
  keepInCleanView = false,
): void {
  if (page.cleanView && !keepInCleanView) return;
  const { camera, ctx, projection, renderSize } = page;
  // On the flat map the camera turns the point into screen pixels. In 3D the canvas is a texture
  // in field coordinates, so the point stays and the letters are scaled instead.
  const anchor = camera.is3D ? { x, y } : camera.screen(x, y);
  const { dpr } = renderSize;
  const size = camera.is3D ? dpr / projection.scale : dpr;
  ctx.save();
  ctx.setTransform(size, 0, 0, size, anchor.x * dpr, anchor.y * dpr);
  ctx.font = FONT;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.lineJoin = 'round';
  ctx.lineWidth = 3;
  ctx.strokeStyle = '#2f3c2a';
  // The outline goes first, or it would cover the letters.
  ctx.strokeText(text, 0, 0);
  ctx.fillStyle = color;
  ctx.fillText(text, 0, 0);
  ctx.restore();
}
