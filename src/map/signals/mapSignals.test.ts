/*
 * Checks the life of map markers on a fake page: which records are shown, how they are replaced,
 * limited, sent, timed and cleared, and how they stand as pins and as marks in the 3D view.
 * beforeEach makes a fresh page without a network; joinBattle adds one, after which submitted
 * markers go to send and are not shown locally. The clock is faked and moves when a test advances
 * it, while drawMapSignals takes its time as an argument.
 */
import { Scene } from 'three';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import { showBattleNotice } from '../../page/notices';
import type { MarkerRecord } from '../../page/state/signalState';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { shape } from '../../rules/markers/markerShapes';
import { FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { enterCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { syncOfficerSignals } from '../orders/personalLoadout';
import { clearMapSignals, mapSignal, updateSignalGeometry } from './mapSignals';
import { submitMarker } from './markerBar';
import { paintMarker } from './paintMarker';
import { drawMapSignals, standApart } from './signalPins';

// vi.mock is hoisted above the imports, so the modules under test already get these. The last two
// are spies whose calls the tests count or compare.
vi.mock('./markerPin', () => ({ markerPin: () => new FakeElement() }));
vi.mock('../orders/personalLoadout', () => ({ syncOfficerSignals: vi.fn() }));
vi.mock('../../page/notices', () => ({ showBattleNotice: vi.fn() }));

const ARROW = { markerId: 'a1', kind: 'arrow', x: 1000, y: 1000, endX: 2000, endY: 1000, color: 'blue' };
const OWN: MarkerRecord = { ...ARROW, player: 'local' };

let page: TestPage;
/**
 * Accepts by default; clearAllMocks forgets the calls between tests, not this answer.
 */
const send = vi.fn((_: Record<string, unknown>) => true);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout'] });
  fakeDocument();
  const s = openedBattle();
  s.inputMode = { kind: 'none' };
  page = testPage(s);
});

afterEach(() => {
  vi.clearAllMocks();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function joinBattle(): void {
  page.state.network = { player: 'local', room: 'r' };
  Object.assign(page, { lobbyUI: { send } });
}

describe('a marker from another machine', () => {
  // Each case spoils one field of a valid arrow. 'constructor' would pass a plain lookup in an
  // object, and endX 1000 equals x, which leaves length 0 where checkMarkerRecord wants at least
  // 1.
  test.each<[string, Partial<MarkerRecord>]>([
    ['a kind that an object inherits', { kind: 'constructor' }],
    ['a place beside the map', { x: -1 }],
    ['something that is no place', { y: Number.NaN }],
    ['an end without measure', { endX: 1e12 }],
    ['no direction', { endX: 1000 }],
    ['no end', { endX: undefined }],
  ])('with %s is not shown', (_, fault) => {
    mapSignal(page, { ...OWN, ...fault });
    expect(page.mapSignals.size).toBe(0);
  });

  test('replaces the one with its key, and goes with its removal', () => {
    mapSignal(page, OWN);
    mapSignal(page, { ...OWN, x: 500, color: 'mauve' });
    expect([...page.mapSignals.values()]).toMatchObject([{ x: 500, color: 'blue' }]);
    mapSignal(page, { markerId: 'a1', remove: true } as MarkerRecord);
    expect(page.mapSignals.size).toBe(0);
  });
});

test('a player has at most six arrows; those of others do not count', () => {
  // i = 0 belongs to the other player, so five are own: the first submission is the sixth and
  // makes 7 in all, and the next is refused.
  for (let i = 0; i < 6; i++) mapSignal(page, { ...OWN, markerId: `own${i}`, player: i ? 'local' : 'other' });
  const draft = { kind: 'arrow', color: 'blue', x: 100, y: 100, endX: 900, endY: 900 } as const;
  submitMarker(page, draft);
  expect(page.mapSignals.size).toBe(7);
  submitMarker(page, draft);
  expect(page.mapSignals.size).toBe(7);
  expect(showBattleNotice).toHaveBeenCalledWith(page, '该类标记最多6个，请先清除旧标记', 'warning');
});

test('a marker that the session does not take stays in the hand', () => {
  joinBattle();
  page.networkSignal = 'target';
  send.mockReturnValueOnce(false);
  submitMarker(page, { kind: 'target', color: 'blue', x: 100, y: 100 });
  expect(page.networkSignal).toBe('target');
  submitMarker(page, { kind: 'target', color: 'blue', x: 100, y: 100 });
  expect(page.networkSignal).toBe(null);
  // Only the server shows it.
  expect(page.mapSignals.size).toBe(0);
});

test('a colour chosen right after a move is sent with the new place, until the server has shown that', () => {
  joinBattle();
  mapSignal(page, OWN);
  const moved = { ...ARROW, kind: 'arrow', color: 'blue', y: 1200, endY: 1200 } as const;
  // The shown entry still has y 1000; painting must take the sent 1200, or the new colour would
  // carry the marker back to its old place.
  page.sentMarkers.set('a1', moved);
  const paint = () => {
    page.editingMarker = 'a1';
    paintMarker(page, 'red');
    return send.mock.lastCall?.[0];
  };
  expect(paint()).toEqual({ type: 'battle.ping-map', ...moved, color: 'red', transform: true });
  // Now the shown place has caught up with the sent one, so the next message drops transform.
  mapSignal(page, { ...OWN, y: 1200, endY: 1200 });
  expect(paint()).toEqual({ type: 'battle.ping-map', ...moved, color: 'red' });
});

test('a signal shows for two seconds, and the officers hear when it is over', () => {
  mapSignal(page, { kind: 'danger', x: 900, y: 900, player: 'local' });
  const shownAt = performance.now();
  drawMapSignals(page, shownAt + 1999);
  expect(page.mapSignals.size).toBe(1);
  drawMapSignals(page, shownAt + 2000);
  expect(page.mapSignals.size).toBe(0);
  expect(syncOfficerSignals).toHaveBeenCalledTimes(1);
  // The draws above were merely told a later time. This moves the faked clock itself past the 2000
  // ms, so that the timer that informs the officers runs.
  vi.advanceTimersByTime(2050);
  expect(syncOfficerSignals).toHaveBeenCalledTimes(2);
  // A battle that tells anew of all its markers has told its officers before.
  mapSignal(page, OWN, true);
  expect(syncOfficerSignals).toHaveBeenCalledTimes(2);
});

test('in a local drill front lines show their teeth to the enemy, though the player counts as the left side', () => {
  joinBattle();
  const front = { kind: 'front', x: 2000, y: 500, endX: 2000, endY: 1500 } as const;
  // The record says team 0 while the page's own team is 1; in a local session the page's team
  // decides the shape.
  Object.assign(page.state, { localSession: {}, network: { player: 'local', team: 1 } });
  mapSignal(page, { ...front, markerId: 'f', player: 'local', team: 0 });
  expect(page.mapSignals.get('f')?.geometry).toEqual(shape({ ...front, team: 1 }, WIDTH, HEIGHT));
});

test('the end of a battle brings the controls back, or its result would stay unseen', () => {
  enterCommandCleanScreen(page);
  // Clearing before the battle is decided keeps the clean screen; with the phase at victory the
  // same call ends it.
  clearMapSignals(page);
  expect(page.commandCleanHold).toBe(true);
  page.state.phase = 'victory';
  clearMapSignals(page);
  expect(page.commandCleanHold).toBe(false);
  expect(document.body.classList.contains('clean-screen')).toBe(false);
});

test('pins of one place stand side by side, and past the edge one row higher', () => {
  const taken: number[] = [];
  // standApart changes the pin itself and remembers taken places in the shared list. Steps are 34
  // wide: 968 + 34 = 1002 exceeds 1000, so the fourth pin starts again at 900, 38 higher.
  const stand = () => {
    const pin = { x: 900, y: 400 };
    standApart(pin, 1000, taken);
    return [pin.x, pin.y];
  };
  expect([stand(), stand(), stand(), stand(), stand()]).toEqual([
    [900, 400],
    [934, 400],
    [968, 400],
    [900, 362],
    [934, 362],
  ]);
});

test('the 3D view gets one mark on its ground for each shape, and a new view new ones', () => {
  const scene = () => ({ ready: true, scene: new Scene(), drapeMarker: (corners: Float32Array) => corners });
  const first = scene();
  Object.assign(page, { scene: first });
  page.camera.focus({ x: 1500, y: 1000, pitch: 50, projection: 'perspective' }, 4);
  mapSignal(page, OWN);
  const draw = () => {
    drawMapSignals(page, performance.now());
    return page.mapSignals.get('a1')?.mesh;
  };
  const mark = draw();
  expect(draw()).toBe(mark);
  expect(first.scene.children).toEqual([mark]);
  const entry = page.mapSignals.get('a1');
  // The old mark leaves the scene at once and not at the next draw, which then adds a new one.
  if (entry) updateSignalGeometry(page, entry, { endY: 1400 });
  expect(first.scene.children).toEqual([]);
  draw();

  const second = scene();
  Object.assign(page, { scene: second });
  // children is read before draw runs, but it is the same array that draw fills, so the comparison
  // sees the new mark.
  expect(second.scene.children).toEqual([draw()]);
  page.camera.reset();
  // After the reset the mark is kept and merely hidden.
  expect(draw()?.visible).toBe(false);
});
