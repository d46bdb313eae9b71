import type { Point } from '../../records/battleTypes';
import type { Camera } from '../../view/camera/camera';
import { drawFacingArrow } from './facingArrow';
import type { OrderDraft } from './orderPlacement';

const DOT_RADIUS = 2.4;
const AFTER_FACING = 500;
/** ms for which the choice stays after the facing, and then fades. */
const MENU_AFTER_FACING = 800;
const MENU_FADE = 800;

export function previewAlpha({ facingAt, awayAt, fadeMs }: OrderDraft, now: number, mobile: boolean): number {
  if (mobile) return 1;
  if (facingAt !== null) return Math.max(0, 1 - (now - facingAt) / AFTER_FACING);
  return awayAt === null ? 1 : Math.max(0, 1 - (now - awayAt) / fadeMs);
}

export function menuAlpha(draft: OrderDraft, now: number, preview: number): number {
  const { facingAt, menuNear, menuAwayAt } = draft;
  if (facingAt === null) return preview;
  if (menuNear) return 1;
  if (menuAwayAt !== null) return Math.max(0, 1 - (now - menuAwayAt) / AFTER_FACING);
  return Math.min(1, Math.max(0, 1 - (now - facingAt - MENU_AFTER_FACING) / MENU_FADE));
}

/** Draws where everybody will stand, and where he will look. */
export function drawOrderPreview(
  context: CanvasRenderingContext2D,
  camera: Camera,
  draft: OrderDraft,
  points: readonly Point[],
  alpha: number,
): void {
  const project = camera.projector();
  context.save();
  context.globalAlpha = alpha;
  context.fillStyle = draft.era === '2030' ? '#b4eaff' : '#ffe17c';
  context.strokeStyle = '#293c45';
  // Whoever makes the dots smaller also makes their outline thinner, so it is set before them.
  context.lineWidth = 1;
  context.beginPath();
  for (const point of points) {
    const { x, y, visible } = project(point.x, point.y);
    if (!visible || !Number.isFinite(x + y)) continue;
    context.moveTo(x + DOT_RADIUS, y);
    context.arc(x, y, DOT_RADIUS, 0, 2 * Math.PI);
  }
  context.fill();
  context.stroke();
  context.restore();
  drawFacingArrow(context, camera, draft.point, draft.heading, alpha);
}
