/*
 * Adds a facing arrow without a draft to an existing overlay by replacing three of its methods.
 * showFacing stores a preview in a closure, the wrapped draw paints it after the original has run
 * and drops it once it is stale, and cancel clears it.
 */
import type { SeenBattle } from '../../page/seenBattle';
import type { Era, Point } from '../../records/battleTypes';
import { isCommanded } from '../../rules/commandedBattle';
import { drawFacingArrow } from './facingArrow';
import type { OrderPlacement } from './orderPlacement';

interface FacingPreview {
  state: SeenBattle;
  point: Point;
  heading: number;
  era: Era;
  /** Page time in ms. */
  expires: number;
}

const SHOWN = 1000;
const FADE = 300;

/** Lets the overlay show the facing alone, for an order that needs no draft: `showFacing`. */
export function retainMobileFacing(overlay: OrderPlacement, clock = () => performance.now()): void {
  const draw = overlay.draw.bind(overlay);
  const cancel = overlay.cancel.bind(overlay);
  let preview: FacingPreview | null = null;

  overlay.showFacing = (point, heading, era, expires = clock() + SHOWN) => {
    // The state object itself is kept, so isCurrent can tell a replaced battle by identity.
    preview = { state: overlay.getState(), point: { ...point }, heading, era, expires };
    overlay.canvas.style.opacity = '1';
  };

  overlay.cancel = () => {
    preview = null;
    cancel();
  };

  overlay.draw = (now, width, height) => {
    draw(now, width, height);
    // A draft wins: the preview is gone for good, not just covered.
    if (overlay.draft) preview = null;
    if (!preview) return;
    // OrderPlacement's own draw leaves the canvas alone without a draft, so the last arrow has to
    // be wiped here, also in the frame that ends the preview.
    clearSurface(overlay, width, height);
    if (now >= preview.expires || !isCurrent(preview, overlay.getState())) {
      preview = null;
      return;
    }
    const alpha = Math.min(1, (preview.expires - now) / FADE);
    drawFacingArrow(overlay.ctx, overlay.camera, preview.point, preview.heading, alpha);
  };
}

function isCurrent({ state, era }: FacingPreview, shown: SeenBattle): boolean {
  return state === shown && shown.activeEra === era && isCommanded(shown);
}

function clearSurface({ canvas, ctx }: OrderPlacement, width: number, height: number): void {
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  ctx.clearRect(0, 0, width, height);
}
