import { redrawView, wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { ReconClickDot } from '../../page/state/signalState';
import type { Point } from '../../records/battleTypes';
import { clamp } from '../../rules/clamp';

/** ms; the dot fades in the second half. */
const SHOWN = 2000;
const FADE = 1000;

/** Confirms for a moment where reconnaissance was sent. The flat map draws the dot, over the 3D view it is a pin. */
export function addReconClickDot(page: BattlePage, { x, y }: Point): void {
  const pin = document.createElement('div');
  pin.className = 'recon-click-dot';
  pin.hidden = true;
  element('mapShell').append(pin);
  const dot: ReconClickDot = { x, y, at: performance.now(), element: pin };
  page.reconClickDots.push(dot);
  followDot(page, dot);
  redrawView(page);
  wake(page);
}

/** 0 when its time is over. */
export function reconDotOpacity({ at }: Pick<ReconClickDot, 'at'>, now: number): number {
  return clamp((SHOWN - (now - at)) / FADE, 0, 1);
}

function followDot(page: BattlePage, dot: ReconClickDot): void {
  const { element: pin, x, y } = dot;
  const opacity = reconDotOpacity(dot, performance.now());
  if (opacity === 0 || !page.reconClickDots.includes(dot)) {
    pin.remove();
    return;
  }
  const place = page.camera.screen(x, y);
  pin.hidden = !page.camera.is3D || !place.visible;
  pin.style.left = `${place.x}px`;
  pin.style.top = `${place.y}px`;
  pin.style.opacity = String(opacity);
  requestAnimationFrame(() => followDot(page, dot));
}
