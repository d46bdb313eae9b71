import { type Markup, setMarkup } from '../markup';

/** Fills the place of the player's own room. While he writes his name there, the row around it stays as it is. */
export function updateHome(root: Element | null, content: Markup): void {
  const field = document.activeElement?.closest('[data-own-player-name]');
  if (root) setMarkup(root, content, field && root.contains(field) ? field.closest('.room-meta') : null);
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
