/*
 * Plays presses, moves and releases of pointers through the real gesture handlers and checks what
 * becomes of the camera, the orders and the markers. The modules that a gesture calls are replaced
 * by mocks, so a test sees whether they were asked, not what they would do. Small helpers build
 * whole taps, drags and pinches from single events. Tests run on a fresh page and on a fake clock
 * that moves only when they advance it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattlePage } from '../../page/pageState';
import type { MarkerEntry } from '../../page/state/signalState';
import type { Point } from '../../records/battleTypes';
import type { MapMarker } from '../../rules/markers/mapMarkers';
import { FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { activateBadge } from '../badges/badgeActivation';
import { mapClicked } from '../orders/mapTap';
import { canEditMapSignals, ownMarkerAt } from '../signals/markerEditor';
import { onMapKey } from './mapKeys';
import { flushPinch } from './pinchGesture';
import { movePointer } from './pointerMove';
import { pressPointer } from './pointerPress';
import { releasePointer } from './pointerRelease';

// What a gesture leads to stands in other files; here it matters that it is asked for.
vi.mock('../orders/mapTap', () => ({ mapClicked: vi.fn() }));
vi.mock('../badges/badgeActivation', () => ({ activateBadge: vi.fn() }));
vi.mock('../badges/worldBadges', () => ({ updateBadges: vi.fn() }));
vi.mock('../overview/annotationLayers', () => ({ updateMarkers: vi.fn() }));
vi.mock('../commands/orderPrompt', () => ({ updateInput: vi.fn() }));
// By default no marker can be edited, so presses go to the map. The marker tests switch this on
// for themselves.
vi.mock('../signals/markerEditor', () => ({
  canEditMapSignals: vi.fn(() => false),
  ownMarkerAt: vi.fn(),
  editMapSignal: vi.fn(),
  hideMarkerEditor: vi.fn(),
  positionMarkerEditor: vi.fn(),
}));
vi.mock('../signals/mapSignals', async (original) => ({
  ...(await original<object>()),
  // Writes the new values straight into the entry, where the tests read the marker's place.
  updateSignalGeometry: (_: BattlePage, entry: MarkerEntry, values: Partial<MapMarker>) =>
    Object.assign(entry, values),
}));

let page: TestPage;
let map: FakeElement;

beforeEach(() => {
  vi.useFakeTimers({ now: 1000, toFake: ['performance'] });
  map = fakeDocument()('map');
  const s = openedBattle();
  s.inputMode = { kind: 'none' };
  page = testPage(s);
});

afterEach(() => {
  // Forgets the calls but keeps return values that were set. The marker tests set some, and
  // therefore stand at the end: tests after them would find a marker under every press.
  vi.clearAllMocks();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

interface Pointer {
  id?: number;
  button?: number;
  pointerType?: string;
  target?: FakeElement;
}

function pointerEvent(type: string, at: Point, pointer: Pointer): PointerEvent {
  const { id = 1, button = 0, pointerType = 'mouse', target = map } = pointer;
  // The handlers may call this on the event, which is a plain object and has no such method by
  // itself.
  const preventDefault = () => {};
  const place = { clientX: at.x, clientY: at.y };
  return {
    type,
    pointerId: id,
    button,
    pointerType,
    target,
    preventDefault,
    ...place,
  } as unknown as PointerEvent;
}

const press = (at: Point, pointer: Pointer = {}) =>
  pressPointer(page, pointerEvent('pointerdown', at, pointer));
const move = (at: Point, pointer: Pointer = {}) =>
  movePointer(page, pointerEvent('pointermove', at, pointer));
const release = (at: Point, pointer: Pointer = {}) =>
  releasePointer(page, pointerEvent('pointerup', at, pointer));

/**
 * With both points the same this is a tap: the moves are still sent, but cover no distance.
 */
function drag(from: Point, to: Point, pointer: Pointer = {}): void {
  press(from, pointer);
  for (const share of [0.25, 0.5, 0.75, 1]) {
    move({ x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }, pointer);
  }
  release(to, pointer);
}

/** Two fingers, each from one point to another, in steps of a frame. */
function pinch(first: [Point, Point], second: [Point, Point]): void {
  const at = ([from, to]: [Point, Point], t: number) => ({
    x: from.x + (to.x - from.x) * t,
    y: from.y + (to.y - from.y) * t,
  });
  const one = { id: 1, pointerType: 'touch' };
  const two = { id: 2, pointerType: 'touch' };
  press(first[0], one);
  press(second[0], two);
  // Both fingers move before the pinch is worked out, so a step is judged by the new places of
  // both.
  for (let step = 1; step <= 20; step++) {
    move(at(first, step / 20), one);
    move(at(second, step / 20), two);
    flushPinch(page);
  }
  // The second finger leaves first, so for a moment one pointer remains, as with a real hand.
  release(second[1], two);
  release(first[1], one);
}

const LEFT = { x: 600, y: 400 };
const RIGHT = { x: 700, y: 400 };
/**
 * The fingers go from 100 to 700 pixels apart, seven times the distance and more than either zoom
 * limit allows. The next helper is its reverse.
 */
const spread = () => pinch([LEFT, { x: 300, y: 400 }], [RIGHT, { x: 1000, y: 400 }]);
const close = () => pinch([{ x: 300, y: 400 }, LEFT], [{ x: 1000, y: 400 }, RIGHT]);

/**
 * Sets a tilted 3D view with a known centre, pitch and yaw, from which the tests reckon their
 * results.
 */
function lookFrom(zoom: number): void {
  page.camera.focus({ x: 2000, y: 1100, pitch: 60, yaw: 0, projection: 'perspective' }, zoom);
}

describe('a tap', () => {
  // The limit between a tap and a drag lies somewhere from 5 to 7 pixels; a shaking finger must
  // stay below it.
  test.each([
    { moved: 5, orders: 1 },
    { moved: 7, orders: 0 },
  ])('moved by $moved pixels reaches the orders $orders times', ({ moved, orders }) => {
    drag({ x: 500, y: 400 }, { x: 500 + moved, y: 400 }, { pointerType: 'touch' });
    expect(mapClicked).toHaveBeenCalledTimes(orders);
  });

  // The first tap is an order in each case. The second becomes a zoom only if it is both soon and
  // near enough: 330 ms or 30 pixels are too much, and it counts as another order.
  test.each([
    { pause: 300, away: 20, orders: 1, zooms: true },
    { pause: 330, away: 20, orders: 2, zooms: false },
    { pause: 300, away: 30, orders: 2, zooms: false },
  ])('and another after $pause ms, $away pixels away', ({ pause, away, orders, zooms }) => {
    drag({ x: 500, y: 400 }, { x: 500, y: 400 });
    vi.advanceTimersByTime(pause);
    drag({ x: 500 + away, y: 400 }, { x: 500 + away, y: 400 });
    expect(mapClicked).toHaveBeenCalledTimes(orders);
    expect(page.camera.tapAnimation !== null).toBe(zooms);
  });

  // Two quick taps at one place would otherwise zoom, and the second target would be lost.
  test('pairs are orders while a regiment waits for its target', () => {
    page.state.inputMode = { kind: 'formation', id: page.state.formations[0].id };
    for (let i = 0; i < 2; i++) drag({ x: 500, y: 400 }, { x: 500, y: 400 });
    expect(mapClicked).toHaveBeenCalledTimes(2);
    expect(page.camera.tapAnimation).toBeNull();
  });

  test('on a badge chooses its regiment', () => {
    const target = new FakeElement('.world-badge');
    target.dataset.formation = 'f1';
    drag({ x: 500, y: 400 }, { x: 500, y: 400 }, { target });
    // The badge carries no launcher, so its rocket is passed on as undefined.
    expect(activateBadge).toHaveBeenCalledWith(page, { formation: 'f1', rocket: undefined });
    expect(mapClicked).not.toHaveBeenCalled();
  });

  test('with the right button lets go of the selection, but never of the opening targets', () => {
    const { state } = page;
    state.selectedFormation = state.formations[0].id;
    state.inputMode = { kind: 'recon' };
    drag({ x: 500, y: 400 }, { x: 500, y: 400 }, { button: 2 });
    expect(state).toMatchObject({ selectedFormation: null, inputMode: { kind: 'none' } });
    // The same click now meets the goals of the opening, which have to survive it.
    Object.assign(state, { phase: 'targeting', inputMode: { kind: 'deployment', ids: [], index: 0 } });
    drag({ x: 500, y: 400 }, { x: 500, y: 400 }, { button: 2 });
    expect(state.inputMode.kind).toBe('deployment');
  });
});

describe('a drag', () => {
  test('with the left button turns the whole map into a 3D view from above', () => {
    // A drag straight down leaves the whole map in place; it takes the sideways one after it to
    // enter 3D.
    drag({ x: 500, y: 400 }, { x: 500, y: 500 });
    expect(page.camera.overview).toBe(true);
    drag({ x: 500, y: 400 }, { x: 600, y: 400 });
    expect(page.camera).toMatchObject({ overview: false, pitch: 90 });
    // A hundred pixels to the right leave the yaw at 346, which is 14 degrees short of a full
    // circle.
    expect(page.camera.yaw).toBeCloseTo(346);
  });

  test.each([
    ['the right button', { button: 2 }],
    ['a finger', { pointerType: 'touch' }],
  ])('with %s moves the map along', (_, pointer) => {
    lookFrom(3);
    const from = { x: 640, y: 400 };
    const held = page.camera.worldAtFocus(from.x, from.y);
    drag(from, { x: 700, y: 430 }, pointer);
    // The precision of -1 in the check below accepts a difference of less than 5 units.
    const there = page.camera.worldAtFocus(700, 430);
    // On a tilted view the middle of the screen follows exactly, the rest nearly.
    expect(there?.x).toBeCloseTo(held?.x ?? Number.NaN, -1);
    // The map follows the hand to the right, so the camera itself goes west from 2000.
    expect(page.camera.x).toBeLessThan(1950);
    expect(page.camera.yaw).toBe(0);
  });
});

test('a drag moves the flat map with every button when there is no 3D view', () => {
  page.threeDisabled = true;
  page.camera.setZoom(1.8);
  const { x } = page.camera;
  drag({ x: 500, y: 400 }, { x: 600, y: 400 });
  expect(page.camera.overview).toBe(true);
  // Pixels become map units by division through the scale, here the fit times the zoom of 1.8. The
  // camera moves against the hand.
  expect(page.camera.x).toBeCloseTo(x - 100 / (page.camera.fit * 1.8));
});

describe('two fingers', () => {
  // One pair would reach seven times the zoom, but is held at 2 until the fingers are lifted. Only
  // a pair that starts at this limit goes beyond it.
  test('spread on the whole map halt at its largest zoom; the next pair enters 3D', () => {
    spread();
    expect(page.camera).toMatchObject({ overview: true, zoom: 2 });
    spread();
    expect(page.camera.overview).toBe(false);
    expect(page.camera.zoom).toBeGreaterThan(2);
  });

  // The same halt in the other direction: a seventh of zoom 1 is held at 0.6, and the second pair
  // leaves 3D.
  test('brought together halt at the smallest 3D zoom; the next pair brings the whole map back', () => {
    lookFrom(1);
    close();
    expect(page.camera).toMatchObject({ overview: false, zoom: 0.6 });
    close();
    expect(page.camera).toMatchObject({ overview: true, zoom: 1 });
  });

  test('moved up together tilt the view', () => {
    lookFrom(3);
    // The distance between the fingers stays 100, so nothing zooms. Their way of 100 pixels up
    // takes the pitch from 60 to 25.
    pinch([LEFT, { x: 600, y: 300 }], [RIGHT, { x: 700, y: 300 }]);
    expect(page.camera.pitch).toBeCloseTo(25);
    expect(page.camera.zoom).toBe(3);
  });

  test('turned clearly make a 3D view of the whole map, turned by 0.4 of their angle', () => {
    // The line between the fingers turns from level to upright, by 90 degrees, and 0.4 * 90 = 36.
    // They end as far apart as they began.
    pinch([LEFT, { x: 650, y: 350 }], [RIGHT, { x: 650, y: 450 }]);
    expect(page.camera.overview).toBe(false);
    expect(page.camera.yaw).toBeCloseTo(36, 0);
  });

  test('leave a pan without a jump, and no tap', () => {
    lookFrom(3);
    press(LEFT, { id: 1, pointerType: 'touch' });
    press(RIGHT, { id: 2, pointerType: 'touch' });
    // The remaining finger has to start its pan from where it is. Measured from the lifted one,
    // its next move would throw the map by 100 pixels.
    release(LEFT, { id: 1, pointerType: 'touch' });
    const { x, y } = page.camera;
    move(RIGHT, { id: 2, pointerType: 'touch' });
    expect([page.camera.x, page.camera.y]).toEqual([x, y]);
    release(RIGHT, { id: 2, pointerType: 'touch' });
    expect(mapClicked).not.toHaveBeenCalled();
  });
});

test('following events by hand leaves the camera to a drag, not to the keys', () => {
  page.manualEventFollow = true;
  lookFrom(3);
  const { x } = page.camera;
  // While events are followed by hand, the key must leave the camera where it is.
  onMapKey(page, { key: 'ArrowLeft', preventDefault() {} } as KeyboardEvent);
  expect(page.camera.x).toBe(x);
  drag({ x: 500, y: 400 }, { x: 600, y: 400 }, { button: 2 });
  // The drag has ended the following, and from then on the keys count again.
  expect(page.manualEventFollow).toBe(false);
  onMapKey(page, { key: 'ArrowLeft', preventDefault() {} } as KeyboardEvent);
  expect(page.camera.x).toBeLessThan(x);
});

describe('a marker of the player', () => {
  // One mock serves the whole group; the clearing after each test empties its calls, so the first
  // call is that of the running test.
  const send = vi.fn();

  function markerUnderFinger(): MarkerEntry {
    const entry = {
      key: 'm',
      markerId: 'm',
      kind: 'target',
      x: 2000,
      y: 1100,
      color: 'red',
      player: 'local',
    };
    page.mapSignals.set('m', entry as MarkerEntry);
    vi.mocked(canEditMapSignals).mockReturnValue(true);
    // Returned wherever the press lands, so the tests needn't hit the marker's place on the
    // screen.
    vi.mocked(ownMarkerAt).mockReturnValue(entry as MarkerEntry);
    return entry as MarkerEntry;
  }

  test('moves with the pointer, and that is no tap', () => {
    const marker = markerUnderFinger();
    drag({ x: 640, y: 400 }, { x: 740, y: 400 });
    // On the whole map at zoom 1 a pixel is 1 / fit units, so 100 pixels to the right add 100 /
    // fit to the 2000.
    expect(marker.x).toBeCloseTo(2000 + 100 / page.camera.fit);
    expect(mapClicked).not.toHaveBeenCalled();
  });

  test('stays when the press brings the controls back, without which it can not be seen', () => {
    const marker = markerUnderFinger();
    // The press is used up by ending the hold, and the drag that follows it must not take the
    // marker along.
    page.commandCleanHold = true;
    drag(LEFT, RIGHT);
    expect([page.commandCleanHold, marker.x]).toEqual([false, 2000]);
  });

  test('goes back when the gesture is broken off', () => {
    const marker = markerUnderFinger();
    press(LEFT);
    move(RIGHT);
    expect(marker.x).not.toBe(2000);
    // A cancelled pointer is no release: the marker returns to the place it had before the press,
    // not to the last one it was moved to.
    releasePointer(page, pointerEvent('pointercancel', RIGHT, {}));
    expect(marker.x).toBe(2000);
  });

  test('waits for the server in a shared battle', () => {
    const marker = markerUnderFinger();
    // The marker must belong to the same player as the network's, or it would not be his own to
    // move.
    marker.player = 'me';
    page.state.network = { player: 'me' };
    page.lobbyUI = { send } as unknown as BattlePage['lobbyUI'];
    drag({ x: 640, y: 400 }, { x: 740, y: 400 });
    // The entry keeps its old place, while the message carries the new one.
    expect(marker.x).toBe(2000);
    expect(send.mock.calls[0][0]).toMatchObject({ type: 'battle.ping-map', markerId: 'm', transform: true });
    expect(send.mock.calls[0][0].x).toBeCloseTo(2000 + 100 / page.camera.fit);
  });
});
