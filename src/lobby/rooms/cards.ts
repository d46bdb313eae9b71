import { type Markup, setMarkup } from '../markup';

/** Fills the place of the player's own room, unless he is writing his name there. */
export function updateHome(root: Element | null, content: Markup): void {
  const used = document.activeElement;
  const isWriting = used instanceof HTMLInputElement && used.hasAttribute('data-own-player-name');
  if (root && !(isWriting && root.contains(used))) setMarkup(root, content);
}

/** The card of a room, which stays the same for as long as the room is there. */
export function cardOf(cards: Map<string, HTMLElement>, id: string, kind: string): HTMLElement {
  const known = cards.get(id);
  if (known) return known;
  const card = document.createElement('article');
  card.className = kind;
  cards.set(id, card);
  return card;
}

/** Takes away the cards of rooms that are no longer there. */
export function dropCards(cards: Map<string, HTMLElement>, rooms: readonly { id: string }[]): void {
  const shown = new Set(rooms.map(({ id }) => id));
  for (const [id, card] of cards) {
    if (shown.has(id)) continue;
    card.remove();
    cards.delete(id);
  }
}
