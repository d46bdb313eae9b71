import { type Markup, setMarkup } from '../markup';

/** Fills the place of the player's own room, unless he is writing his name there. */
export function updateHome(root: Element | null, content: Markup): void {
  const used = document.activeElement;
  const isWriting = used instanceof HTMLInputElement && used.hasAttribute('data-own-player-name');
  if (root && !(isWriting && root.contains(used))) setMarkup(root, content);
}

export function newCard(kind: string): HTMLElement {
  const card = document.createElement('article');
  card.className = kind;
  return card;
}
