import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';

/** Degrees by which the view tilts for each pixel of a hand that moves up or down. */
export const TILT = 0.35;

/** On a phone: what a tap has brought up on the map goes when the player moves the view. */
export function hideTapDisplays(page: BattlePage): void {
  page.badgeTapUntil = 0;
  const phone = globalThis.OrvaneRiVoMobile;
  if (!phone?.enabled) return;
  page.badgePointerInside = false;
  page.markerShownAt = Number.NEGATIVE_INFINITY;
  phone.hideActions?.();
}

export function showPanning(panning: boolean): void {
  element('map', SVGSVGElement).classList.toggle('panning', panning);
}
