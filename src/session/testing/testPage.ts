/*
 * Lets page code run in tests without a browser, by replacing the DOM globals with simple
 * recording objects. fakeDocument installs the globals and returns the lookup by id, through which
 * a test reaches the same elements as the code under test; testPage builds the page record around
 * a given battle state. Call fakeDocument before code that touches document or window. The globals
 * stay replaced until vitest is told to restore them.
 */
import { vi } from 'vitest';
import { createNetworkMotion } from '../../network/motion/networkMotion';
import { type BattlePage, pageValues } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { Camera } from '../../view/camera/camera';
import { Director } from '../../view/camera/cameraDirector';

/** A page element as far as map and readouts use one. */
export class FakeElement {
  readonly attributes = new Map<string, string>();
  readonly classes = new Set<string>();
  /**
   * Values assigned directly, such as style.left, are kept and can be checked. What goes through
   * setProperty is dropped, and getPropertyValue returns undefined.
   */
  readonly style: Record<string, unknown> = { setProperty() {}, getPropertyValue() {} };
  readonly dataset: Record<string, string> = {};
  readonly listeners = new Map<string, (event: object) => void>();
  children: unknown[] = [];
  parent: FakeElement | null = null;
  id = '';
  hidden = false;
  disabled = false;
  checked = false;
  value = '';
  textContent = '';
  readonly classList = {
    add: (name: string) => this.classes.add(name),
    remove: (name: string) => this.classes.delete(name),
    contains: (name: string) => this.classes.has(name),
    // Needs its second argument: without it the name is removed, where a browser would flip it.
    toggle: (name: string, on: boolean) => (on ? this.classes.add(name) : this.classes.delete(name)),
  };

  /** `selector`: what `closest` finds it by. */
  constructor(readonly selector = '') {}
  getAttribute(name: string): string | null {
    return this.attributes.get(name) ?? null;
  }
  setAttribute(name: string, value: string): void {
    this.attributes.set(name, value);
  }
  /**
   * The same 1280 by 800 area at the origin that testPage gives its camera, so page and map pixels
   * coincide.
   */
  getBoundingClientRect() {
    return { left: 0, top: 0, right: 1280, bottom: 800, width: 1280, height: 800 };
  }
  /**
   * Looks at this element only and never climbs to a parent. The selector list is cut at comma and
   * space and compared as text: an element made with '#zoomIn' answers to '#zoomIn, .tool' but not
   * to 'button#zoomIn'.
   */
  closest(selector: string): FakeElement | null {
    return this.selector !== '' && selector.split(', ').includes(this.selector) ? this : null;
  }
  querySelector(): FakeElement | null {
    return null;
  }
  querySelectorAll(): FakeElement[] {
    return [];
  }
  addEventListener(type: string, listener: (event: object) => void): void {
    // Keeps one listener for each type; a second one for the same type replaces the first, so
    // dispatch runs only the last.
    this.listeners.set(type, listener);
  }
  /** What the element's own listener does. */
  dispatch(type: string, event: object = {}): void {
    // The given fields are spread last, so a test can put its own target or preventDefault in
    // place of the defaults. Without a listener for the type nothing happens, and nothing bubbles
    // to the parent.
    this.listeners.get(type)?.({ stopPropagation() {}, preventDefault() {}, target: this, ...event });
  }
  /**
   * The surface answers each property read with a function that returns the surface again, so
   * chained calls such as a gradient's addColorStop go through.
   */
  getContext(): unknown {
    return blankSurface;
  }
  focus(): void {}
  showModal(): void {}
  close(): void {}
  setPointerCapture(): void {}
  append(...added: unknown[]): void {
    this.children.push(...added);
    // Sets the link that remove needs. Strings and other objects are listed as children without a
    // parent, and a child is not taken out of an element it was in before.
    for (const child of added) if (child instanceof FakeElement) child.parent = this;
  }
  replaceChildren(...shown: unknown[]): void {
    this.children = [];
    this.append(...shown);
  }
  after(): void {}
  remove(): void {
    // Builds a new array, so a list of children fetched earlier keeps the removed element. The
    // parent link itself stays.
    if (this.parent) this.parent.children = this.parent.children.filter((child) => child !== this);
  }
  get childElementCount(): number {
    return this.children.length;
  }
  get firstElementChild(): unknown {
    return this.children[0] ?? null;
  }
  get lastElementChild(): unknown {
    return this.children.at(-1) ?? null;
  }
}

/** Takes every call of a drawing and shows nothing. */
const blankSurface: object = new Proxy({}, { get: () => () => blankSurface });

/**
 * Each of these names is made to mean FakeElement, so an instanceof test against any of them holds
 * for every fake element, whatever tag was asked for.
 */
const KINDS = [
  'Element',
  'HTMLElement',
  'HTMLInputElement',
  'HTMLSelectElement',
  'HTMLButtonElement',
  'HTMLCanvasElement',
  'HTMLDialogElement',
];
const DRAWN_KINDS = ['SVGSVGElement', 'SVGGElement', 'SVGPolygonElement'];

/** Stands in for the document of a test without a browser; every id that is asked for exists. */
export function fakeDocument(): (id: string) => FakeElement {
  const elements = new Map<string, FakeElement>();
  const made: FakeElement[] = [];
  const find = (id: string) => {
    // Three sources in turn: an element already handed out for this id, one that the code made
    // with createElement and gave the id, and last a new one. The result is remembered, so
    // repeated lookups give the same object.
    const found = elements.get(id) ?? made.find((one) => one.id === id) ?? new FakeElement(`#${id}`);
    elements.set(id, found);
    return found;
  };
  for (const kind of [...KINDS, ...DRAWN_KINDS]) vi.stubGlobal(kind, FakeElement);
  vi.stubGlobal('document', {
    getElementById: find,
    // push returns the new length, so one less is the index of the element just added: the first
    // push returns 1 and reads made[0].
    createElement: () => made[made.push(new FakeElement()) - 1],
    querySelector: () => null,
    querySelectorAll: () => [],
    body: new FakeElement('body'),
    documentElement: new FakeElement('html'),
    removeEventListener: () => {},
  });
  // A real EventTarget, so listeners on window work and a test can dispatch events to them.
  vi.stubGlobal('window', new EventTarget());
  // Hands out a frame number but never calls back, so a loop that waits for its next frame stands
  // still.
  vi.stubGlobal('requestAnimationFrame', () => 1);
  vi.stubGlobal('cancelAnimationFrame', () => {});
  return find;
}

/** A page whose battle tests change as they need it. */
export type TestPage = BattlePage & { state: BattleState };

/** The page's record around a battle, with a 3D view that never draws. */
export function testPage(state: BattleState, own: Partial<BattlePage> = {}): TestPage {
  // The camera gets its map size and viewport before the page exists, so it can be used for
  // conversions at once.
  const camera = new Camera(WIDTH, HEIGHT);
  camera.layout({ x: 0, y: 0, w: 1280, h: 800 });
  return {
    ...pageValues(state),
    battleQuiet: false,
    camera,
    cameraDirector: new Director(),
    framePump: { wake() {} },
    quickDefense: { pending: null, cancel() {} },
    orderPlacement: { draft: null, move() {}, cancel() {} },
    networkMotion: createNetworkMotion(),
    mobileQuery: { matches: false },
    cameraMotionPreference: { matches: false },
    threeDisabled: false,
    scene: null,
    lobbyUI: null,
    ...own,
  } as unknown as TestPage;
}
