/*
 * Turns a sideways drag on an open menu into a press of the button that leads on. Pointer or touch
 * events feed the same `begin`, `move` and `finish`; a drag that leads on becomes a `passage`,
 * which stays until the next panel is there. `settle` looks right after the press, and an observer
 * of the `open` attribute calls `slideIn` for panels that come later. Whichever is first to find
 * the new panel clears the passage, so it slides in once. A drag that doesn't lead on lets its
 * panel slide back.
 */
import { openDialogs } from '../page/dialogs';
import { findElement } from '../page/pageElements';
import { slidingPanel } from './slidingPanel';
import { type Direction, leadsOn, offsetOf, PANELS, recognise } from './swipeRules';

/**
 * Lives from the press to its end, or until the movement proves to be scrolling. `x` and `y` are
 * where it began; `offset` is how far the panel is shown pushed, which `offsetOf` derives from the
 * finger's way.
 */
interface Drag {
  panel: HTMLElement;
  pointer: number;
  x: number;
  y: number;
  /** ms of the page. */
  since: number;
  offset: number;
  /** It is a swipe, and nothing else any more. */
  locked: boolean;
}

/** A swipe has led on, and the next panel hasn't come yet. */
interface Passage {
  from: HTMLElement;
  /** In which the new panel goes: 1 comes from the right. */
  direction: Direction;
  offset: number;
  /** The way on still has to be found. */
  pending: boolean;
}

const SNAP_BACK = 145;
const SLIDE_IN = 220;
/** ms in which the press that ends a swipe counts for nothing. */
const DEAF = 450;
const TYPING = 'input:not([type="button"]):not([type="checkbox"]), textarea, select, [contenteditable]';

/** Lets a finger push the menus aside: launch, preparations, rooms, and back. */
export function bindPanelSwipe(): void {
  const motion = slidingPanel();
  let drag: Drag | null = null;
  let passage: Passage | null = null;
  let deafUntil = 0;

  const begin = (target: EventTarget | null, pointer: number, x: number, y: number) => {
    // A new press is meant as such, so its click must count even within the deaf time of the last
    // swipe.
    deafUntil = 0;
    // One drag at a time, and none while the way on is still being found. Text fields keep their
    // own gestures for marking text.
    if (drag || passage?.pending || !(target instanceof Element) || target.closest(TYPING)) return;
    const panel = currentPanel();
    if (!panel || !(panel.contains(target) || target.classList.contains('menu-backdrop'))) return;
    motion.stop();
    // A panel that was still awaited will no longer slide in once the player drags again.
    passage = null;
    drag = { panel, pointer, x, y, since: performance.now(), offset: 0, locked: false };
  };

  /** Answers whether the finger moves the panel. */
  const move = (pointer: number, x: number, y: number): boolean => {
    if (!drag || drag.pointer !== pointer) return false;
    const dx = x - drag.x;
    if (!drag.locked) {
      const meaning = recognise(dx, y - drag.y);
      // Scrolling ends the drag for good, so this finger can't turn into a swipe later. While the
      // meaning is open, the drag stays and the page keeps the event.
      if (meaning === 'scroll') drag = null;
      if (meaning !== 'swipe' || !drag) return false;
      drag.locked = true;
    }
    drag.offset = offsetOf({ panel: drag.panel.id, dx });
    motion.follow(drag.panel, drag.offset);
    return true;
  };

  const finish = (dx: number, dy: number) => {
    if (!drag) return;
    const { panel, offset, locked, since } = drag;
    drag = null;
    motion.hold();
    // Another dialog has opened, or this one has closed, during the drag: the panel is only put
    // straight, and nothing is pressed.
    if (currentPanel() !== panel) {
      motion.clear(panel);
      return;
    }
    // A mere tap isn't locked, so its click goes through.
    if (locked) deafUntil = performance.now() + DEAF;
    const swipe = { panel: panel.id, dx, dy, elapsed: performance.now() - since };
    const control = locked && leadsOn(swipe, panel.offsetWidth) ? wayOn(panel, dx) : null;
    // A push to the left has a negative dx and gives 1: the next panel comes in from the right.
    if (control) void goOn({ from: panel, direction: dx < 0 ? 1 : -1, offset, pending: false }, control);
    else snapBack(panel, offset);
  };

  const goOn = async (next: Passage, control: HTMLElement) => {
    passage = next;
    // Called directly because `click()` would drop the promise. The handler may take a while, and
    // until it ends the panel stays pushed aside and `begin` takes no new drag.
    if (control.id === 'worldBattleButton' && control.onclick) {
      next.pending = true;
      motion.follow(next.from, next.offset);
      try {
        await control.onclick(new MouseEvent('click') as PointerEvent);
      } catch (error) {
        console.error(error);
      }
      next.pending = false;
    } else control.click();
    settle(next);
  };

  const settle = (ended: Passage) => {
    // During the wait the observer may have let the new panel in already; the passage is null
    // then, and nothing is left to do.
    if (passage !== ended) return;
    // If the old panel is still the open one, the press has led nowhere and it slides back.
    if (currentPanel() !== ended.from) {
      slideIn();
      return;
    }
    passage = null;
    snapBack(ended.from, ended.offset);
  };

  const snapBack = (panel: HTMLElement, offset: number) => {
    motion.hold();
    motion.clear(panel);
    motion.slide(panel, offset, 0, SNAP_BACK);
  };

  const slideIn = () => {
    const panel = currentPanel();
    // Where a browser has no dialogs, the page draws their backdrop as an element before them.
    if (panel?.classList.contains('legacy-dialog-open')) {
      panel.previousElementSibling?.classList.add('menu-backdrop');
    }
    // The observer calls this for any dialog that opens or closes; without a passage, or with the
    // old panel still open, nothing slides.
    if (!passage || panel === passage.from) return;
    const { from, direction, offset } = passage;
    motion.hold();
    motion.clear(from);
    // Something else has come, perhaps in front of it: then it must not stay pushed aside.
    if (!panel) return;
    // Cleared only now: when no panel is open yet, the return above keeps the passage for the next
    // call.
    passage = null;
    // The new panel starts where the old one ends. In a window of 390 with a wider panel pushed by
    // -150 it begins 240 to the right and slides to 0.
    const gap = Math.max(0, Math.min(window.innerWidth, panel.offsetWidth) - Math.abs(offset));
    motion.slide(panel, direction * gap, 0, SLIDE_IN);
  };

  const swallowClick = (event: MouseEvent) => {
    // The press made by `goOn` isn't trusted, and a click from the keyboard has detail 0, so both
    // pass. Only a real click within the deaf time is stopped.
    if (!event.isTrusted || event.detail === 0 || performance.now() >= deafUntil) return;
    // One swipe swallows one click at most.
    deafUntil = 0;
    event.preventDefault();
    event.stopImmediatePropagation();
  };

  document.addEventListener('click', swallowClick, true);
  document.addEventListener('dragstart', (event) => {
    // The browser's own dragging of a picture or link would take the pointer away from the swipe.
    if (event.target instanceof Node && currentPanel()?.contains(event.target)) event.preventDefault();
  });
  const fingers = { begin, move, finish, start: () => drag };
  if (typeof PointerEvent === 'function') followPointers(fingers);
  else followTouches(fingers);
  new MutationObserver(slideIn).observe(document.documentElement, {
    attributes: true,
    attributeFilter: ['open'],
    subtree: true,
  });
  // Nothing slides at the start, but an open dialog without browser support gets its backdrop
  // marked.
  slideIn();
}

/** What a finger does, for whatever kind of event tells of it. */
interface Fingers {
  begin(target: EventTarget | null, pointer: number, x: number, y: number): void;
  move(pointer: number, x: number, y: number): boolean;
  finish(dx: number, dy: number): void;
  start(): Drag | null;
}

/**
 * `preventDefault` has no effect in a passive listener, and browsers may treat touchmove on the
 * document as one unless told otherwise.
 */
const CAPTURING = { capture: true, passive: false };

function followPointers({ begin, move, finish, start }: Fingers): void {
  document.addEventListener(
    'pointerdown',
    ({ isPrimary, button, target, pointerId, clientX, clientY }) => {
      if (isPrimary && button === 0) begin(target, pointerId, clientX, clientY);
    },
    true,
  );
  document.addEventListener(
    'pointermove',
    (event) => {
      const taken = move(event.pointerId, event.clientX, event.clientY);
      if (taken && event.cancelable) event.preventDefault();
    },
    CAPTURING,
  );
  const end = (event: PointerEvent) => {
    const drag = start();
    if (drag?.pointer !== event.pointerId) return;
    // A cancelled pointer counts as no way at all, wherever the finger was.
    if (event.type === 'pointercancel') finish(0, 0);
    else finish(event.clientX - drag.x, event.clientY - drag.y);
  };
  document.addEventListener('pointerup', end, true);
  document.addEventListener('pointercancel', end, true);
}

function followTouches({ begin, move, finish, start }: Fingers): void {
  document.addEventListener(
    'touchstart',
    ({ touches, changedTouches: [touch], target }) => {
      // A second finger ends the drag with no distance, so that spreading two fingers isn't taken
      // for a swipe.
      if (touches.length > 1) finish(0, 0);
      else begin(target, touch.identifier, touch.clientX, touch.clientY);
    },
    { capture: true, passive: true },
  );
  document.addEventListener(
    'touchmove',
    (event) => {
      const [touch] = event.changedTouches;
      const taken = move(touch.identifier, touch.clientX, touch.clientY);
      if (taken && event.cancelable) event.preventDefault();
    },
    CAPTURING,
  );
  const end = ({ type, changedTouches: [touch] }: TouchEvent) => {
    const drag = start();
    if (drag?.pointer !== touch.identifier) return;
    if (type === 'touchcancel') finish(0, 0);
    else finish(touch.clientX - drag.x, touch.clientY - drag.y);
  };
  document.addEventListener('touchend', end, true);
  document.addEventListener('touchcancel', end, true);
}

/** The menu that is open, when nothing else is. */
function currentPanel(): HTMLElement | null {
  // A second open dialog makes this null, so a menu can't be pushed from under what lies in front
  // of it.
  const [first, second] = openDialogs();
  return first && !second && PANELS.includes(first.id) ? first : null;
}

/** The button that leads where the panel was pushed. */
function wayOn(panel: HTMLElement, dx: number): HTMLElement | null {
  if (panel.id === 'launchDialog') return findElement('launchDeployment');
  if (panel.id === 'deploymentDialog') return findElement(dx < 0 ? 'worldBattleButton' : 'closeDeployment');
  // Takes the first match in the order of the page, not of the selector, so a plain button that
  // stands directly in the header before the way back would be pressed instead.
  return panel.querySelector<HTMLElement>('.deployment-back, [data-close], header > button');
}
