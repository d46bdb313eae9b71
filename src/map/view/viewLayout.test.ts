/*
 * Checks how the map is fitted to its shell and how the view controls move the camera. Every test
 * gets a fake document and a page with an opened battle of its own, so a test may change both
 * freely. Nothing is laid out by itself here: a test changes the page, calls layoutView and then
 * reads the camera, the page and the fake elements.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { centroid } from '../../battle/state/forces';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattlePage } from '../../page/pageState';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { keepFlat } from '../../session/frame/frameCamera';
import { type FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { focusSelected, setZoom, toggleMapMode } from './viewControls';
import { layoutView, viewport } from './viewLayout';

let page: TestPage;
let find: (id: string) => FakeElement;

beforeEach(() => {
  find = fakeDocument();
  page = testPage(openedBattle());
});

afterEach(() => {
  vi.unstubAllGlobals();
});

// With a shell of 700 by 400 and a panel of 200, the margins leave 700 - 16 = 684, and the place
// beside the panels is 700 - 200 - 28 = 472 wide and 400 - 182 = 218 high.
test.each([
  { phone: true, narrow: false, rect: { x: 0, y: 0, w: 700, h: 400 } },
  { phone: false, narrow: false, rect: { x: 8, y: 8, w: 684, h: 384 } },
  { phone: false, narrow: true, rect: { x: 8, y: 106, w: 472, h: 218 } },
])('the map leaves room for panels: phone $phone, narrow $narrow', ({ phone, narrow, rect }) => {
  expect(viewport(700, 400, phone, narrow, 200)).toEqual(rect);
  // In a shell of 90 by 90 the place beside the panels would be 90 - 200 - 28 = -138 wide, so the
  // floor of 80 holds. The phone has no margins and keeps its 90.
  expect(viewport(90, 90, phone, narrow, 200)).toMatchObject({ w: phone ? 90 : 80, h: phone ? 90 : 80 });
});

test('the map of a small window takes back the room of a command panel that waits in its drawer', () => {
  Object.assign(page, { mobileQuery: { matches: true } });
  const panel = { left: 1080, top: 0, right: 1280, bottom: 800, width: 200, height: 800 };
  find('commandPanel').getBoundingClientRect = () => panel;
  layoutView(page);
  expect(page.camera.rect.w).toBe(1280 - 200 - 28);
  document.body.classList.add('immersive');
  layoutView(page);
  // The panel still measures 200 pixels here; the class alone makes its width count as 0.
  expect(page.camera.rect.w).toBe(1280 - 28);
});

test('the flat layers follow the camera on the whole map', () => {
  layoutView(page);
  const { a, x } = page.projection;
  expect(page.renderSize).toEqual({ w: 1280, h: 800, dpr: 1 });
  expect(a * 1000 + x).toBeCloseTo(page.camera.screen(1000, 500).x);
  expect(find('worldScene').getAttribute('transform')).toContain(`matrix(${a} 0 0 ${a} ${x}`);
  expect(find('lensMetrics').textContent).toBe('40mm · 90° · 1.0×');
  expect([find('zoomOut').disabled, find('zoomIn').disabled]).toEqual([true, false]);
});

test('a moving 3D camera lays nothing out until the shell or the view changes', () => {
  page.scene = { ready: true } as BattlePage['scene'];
  page.camera.focus({ x: 2000, y: 1000, pitch: 40 }, 3);
  layoutView(page);
  expect(page.renderSize).toMatchObject({ w: WIDTH, h: HEIGHT });
  expect(find('mapShell').classes).toContain('three-terrain');

  // A new layout puts a new object into renderSize, so the same object afterwards proves that the
  // ground was left alone. The stamp and the flag below are marks which a layout would wipe out.
  const ground = page.renderSize;
  page.overlayStamp = 'drawn';
  page.readoutsDue = false;
  page.camera.x = 2400;
  layoutView(page);
  expect(page.renderSize).toBe(ground);
  expect(page.overlayStamp).toBe('drawn');
  expect(page.readoutsDue).toBe(false);

  page.camera.reset();
  layoutView(page);
  // Back on the flat map the canvases change from the size of the ground to that of the shell.
  // They lose their picture, and the stamp is cleared with the fog.
  expect(page.overlayStamp).toBe('');
  expect(page.readoutsDue).toBe(true);
  expect(find('sceneCanvas').hidden).toBe(true);
});

test('the buttons zoom the whole map to its stop and then into 3D', () => {
  // 1.35 and 1.35 × 1.35 = 1.8225 lie below the stop. The third press asks for about 2.46 and gets
  // 2.
  const zooms = Array.from({ length: 4 }, () => {
    setZoom(page, page.camera.zoom * 1.35);
    return page.camera.zoom;
  });
  expect(zooms.map((zoom) => zoom.toFixed(4))).toEqual(['1.3500', '1.8225', '2.0000', '2.0000']);
  expect(page.camera).toMatchObject({ overview: false, entryTilt: true });
});

test('the map button goes to the last 3D view and back', () => {
  toggleMapMode(page);
  expect(page.camera).toMatchObject({ overview: false, zoom: 5, pitch: 10, x: page.state.bases[0].x });
  // A mark on the 3D view: the third press must bring back this x, not fly to the barracks as the
  // first one did.
  page.camera.x = 1234;
  toggleMapMode(page);
  expect(page.camera.overview).toBe(true);
  toggleMapMode(page);
  expect(page.camera).toMatchObject({ overview: false, x: 1234 });
});

test('without a 3D view everything stays on the flat map, at the place that was asked for', () => {
  page.threeDisabled = true;
  page.state.selectedFormation = page.state.formations[2].id;
  const { x } = centroid(page.state, page.state.formations[2]);
  focusSelected(page);
  // focusSelected asks for a zoom of at least 4 and doesn't look at threeDisabled. Only keepFlat
  // brings the camera back to the flat map, while setZoom below limits 5 to 2 by itself.
  keepFlat(page);
  expect(page.camera).toMatchObject({ overview: true, zoom: 2, x });
  setZoom(page, 5);
  expect(page.camera).toMatchObject({ overview: true, zoom: 2 });
});

// The strip to the right of the panel counts as covered, too: 1280 - 1072 = 208. A hidden panel
// measures 0 from the left edge, which without the check of its width would cover all 1280 pixels.
test.each([
  { panel: { width: 200, left: 1072 }, covered: '208px' },
  { panel: { width: 0, left: 0 }, covered: '0px' },
])('in a small window a panel of $panel.width pixels covers $covered of the map', ({ panel, covered }) => {
  Object.assign(page, { mobileQuery: { matches: true } });
  find('commandPanel').getBoundingClientRect = () => panel as DOMRect;
  const written = vi.fn();
  find('mapShell').style.setProperty = written;
  layoutView(page);
  expect(written).toHaveBeenCalledWith('--control-obstruction', covered);
});
