/*
 * Runs the placement wrappers over a small fake overlay and a clock that the tests set by hand.
 * wrapped stacks the three wrappers on plainOverlay, frameAt sets the time and paints one frame,
 * and the shared lists orders and drawn tell what was sent and what is on the surface. beforeEach
 * renews this state before a test builds its overlay.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { BattleState, Point } from '../../records/battleTypes';
import { retainMobileFacing } from './facingPreview';
import type { OrderDraft, OrderPlacement } from './orderPlacement';
import { restorePlacementControls, shrinkPlacementDots } from './placementConfirmation';

const TARGET = { x: 1000, y: 1000 };
const ENEMY = { x: 3000, y: 1000 };

let now: number;
let state: BattleState;
let orders: { command: string; heading: number }[];
/** What a frame left on the surface: "preview" of a draft, "arrow" of a facing alone. */
let drawn: string[];
let overlay: OrderPlacement;

/** The overlay as far as its wrappers meet it: it commits, previews and closes, and would fade by its own rules. */
function plainOverlay(mobile: boolean): OrderPlacement {
  const surface = {
    arc: (...args: number[]) => drawn.push(`arc ${args[2]}`),
    fill: () => drawn.push('arrow'),
    clearRect: () => drawn.splice(0),
    createLinearGradient: () => ({ addColorStop() {} }),
  };
  // Methods the surface lacks become empty functions. Assignments reach the surface itself, so the
  // arc set by shrinkPlacementDots is the one that later calls find.
  const ctx = new Proxy(surface, { get: (target, name) => Reflect.get(target, name) ?? (() => {}) });
  const made = {
    mobile,
    draft: null as OrderDraft | null,
    canvas: { style: {}, width: 800, height: 600 },
    menu: { style: {} },
    ctx,
    camera: { screen: (x: number, y: number) => ({ x: x / 4, y: y / 4, visible: true }) },
    model: { BASES: [{ x: 0, y: 1000 }, ENEMY] },
    // Reads the variable at each call, so a test can swap the battle under an open draft.
    getState: () => state,
    begin(point: Point) {
      this.draft = { point, command: 'rush', era: '1970', heading: 0, facingAt: null } as OrderDraft;
      Object.assign(this.draft, { awayAt: null, closeAt: null, optionChosen: false, menuUntil: now + 3000 });
      // Called through this, so it reaches the wrapped applyDraft once that is installed.
      this.applyDraft();
      this.refresh();
      return true;
    },
    applyDraft() {
      if (this.draft) orders.push({ command: this.draft.command, heading: this.draft.heading });
    },
    refresh() {},
    move() {},
    click: () => false,
    cancel() {
      this.draft = null;
      drawn = [];
    },
    draw() {
      if (!this.draft) return;
      drawn = ['preview'];
      // Closes the draft on either mark, so a preview that survives shows that the wrapper hid
      // both while painting.
      if (this.draft.facingAt !== null || this.draft.awayAt !== null) this.cancel();
    },
  };
  return made as unknown as OrderPlacement;
}

function wrapped(mobile: boolean): OrderPlacement {
  const made = plainOverlay(mobile);
  shrinkPlacementDots(made);
  restorePlacementControls(made, () => now);
  retainMobileFacing(made, () => now);
  return made;
}

function frameAt(time: number): void {
  now = time;
  overlay.draw(now, 800, 600);
}

beforeEach(() => {
  now = 0;
  orders = [];
  drawn = [];
  state = { phase: 'running', activeEra: '1970' } as BattleState;
});

describe('with a mouse', () => {
  beforeEach(() => {
    overlay = wrapped(false);
    overlay.begin(TARGET);
  });

  test('the order goes out at once and again only when the second click turned it', () => {
    expect(orders).toEqual([{ command: 'rush', heading: 0 }]);
    overlay.move({ x: 1000, y: 1300 });
    frameAt(100);
    expect(orders).toHaveLength(1);
    expect(overlay.click({ x: 1000, y: 1300 })).toBe(true);
    expect(orders).toEqual([
      { command: 'rush', heading: 0 },
      { command: 'rush', heading: Math.PI / 2 },
    ]);
    // The facing is already settled, so this click is swallowed: it answers true but sends no
    // third order.
    expect(overlay.click({ x: 500, y: 1000 })).toBe(true);
    expect(orders).toHaveLength(2);
    // The click came at 100, so the draft closes at 1100 and is half faded 150 ms before.
    frameAt(950);
    expect(overlay.canvas.style.opacity).toBe('0.5');
    frameAt(1100);
    expect(overlay.draft).toBeNull();
  });

  test('a pointer that left the map confirms the facing shown last', () => {
    overlay.move({ x: 1000, y: 1300 });
    // Leaving sets awayAt to 0, which is a real time and not an absence; confirmation is due at
    // 1000 and closing at 2000.
    overlay.move(null);
    frameAt(999);
    expect(overlay.canvas.style.opacity).toBe('0.66');
    expect(orders).toHaveLength(1);
    frameAt(1000);
    expect(orders[1]).toEqual({ command: 'rush', heading: Math.PI / 2 });
    expect(drawn).toEqual(['preview']);
    frameAt(1999);
    expect(overlay.draft).not.toBeNull();
    frameAt(2000);
    expect(overlay.draft).toBeNull();
  });

  test('a battle that was replaced gets no order', () => {
    // Equal content in a new object: the changed identity alone ends the draft.
    state = { ...state };
    overlay.move({ x: 1000, y: 1300 });
    expect(overlay.draft).toBeNull();
    expect(orders).toHaveLength(1);
  });
});

test('a phone left alone confirms the order towards the enemy', () => {
  overlay = wrapped(true);
  // The enemy base lies 500 straight towards smaller y, hence the heading of -π/2. begin refreshes
  // at 0, so the idle time ends at 1300 and the draft at 2300.
  overlay.begin({ x: 3000, y: 1500 });
  frameAt(1299);
  expect(orders).toHaveLength(1);
  frameAt(1300);
  expect(orders[1]).toEqual({ command: 'rush', heading: -Math.PI / 2 });
  frameAt(2300);
  expect(overlay.draft).toBeNull();
});

// The era and the delegation are changed in place, so the state stays the same object and its
// identity cannot be what ends the arrow.
test.each([
  ['its time is over', () => {}, 1000],
  ['the era is switched', () => Object.assign(state, { activeEra: '2030' }), 10],
  ['the computer takes over', () => Object.assign(state, { delegated: {} }), 10],
  ['a new order is placed', () => overlay.begin(TARGET), 10],
])('a facing shown alone disappears when %s', (_, happens, at) => {
  overlay = wrapped(true);
  overlay.showFacing(TARGET, 0, '1970');
  frameAt(5);
  expect(drawn).toEqual(['arrow']);
  happens();
  frameAt(at);
  expect(drawn).not.toContain('arrow');
  // A second frame makes sure that the arrow does not come back.
  frameAt(at + 1);
  expect(drawn).not.toContain('arrow');
});

test('dots are drawn at half their size', () => {
  overlay = wrapped(false);
  overlay.ctx.arc(0, 0, 2.4, 0, 6);
  expect(drawn).toEqual(['arc 1.2']);
});
