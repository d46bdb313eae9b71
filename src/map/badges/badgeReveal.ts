import type { BattlePage } from '../../page/pageState';

/** ms after the pointer last did something over the map. */
const REST = 2000;

/** Whether the badges show: they step back while the player only watches. */
export function badgesRevealed(page: BattlePage, now: number): boolean {
  const { phase } = page.state;
  if (page.commandCleanHold) return page.badgeOrderSelected;
  if (phase === 'deployment' || phase === 'targeting') return true;
  const tapped = now < page.badgeTapUntil;
  if (tapped && page.badgeTapTouch) return true;
  if (page.badgePointerInside && (tapped || now - page.badgeActivity < REST)) return true;
  return document.body.classList.contains('beginner-guide-open');
}
