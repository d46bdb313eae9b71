/** An element of the page's markup. One that is missing is a fault of the markup, so it throws. */
export function element(id: string): HTMLElement;
export function element<Kind extends Element>(id: string, kind: new () => Kind): Kind;
export function element(id: string, kind: new () => Element = HTMLElement): Element {
  const found = document.getElementById(id);
  if (!(found instanceof kind)) throw new Error(`The page has no ${kind.name} "${id}"`);
  return found;
}

/** An element that only some layouts have. */
export function findElement(id: string): HTMLElement | null {
  return document.getElementById(id);
}

/** Gives a button of the page, where it has one, its meaning, and lets it be pressed. */
export function bindButton(id: string, action: () => void): void {
  const button = findElement(id);
  if (!(button instanceof HTMLButtonElement)) return;
  button.disabled = false;
  button.onclick = action;
}
