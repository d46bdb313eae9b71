/*
 * Builds the shop's rows and carries out a press on their buttons. shopOffer decides from plain
 * values what a button says, shopRow draws it, and takeItem runs the item's own take and has the
 * screen redrawn after a success. The row keeps no state of its own, so a new balance shows only
 * after that redraw.
 */
import { newElement } from '../../page/newElement';
import type { TerminalAccount } from '../account/terminalAccount';
import { picture, pushButton } from './careerParts';
import type { CareerScreen } from './careerScreen';

export interface ShopItem {
  label: string;
  /** In coins. */
  cost: number;
  isOwned: boolean;
  isWorn?: boolean;
  preview?: string;
  /** Buys it if need be, and puts it on. Null when there is nothing more to do with it. */
  take: (() => unknown) | null;
}

export interface ShopOffer {
  text: string;
  enabled: boolean;
}

/** What the button of an item offers. A ticket pays for anything. */
export function shopOffer(
  { cost, isOwned, isWorn, take }: Pick<ShopItem, 'cost' | 'isOwned' | 'isWorn' | 'take'>,
  { balance, tickets }: Pick<TerminalAccount, 'balance' | 'tickets'>,
): ShopOffer {
  // Has to come before isOwned, or an owned item that is already worn would be offered again.
  if (isWorn) return { text: '已装备', enabled: false };
  if (isOwned) return take ? { text: '装备', enabled: true } : { text: '已解锁', enabled: false };
  return { text: `${cost} 金币`, enabled: tickets > 0 || balance >= cost };
}

export function shopRow(screen: CareerScreen, item: ShopItem): HTMLElement {
  const { label, cost, isOwned, preview } = item;
  const { text, enabled } = shopOffer(item, screen.account);
  const button = pushButton(text, () => takeItem(screen, item));
  button.disabled = !enabled;
  if (!isOwned) button.setAttribute('aria-label', `购买${label}，${cost}金币`);
  const content = [newElement('span', {}, label), button];
  if (preview) content.unshift(picture(preview));
  return newElement('div', { className: 'shop-item' }, ...content);
}

function takeItem({ redraw, say }: CareerScreen, { label, cost, isOwned, take }: ShopItem): void {
  // Only a purchase needs consent; declining leaves the status line and the row as they are.
  if (!isOwned && !confirm(`花费 ${cost} 金币购买「${label}」？`)) return;
  // Any truthy result counts as success, so take must answer at once: a promise would pass even if
  // it failed later. A null take ends in the message below.
  if (take?.()) {
    say('');
    redraw();
  } else {
    say('金币不足或保存失败');
  }
}
