import { iconify } from '../page/icons';

/** Text that is markup, and may go into a page as it is. Only `markup` makes it. */
export class Markup {
  constructor(readonly text: string) {}
}

type Value = Markup | readonly Markup[] | string | number | null | undefined;

const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/**
 * Nearly everything in the lobby was written by strangers. Whatever stands between the literal parts is escaped, unless
 * it is markup itself; attributes stand in double quotes.
 */
export function markup(parts: TemplateStringsArray, ...values: readonly Value[]): Markup {
  return new Markup(parts.reduce((text, part, i) => text + textOf(values[i - 1]) + part));
}

/** A name beside other words: whichever way it is read, they keep their order. */
export function nameMarkup(name: string): Markup {
  return markup`<bdi>${name}</bdi>`;
}

/** A place for one of the page's icons. */
export function icon(name: string): Markup {
  return markup`<i data-icon="${name}"></i>`;
}

/** Attributes that some buttons lack: what is undefined is left out. */
export function attributes(values: Readonly<Record<string, string | number | boolean | undefined>>): Markup {
  const written = Object.entries(values).flatMap(([name, value]) => {
    if (value === undefined || value === false) return [];
    return value === true ? markup` ${name}` : markup` ${name}="${String(value)}"`;
  });
  return markup`${written}`;
}

/** A button with an icon, and a text where there is one. */
export function action(values: Parameters<typeof attributes>[0], image: string, text = ''): Markup {
  const label = text ? markup`<span>${text}</span>` : '';
  return markup`<button type="button"${attributes(values)}>${icon(image)}${label}</button>`;
}

const stamps = new WeakMap<Element, string>();

/**
 * The only way in which markup gets into the lobby. An element keeps what it has until something else comes; then a
 * button that was in use still is. `kept`: its first child, when that has to stay as it is. Answers whether anything
 * has changed.
 */
export function setMarkup(element: Element, content: Markup, kept: Element | null = null): boolean {
  // What was kept is old by now, and gets its turn when it need not stay any longer.
  const stamp = kept ? `${content.text}, but for its first child` : content.text;
  if (stamps.get(element) === stamp) return false;
  stamps.set(element, stamp);
  const used = usedButton(element);
  if (kept) {
    const whole = document.createElement('div');
    whole.innerHTML = content.text;
    while (kept.nextSibling) kept.nextSibling.remove();
    kept.after(...[...whole.children].slice(1));
  } else element.innerHTML = content.text;
  iconify(element);
  if (used) findAgain(element, used)?.focus({ preventScroll: true });
  return true;
}

function usedButton(element: Element): HTMLElement | null {
  const used = document.activeElement;
  return used instanceof HTMLElement && used !== element && element.contains(used) ? used : null;
}

/** The one with the same data. Compared by values: an id from outside is no part of a selector. */
function findAgain(element: Element, used: HTMLElement): HTMLElement | undefined {
  const data = dataOf(used);
  return [...element.querySelectorAll<HTMLElement>(used.tagName)].find((other) => dataOf(other) === data);
}

function dataOf({ dataset }: HTMLElement): string {
  return JSON.stringify(Object.entries(dataset));
}

function textOf(value: Value): string {
  if (value instanceof Markup) return value.text;
  if (Array.isArray(value)) return value.map(({ text }: Markup) => text).join('');
  return String(value ?? '').replace(/[&<>"']/g, (letter) => ENTITIES[letter] ?? letter);
}
