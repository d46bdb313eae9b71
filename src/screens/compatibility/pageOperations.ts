/*
 * Adds DOM operations to the prototypes of engines that lack them and leaves existing ones alone.
 * The operations that take several items first gather them in a fragment through `listOf`, so that
 * one insertion places them all in order. `closest` relies on `matches`, be it native or added
 * here.
 */
import { reflectAttribute } from './reflectAttribute';

type Item = Node | string;

/** `matches` under its former names. */
type VendorMatches = Partial<
  Record<'webkitMatchesSelector' | 'msMatchesSelector', (selector: string) => boolean>
>;

const onParents = {
  append(this: ParentNode, ...items: Item[]) {
    this.appendChild(listOf(items));
  },
  prepend(this: ParentNode, ...items: Item[]) {
    // The first child is read after the list is built, since the list may have taken the former
    // first child out.
    this.insertBefore(listOf(items), this.firstChild);
  },
  replaceChildren(this: ParentNode, ...items: Item[]) {
    // First of all, since items may be children.
    const list = listOf(items);
    while (this.lastChild) this.removeChild(this.lastChild);
    this.appendChild(list);
  },
};

const onElements = {
  matches(this: Element & VendorMatches, selector: string) {
    return (this.webkitMatchesSelector ?? this.msMatchesSelector)?.call(this, selector);
  },
  closest(this: Element, selector: string) {
    let found: Node | null = this;
    // Stops at the document or at a detached fragment, which have no `matches`.
    while (found?.nodeType === Node.ELEMENT_NODE) {
      if ((found as Element).matches(selector)) return found;
      found = found.parentNode;
    }
    return null;
  },
  remove(this: Element) {
    this.parentNode?.removeChild(this);
  },
  after(this: Element, ...items: Item[]) {
    // Without a parent there is no place to insert, and returning before `listOf` leaves the items
    // where they are.
    if (!this.parentNode) return;
    const list = listOf(items);
    // Read after the list is built, because the next sibling may itself be one of the items.
    this.parentNode.insertBefore(list, this.nextSibling);
  },
  before(this: Element, ...items: Item[]) {
    this.parentNode?.insertBefore(listOf(items), this);
  },
  replaceWith(this: Element, ...items: Item[]) {
    this.parentNode?.replaceChild(listOf(items), this);
  },
  toggleAttribute(this: Element, name: string, force?: boolean) {
    // A given `force` decides alone; otherwise the present state is turned round.
    const present = force ?? !this.hasAttribute(name);
    // An attribute that is already there keeps its value instead of being emptied.
    if (!present) this.removeAttribute(name);
    else if (!this.hasAttribute(name)) this.setAttribute(name, '');
    return present;
  },
};

const onMediaQueries = {
  // The older `addListener` knows no event names, so the type is ignored.
  addEventListener(this: MediaQueryList, _type: string, listener: () => void) {
    this.addListener(listener);
  },
};

/** What the game's code asks of elements, and engines of former years can't do yet. */
export function addPageOperations(): void {
  [Element, Document, DocumentFragment].forEach(({ prototype }) => {
    addMissing(prototype, onParents);
  });
  addMissing(Element.prototype, onElements);
  // The styles then keep fingers off.
  if (!('inert' in HTMLElement.prototype)) reflectAttribute(HTMLElement.prototype, 'inert');
  addMissing(NodeList.prototype, { forEach: Array.prototype.forEach });
  // The prototype is taken from a real query list, so the engine need not offer the type by name.
  addMissing(Object.getPrototypeOf(matchMedia('all')), onMediaQueries);
  nameCorners(Object.getPrototypeOf(document.documentElement.getBoundingClientRect()));
}

function addMissing(prototype: object, operations: Record<string, unknown>): void {
  Object.keys(operations).forEach((name) => {
    // This looks along the whole prototype chain, so an inherited native operation also wins.
    if (name in prototype) return;
    // Properties defined this way are not enumerable, so a `for...in` loop over elements or lists
    // doesn't meet them.
    Object.defineProperty(prototype, name, { value: operations[name], configurable: true, writable: true });
  });
}

/** Rectangles had `left` and `top` before they had `x` and `y`. */
function nameCorners(rectangle: object): void {
  const corners = { x: 'left', y: 'top' } as const;
  (['x', 'y'] as const).forEach((name) => {
    if (name in rectangle) return;
    const get = function (this: DOMRect) {
      return this[corners[name]];
    };
    Object.defineProperty(rectangle, name, { get, configurable: true });
  });
}

function listOf(items: Item[]): DocumentFragment {
  const list = document.createDocumentFragment();
  items.forEach((item) => {
    // Appending moves a node out of its former place; anything else becomes text, so markup in a
    // string is not parsed.
    list.appendChild(item instanceof Node ? item : document.createTextNode(String(item)));
  });
  return list;
}
