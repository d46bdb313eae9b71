import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { updateBadges } from '../badges/worldBadges';
import { isPointGiven } from '../cleanScreen/commandCleanScreen';
import { dropMarch } from '../orders/dropChoices';
import { localPoint, pointerOnTerrain } from '../view/mapPoint';
import { setZoom } from '../view/viewControls';
import { onMapKey } from './mapKeys';
import { finishMarkerGesture } from './markerGesture';
import { jumpOnMiniMap } from './miniMapJump';
import { movePointer } from './pointerMove';
import { bringControlsBack, forgetPointerFocus, pressPointer, showPressedButton } from './pointerPress';
import { releasePointer } from './pointerRelease';
import { watchClicks } from './secondClick';

/** Zoom per pixel of wheel travel, as an exponent. */
const WHEEL_ZOOM = -0.0015;

/** What comes under a resting pointer while the map moves: there the wheel zooms too. */
const ON_MAP = '#map, #worldBadges, #orderChoice';

/** Everything that pointers, wheel and keys do on the map. It lasts as long as the page. */
export function installCameraInput(page: BattlePage): void {
  const shell = element('mapShell');
  const map = element('map', SVGSVGElement);
  const miniMap = element('miniMap', SVGSVGElement);
  map.setAttribute('tabindex', '0');
  // Else the browser takes two fingers for a zoom of its own and breaks their gesture off.
  shell.style.touchAction = 'none';

  watchClicks(map);
  shell.addEventListener('pointerdown', (event) => pressPointer(page, event));
  shell.addEventListener('pointermove', (event) => movePointer(page, event));
  for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    shell.addEventListener(end, (event) => releasePointer(page, event));
  }
  // On a touch screen the click that follows would press a control that stands there again by then.
  shell.addEventListener(
    'touchstart',
    (event) => {
      if (page.drag?.restores) event.preventDefault();
    },
    { passive: false },
  );
  // Around the map a cleared screen is empty, and whoever misses a control there presses its place. His order
  // stands as it was given: he doesn't turn it from there.
  document.addEventListener('click', ({ target }) => {
    if (!(target instanceof Node && target.contains(shell)) || !isPointGiven(page)) return;
    page.orderPlacement.cancel();
    bringControlsBack(page);
  });
  map.addEventListener('pointerenter', (event) => enterMap(page, event));
  shell.addEventListener('pointerleave', () => leaveMap(page));
  window.addEventListener('blur', () => dropGestures(page));

  shell.addEventListener('contextmenu', (event) => suppressOnMap(event));
  shell.addEventListener('auxclick', (event) => {
    if (event.button === 1) suppressOnMap(event);
  });
  // The release of a pointer has chosen the badge already; a click by the keyboard goes on to the badges.
  shell.addEventListener(
    'click',
    (event) => {
      if (event.detail > 0 && isIn(event.target, '.world-badge')) event.stopPropagation();
    },
    { capture: true },
  );

  shell.addEventListener(
    'wheel',
    (event) => {
      if (!isIn(event.target, ON_MAP)) return;
      event.preventDefault();
      const zoom = page.camera.zoom * Math.exp(WHEEL_ZOOM * event.deltaY);
      setZoom(page, zoom, localPoint(event), true);
    },
    { passive: false },
  );
  map.addEventListener('keydown', (event) => onMapKey(page, event));
  for (const type of ['keydown', 'blur']) map.addEventListener(type, forgetPointerFocus);
  miniMap.addEventListener('pointerdown', (event) => jumpOnMiniMap(page, miniMap, event));
}

function enterMap(page: BattlePage, event: PointerEvent): void {
  if (globalThis.OrvaneRiVoMobile?.enabled || page.pointers.size > 0) return;
  page.badgePointerInside = pointerOnTerrain(page, event);
  page.badgeActivity = performance.now();
  updateBadges(page);
}

function leaveMap(page: BattlePage): void {
  page.badgePointerInside = false;
  page.orderPlacement.move(null);
  updateBadges(page);
}

/** The window lost the keyboard, and perhaps the end of a gesture with it. */
function dropGestures(page: BattlePage): void {
  dropMarch(page);
  finishMarkerGesture(page, false);
  showPressedButton(null);
}

function suppressOnMap(event: Event): void {
  if (isIn(event.target, '#map, .world-badge')) event.preventDefault();
}

function isIn(target: EventTarget | null, selector: string): boolean {
  return target instanceof Element && target.closest(selector) !== null;
}
