import { findElement } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { setAttr } from '../../page/writeChanges';
import type { Era } from '../../records/battleTypes';

// What a player has begun to choose for his next order, and how it is let go.

const QUICK_BUTTONS = ['quickOfficer', 'quickDefend'];

export function dropMarch(page: BattlePage): void {
  page.stroke = null;
}

export function closeBadgeChoice(page: BattlePage): void {
  page.badgeOrderSelected = false;
  page.badgeChoicesUntil = 0;
}

export function hideQuickButtons(): void {
  for (const id of QUICK_BUTTONS) {
    const button = findElement(id);
    if (button) button.hidden = true;
  }
}

/** Ends the quick defence that may still be turned, and its offer. */
export function cancelQuickDefense(page: BattlePage): void {
  page.quickDefense.cancel();
  const button = findElement('quickDefend');
  if (button) button.hidden = true;
}

export function clearOfficerEra(page: BattlePage): void {
  if (!page.officerEra) return;
  page.officerEra = null;
  page.markerEraAt = Number.NEGATIVE_INFINITY;
  showOfficerEra(null);
}

export function showOfficerEra(era: Era | null): void {
  for (const button of document.querySelectorAll<HTMLElement>('[data-marker-era]')) {
    setAttr(button, 'aria-pressed', button.dataset.markerEra === era);
  }
}
