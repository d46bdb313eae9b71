/*
 * Drives the long-press drag through synthetic pointer events on a stubbed window, without a
 * browser. `send` dispatches an event and reports whether it was left alone, while fake timers
 * decide when a press has lasted long enough. Lifting and placing are mocks, so the tests read the
 * gesture's outcome from their calls. The module keeps its press state from one test to the next,
 * so each test has to end with no press under way.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Point } from '../../records/battleTypes';
import { HOLD, JITTER, mountButtonDrag } from './buttonDrag';
import { liftButton, placeButton } from './liftedButton';

// How a button leaves its layout is a matter of the browser; here it matters when it does.
vi.mock('./liftedButton', () => ({
  liftButton: vi.fn((button: object) => ({ button, place: { x: 0, y: 0 } })),
  placeButton: vi.fn(),
  forgetLostButtons: vi.fn(),
  settleButtons: vi.fn(),
  viewport: vi.fn(),
}));

/** A button, or what stands in one: as much of it as a press asks for. */
class FakeButton extends EventTarget {
  readonly isConnected = true;
  readonly classList = { add() {}, remove() {} };
  /** `within`: the selectors of what it lies in. */
  constructor(readonly within = '') {
    super();
  }
  /**
   * Splits the selector list at ', ', as the module joins it, and matches whole parts. It answers
   * with itself for any list that names 'button', so the fake counts as pressable.
   */
  closest(selector: string): FakeButton | null {
    const parts = selector.split(', ');
    return parts.includes('button') || parts.includes(this.within) ? this : null;
  }
  getClientRects = () => [{}];
  setPointerCapture() {}
  hasPointerCapture = () => false;
}

let button: FakeButton;

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 });
  // The `PointerEvent` key makes mounting choose the pointer listeners over the touch and mouse
  // ones. Each test gets a new window, so the listeners have to be mounted again.
  vi.stubGlobal('window', Object.assign(new EventTarget(), { PointerEvent: Event }));
  vi.stubGlobal('document', Object.assign(new EventTarget(), { getElementById: () => null }));
  // The press handler ignores a target that is no `Element`, so the fake has to pass that check.
  vi.stubGlobal('Element', FakeButton);
  vi.stubGlobal('PointerEvent', Event);
  vi.stubGlobal('getComputedStyle', () => ({ visibility: 'visible', pointerEvents: 'auto' }));
  button = new FakeButton();
  mountButtonDrag();
});

afterEach(() => {
  // Whatever a test leaves under the finger ends here: the module lives as long as its page.
  window.dispatchEvent(new Event('blur'));
  // Clears the recorded calls but keeps the mock implementations. The blur above has to come
  // before the globals are restored, since its listener sits on the stubbed window.
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Answers whether the rest of the page hears of it. */
function send(type: string, { x, y }: Point, target = button, pointerId = 1): boolean {
  const event = new Event(type, { cancelable: true });
  for (const [name, value] of Object.entries({ target, pointerId, button: 0, clientX: x, clientY: y })) {
    // An own property shadows the event's read-only `target`, which dispatching on the window
    // would otherwise make the window itself.
    Object.defineProperty(event, name, { value });
  }
  return window.dispatchEvent(event);
}

const START = { x: 100, y: 100 };

test.each([
  { held: HOLD - 1, moved: 0, lifts: false },
  { held: HOLD, moved: 0, lifts: true },
  { held: HOLD, moved: JITTER, lifts: true },
  { held: HOLD, moved: JITTER + 1, lifts: false },
])('a press of $held ms that moves by $moved pixels lifts the button: $lifts', ({ held, moved, lifts }) => {
  send('pointerdown', START);
  // The finger moves before the time runs out: 14 pixels are still a tremble, 15 end the press and
  // its timer.
  send('pointermove', { x: 100 + moved, y: 100 });
  vi.advanceTimersByTime(held);
  expect(liftButton).toHaveBeenCalledTimes(lifts ? 1 : 0);
  // A button that stayed is pressed as ever.
  send('pointerup', START);
  expect(send('click', START)).toBe(!lifts);
});

test('a lifted button follows its finger only, and the click that ends the drag presses nothing', () => {
  send('pointerdown', START);
  vi.advanceTimersByTime(HOLD);
  expect(send('pointermove', { x: 130, y: 90 })).toBe(false);
  expect(send('pointermove', { x: 400, y: 400 }, button, 2)).toBe(true);
  // The place is the button's own plus the finger's way: 130 − 100 and 90 − 100. The second
  // pointer adds no call.
  expect(vi.mocked(placeButton).mock.calls.map(([, place]) => place)).toEqual([{ x: 30, y: -10 }]);
  send('pointerup', { x: 130, y: 90 });
  expect(send('click', START)).toBe(false);
  // The first click used up the waiting time, so this one gets through although no time has
  // passed.
  expect(send('click', START)).toBe(true);
});

test('a press soon after a drag counts again', () => {
  send('pointerdown', START);
  vi.advanceTimersByTime(HOLD);
  send('pointerup', START);
  // A new press clears the wait for the click of the drag before it.
  send('pointerdown', START);
  send('pointerup', START);
  expect(send('click', START)).toBe(true);
});

test('a second finger ends the drag and starts none', () => {
  send('pointerdown', START);
  vi.advanceTimersByTime(HOLD);
  // While a press is under way, another one just ends it and is swallowed, so the second hold has
  // no timer to run out.
  expect(send('pointerdown', START, new FakeButton(), 2)).toBe(false);
  vi.advanceTimersByTime(HOLD);
  send('pointermove', { x: 130, y: 90 });
  expect(liftButton).toHaveBeenCalledTimes(1);
  expect(placeButton).not.toHaveBeenCalled();
});

test.each(['#worldBadges', '.battle-map-signals', '#battleClock', '[inert]'])(
  'nothing in %s can be torn off',
  (place) => {
    // The place is checked as the finger comes down, so the hold never starts.
    send('pointerdown', START, new FakeButton(place));
    vi.advanceTimersByTime(HOLD);
    expect(liftButton).not.toHaveBeenCalled();
  },
);
