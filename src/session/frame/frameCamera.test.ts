/*
 * Runs moveCamera and keepFlat on a test page and reads back where the camera ended up and which
 * follow flags were set. The cases start from runningPage, whose battle is in the running phase
 * because shots and the opening flight stop outside it. A fake document is put up before each
 * test, and the stubs are removed after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { cameraInput } from '../../map/view/cameraOwnership';
import { followEvents } from '../../map/view/eventFollow';
import type { BattlePage } from '../../page/pageState';
import type { BattleState, Finale } from '../../records/battleTypes';
import { fakeDocument, type TestPage, testPage } from '../testing/testPage';
import { keepFlat, moveCamera } from './frameCamera';

beforeEach(() => {
  fakeDocument();
});
afterEach(() => {
  vi.unstubAllGlobals();
});

function runningPage(fields: Partial<BattleState> = {}, parts: Partial<BattlePage> = {}): TestPage {
  return testPage(Object.assign(M.create(), { phase: 'running', ...fields }), parts);
}

test('without a 3D view the camera stays on the flat map, at the place it was sent to', () => {
  const page = runningPage({}, { threeDisabled: true });
  page.camera.focus({ x: 900, y: 700, pitch: 54, yaw: 0, projection: 'perspective' }, 2.7);
  keepFlat(page);
  // The place is kept, while the zoom of 2.7 is cut to 2, the most that keepFlat allows.
  expect(page.camera.snapshot()).toMatchObject({ x: 900, y: 700, zoom: 2, projection: 'orthographic' });
  expect(page.viewDirty).toBe(true);
});

test('a barracks that blows up draws the view once; then it is the player’s again', () => {
  // One second after the finale's start at 600, within the five seconds in which the camera still
  // turns.
  const page = runningPage({ elapsed: 601 });
  const [, enemy] = page.state.bases;
  page.state.finale = {
    baseId: enemy.id,
    reason: 'barracks_destroyed',
    start: 600,
    complete: false,
  } as Finale;
  moveCamera(page, 0.05, 0);
  expect(page.camera.snapshot()).toMatchObject({ x: enemy.x, y: enemy.y, zoom: 2.7, pitch: 54 });
  // The second call finds finalBase equal to the finale's start, so the reset camera is left
  // alone.
  page.camera.reset();
  moveCamera(page, 0.05, 0);
  expect(page.camera.zoom).toBe(1);
});

// With 10 battle seconds gone, the deadline becomes 70; input during the opening leaves it at
// null.
test.each([
  [false, 70],
  [true, null],
])('events are followed a minute after the opening, unless the player took over (%s)', (input, due) => {
  const page = runningPage({ elapsed: 10 }, { openingHadInput: input });
  // A step of 0.05 takes the flight from 14.99 to 15.04, where its pose counts as done.
  page.openingCamera = { elapsed: 14.99, from: page.camera.snapshot() };
  moveCamera(page, 0.05, 0);
  expect(page).toMatchObject({ openingCamera: null, openingAutoAt: due, autoEventsCancelled: true });
});

test('the opening flight comes down where it began, as its view was prepared', () => {
  const page = runningPage({ elapsed: 10 });
  const from = page.camera.snapshot();
  page.openingCamera = { elapsed: 14.99, from };
  moveCamera(page, 0.05, 0);
  expect(page.camera.snapshot()).toMatchObject({ x: from.x, y: from.y, zoom: 2.2, pitch: 20, yaw: -60 });
});

test('who asks for events during the opening goes on following them, and can end it', () => {
  const page = runningPage({ elapsed: 10 });
  followEvents(page, true, true);
  page.openingCamera = { elapsed: 14.99, from: page.camera.snapshot() };
  moveCamera(page, 0.05, 0);
  // With manualEventFollow set, the end of the flight skips the followEvents call that would
  // switch following off.
  expect([page.manualEventFollow, page.autoEventsCancelled]).toEqual([true, false]);
  cameraInput(page, 'zoom');
  expect([page.manualEventFollow, page.autoEventsCancelled]).toEqual([false, true]);
});

test('a shot that begins near the whole map stays in 3D', () => {
  const page = runningPage();
  // Starts in perspective at a low zoom, where a shot's pose without a projection could drop the
  // camera to the flat map.
  page.camera.focus({ x: 900, y: 700, pitch: 40, projection: 'perspective' }, 0.8);
  page.cameraDirector.start(
    page.camera.snapshot(),
    { x: 2000, y: 900 },
    { width: M.WIDTH, height: M.HEIGHT },
  );
  moveCamera(page, 0.01, 0);
  expect(page.camera.is3D).toBe(true);
});
