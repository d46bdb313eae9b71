/*
 * Offers a button that opens a guide laid over the battle map, with a card of goals and a caption
 * beside each control that can be seen. The module's variables hold the one button, the one
 * overlay and their timers, so starting again first clears what is left. While the guide is open,
 * its captions are measured and built anew on each resize and at a fixed interval, because
 * controls may move, appear or vanish.
 */
import { iconButton } from '../../page/iconButton';
import { iconify } from '../../page/icons';
import { newElement } from '../../page/newElement';
import { element, findElement } from '../../page/pageElements';
import type { Point } from '../../records/battleTypes';
import { placeCaptions, type Rect } from './captionLayout';
import { CAPTIONS, GOALS, HINT } from './captions';

const TITLE = '新手指南';
/** ms for which the button offers the guide. */
const OFFERED = 20_000;
/** ms between two looks at where the controls stand. */
const LOOK_AGAIN = 1800;

/** Sides of a caption, and the page width below which it is small. Pixels. */
const CAPTION = 82;
const SMALL_CAPTION = 58;
const NARROW = 800;

const ABOVE_TOOLS = 10;
const BELOW_EDGE = 4;

let button: HTMLButtonElement | null = null;
/**
 * Not null exactly while the guide is open; `openGuide` and `layOutCaptions` rely on that.
 */
let overlay: HTMLElement | null = null;
let expiry: ReturnType<typeof setTimeout> | undefined;
let looking: ReturnType<typeof setInterval> | undefined;

/** Offers the guide for a while. */
export function startGuide(): void {
  // Comes before the check for disabled prompts, so an earlier guide disappears even when no new
  // one is offered.
  resetGuide();
  if (document.body.classList.contains('prompts-disabled')) return;
  button = newElement(
    'button',
    { type: 'button', id: 'beginnerGuideButton', className: 'glass-control' },
    TITLE,
  );
  button.addEventListener('click', openGuide);
  element('mapShell').append(button);
  placeButton();
  window.addEventListener('resize', placeButton);
  // Only a class is added; the button and its listener stay until `resetGuide`.
  expiry = setTimeout(() => button?.classList.add('guide-expired'), OFFERED);
}

/** Opens the guide, or closes it. */
export function openGuide(): void {
  if (overlay) {
    closeGuide();
    return;
  }
  const phone = globalThis.OrvaneRiVoMobile;
  phone?.closeMenus?.();
  document.body.classList.add('beginner-guide-open');
  // They are among what there is to explain.
  phone?.showActions?.();
  const captions = newElement('div', { className: 'guide-captions' });
  overlay = newElement('section', { id: 'beginnerGuide' }, captions, goalCard());
  overlay.setAttribute('aria-label', TITLE);
  // The overlay must be in the page before `layOutCaptions` runs, since every box is measured
  // relative to it.
  element('mapShell').append(overlay);
  iconify(overlay);
  layOutCaptions();
  window.addEventListener('resize', layOutCaptions);
  looking = setInterval(layOutCaptions, LOOK_AGAIN);
}

/**
 * Can be called when nothing is open, as `resetGuide` does. Even then it hides the phone's
 * actions.
 */
export function closeGuide(): void {
  clearInterval(looking);
  window.removeEventListener('resize', layOutCaptions);
  overlay?.remove();
  overlay = null;
  document.body.classList.remove('beginner-guide-open');
  globalThis.OrvaneRiVoMobile?.hideActions?.();
}

/** Takes away the guide and its button. */
export function resetGuide(): void {
  // A timer left running would mark the next button as expired too early, as its callback reads
  // the shared variable.
  clearTimeout(expiry);
  closeGuide();
  window.removeEventListener('resize', placeButton);
  button?.remove();
  button = null;
}

/** Above the screen tools, also while a phone hides them; without them it stays where the styles put it. */
function placeButton(): void {
  const tool = findElement('performanceToggle');
  // A tool without boxes, as under `display: none`, would measure as 0, 0 and pull the button into
  // a corner.
  if (!button || !tool || tool.getClientRects().length === 0) return;
  const shell = element('mapShell').getBoundingClientRect();
  const place = tool.getBoundingClientRect();
  const half = button.offsetHeight / 2;
  // `y` is reckoned as the button's middle. With a height of 40 and the tool 300 below the shell's
  // top it is 300 - 10 - 20 = 270; close to the top, 24 is the least.
  const y = Math.max(half + BELOW_EDGE, place.top - shell.top - ABOVE_TOOLS - half);
  button.style.left = `${place.left + place.width / 2 - shell.left}px`;
  button.style.top = `${y}px`;
}

function goalCard(): HTMLElement {
  return newElement(
    'div',
    { className: 'guide-card' },
    iconButton({ icon: 'x', title: `关闭${TITLE}`, press: closeGuide }),
    newElement('h2', {}, '作战目标'),
    ...GOALS.map((goal) => newElement('p', {}, goal)),
    newElement('h2', {}, '操作提示'),
    newElement('p', {}, HINT),
  );
}

function layOutCaptions(): void {
  const layer = overlay?.querySelector('.guide-captions');
  const card = overlay?.querySelector('.guide-card');
  if (!overlay || !layer || !card) return;
  const area = overlay.getBoundingClientRect();
  // Controls that are absent or hidden drop out here, so `explained` and `places` share their
  // indexes. The order of `CAPTIONS` matters: earlier ones choose their place first.
  const explained = CAPTIONS.flatMap(([selector, name, use]) => {
    const control = document.querySelector(selector);
    if (!control || !isShown(control)) return [];
    // Captions may cover a rotation zone, but avoid other controls where they can.
    const solid = !control.classList.contains('rotation-zone');
    return { name, use, box: boxIn(area, control), solid };
  });
  const small = globalThis.OrvaneRiVoMobile?.enabled || window.innerWidth < NARROW;
  const size = small ? SMALL_CAPTION : CAPTION;
  const places = placeCaptions(explained, boxIn(area, card), area, size);
  const pointers: HTMLElement[] = [];
  const captions: HTMLElement[] = [];
  explained.forEach(({ name, use, box }, i) => {
    const place = places[i];
    // Null means that the control's middle lies outside the overlay.
    if (!place) return;
    pointers.push(...pointerTo(box, place, size));
    captions.push(captionAt(place, size, name, use));
  });
  // Replaces the previous round as a whole, so repeated layouts don't pile up. Pointers come
  // before captions in the layer.
  layer.replaceChildren(...pointers, ...captions);
}

function captionAt({ x, y }: Point, size: number, name: string, use: string): HTMLElement {
  const lines = [newElement('strong', {}, name), newElement('span', {}, use)];
  const caption = newElement('div', { className: 'guide-caption' }, ...lines);
  Object.assign(caption.style, { left: `${x}px`, top: `${y}px`, width: `${size}px`, height: `${size}px` });
  return caption;
}

/** Where controls stand close together, only a line from the edge of one says which of them a caption means. */
function pointerTo({ x, y, width, height }: Rect, place: Point, size: number): HTMLElement[] {
  // `across` and `down` lead from the control's middle to the caption's middle.
  const across = place.x + size / 2 - (x + width / 2);
  const down = place.y + size / 2 - (y + height / 2);
  // The share of that way that lies inside the control. For a 40 by 40 control with its caption 65
  // to the right it is 20 / 65; the line starts 20 from the middle and is 45 long. A zero `down`
  // gives Infinity, which leaves the choice to the width.
  const edge = Math.min(width / 2 / Math.abs(across), height / 2 / Math.abs(down));
  // The caption's middle lies within the control or on its edge, so there is no way left to draw.
  if (edge >= 1) return [];
  const line = newElement('div', { className: 'guide-pointer' });
  Object.assign(line.style, {
    left: `${x + width / 2 + across * edge}px`,
    top: `${y + height / 2 + down * edge}px`,
    width: `${Math.hypot(across, down) * (1 - edge)}px`,
    transform: `rotate(${Math.atan2(down, across)}rad)`,
  });
  return [line];
}

/** Whether it has a place on the page and can be seen there. */
function isShown(control: Element): boolean {
  // An element with `visibility: hidden` still has boxes, so the first test alone would let it
  // through.
  return control.getClientRects().length > 0 && getComputedStyle(control).visibility !== 'hidden';
}

/**
 * From window coordinates to those of the overlay, in which captions and pointers are placed.
 */
function boxIn(area: DOMRect, thing: Element): Rect {
  const { left, top, width, height } = thing.getBoundingClientRect();
  return { x: left - area.left, y: top - area.top, width, height };
}
