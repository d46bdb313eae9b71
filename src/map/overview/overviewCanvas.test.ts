/*
 * Checks when the canvas is drawn anew and what then appears on it. The tests build a battle page
 * around a recording context, call `drawCanvas` and read back the canvas calls that were made. A
 * `clearRect` stands for a redraw, and known coordinates, texts or widths pick out one thing among
 * all that is drawn. The context is shared within a test, so a test that draws several times calls
 * `forget` where earlier calls would disturb the count.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattlePage } from '../../page/pageState';
import { createRenderOptions } from '../../page/renderOptions';
import type { BattleEvent } from '../../records/battleEvents';
import type { Actor, BattleState, Projectile } from '../../records/battleTypes';
import { fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { type RecordedContext, recordedContext } from '../testing/recordedContext';
import { drawCanvas } from './overviewCanvas';

let canvas: RecordedContext;

beforeEach(() => {
  // Marks fade with the clock, and a busy machine may stop between two drawings.
  vi.useFakeTimers({ toFake: ['performance'] });
  fakeDocument();
  canvas = recordedContext();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A page on which the battle has run for a minute. */
function pageOf(change: (s: BattleState) => void = () => {}, own: Partial<BattlePage> = {}): TestPage {
  const s = openedBattle();
  // These lists are emptied so that a test sees just what it puts there itself; the enemies stay
  // as the battle opened them. `change` runs afterwards and can therefore override any of it.
  Object.assign(s, {
    elapsed: 60,
    phase: 'running',
    units: [],
    scouts: [],
    supportUnits: [],
    autonomous: [],
  });
  change(s);
  const settings = { detail: 'low', material: 'efficient' };
  return testPage(s, {
    ctx: canvas.context,
    renderOptions: createRenderOptions({}, settings, { getItem: () => null, setItem() {} }),
    ...own,
  });
}

test('draws only when something has changed', () => {
  const page = pageOf();
  // The odd parameter list lets both arguments be left out, so `drawn()` is the plain case of an
  // unchanged camera.
  const drawn = (...[observed, cameraChanged]: [undefined?, boolean?]): boolean => {
    canvas.forget();
    drawCanvas(page, observed, cameraChanged);
    return canvas.of('clearRect').length > 0;
  };
  expect(drawn()).toBe(true);
  // Same state, same stamp: nothing to do.
  expect(drawn()).toBe(false);
  // A moved camera forces a drawing although the stamp is the same.
  expect(drawn(undefined, true)).toBe(true);
  page.state.elapsed += 0.05;
  expect(drawn()).toBe(true);
  page.renderOptions.wrecks = 'off';
  expect(drawn()).toBe(true);
  // The rings of a chosen regiment come and go, also while the battle stands still.
  page.flashFormation = { id: 'main_1', duration: 900, until: performance.now() + 900 };
  expect(drawn()).toBe(true);
  // The time has run out, which must cause one last drawing to take the rings away, and then no
  // more.
  page.flashFormation.until = performance.now() - 1;
  expect(drawn()).toBe(true);
  expect(drawn()).toBe(false);
  // A hidden page draws nothing, even though the battle clock has moved on.
  vi.stubGlobal('document', { hidden: true });
  page.state.elapsed += 0.05;
  expect(drawn()).toBe(false);
});

test.each([
  { who: 'a unit of the player’s side', list: 'units', team: 0, seen: false, drawn: true },
  { who: 'a known enemy in sight', list: 'enemies', team: 1, known: true, seen: true, drawn: true },
  { who: 'a known enemy out of sight', list: 'enemies', team: 1, known: true, seen: false, drawn: false },
  { who: 'an enemy not yet found', list: 'enemies', team: 1, known: false, seen: true, drawn: false },
  { who: 'in a replay, any enemy in sight', list: 'enemies', team: 1, replay: 1, seen: true, drawn: true },
  { who: 'in a replay, a side without fog', list: 'units', team: 0, replay: 2, seen: false, drawn: false },
] as const)('$who is drawn: $drawn', ({ list, team, seen, drawn, ...more }) => {
  const page = pageOf((s) => {
    const [sample] = openedBattle().units;
    // Not all rows of the table have this key, so it has to be looked up with `in`. In a replay it
    // stays undefined, which also shows that being known does not matter there.
    const known = 'known' in more ? more.known : undefined;
    // The unusual x serves as a mark: a `translate` to 1234 can be told from those of everything
    // else on the map.
    s[list] = [{ ...sample, team, known, x: 1234, y: 777, hit: undefined } as Actor];
    if ('replay' in more) Object.assign(s, { isReplay: true, replayFogMask: more.replay });
  });
  drawCanvas(page, () => seen);
  expect(canvas.of('translate').some(([x]) => x === 1234)).toBe(drawn);
});

test('a shot from out of sight shows where it is seen, and where it strikes', () => {
  // Flies from x 900 to x 1500. With a start at 59.5, a duration of 1 and the clock at 60, half of
  // the flight is over.
  const shot = { id: 1, kind: 'cannon', from: { x: 900, y: 900 }, target: { x: 1500, y: 900 }, team: 1 };
  const drawn = (more: Partial<Projectile>, seen: boolean): number => {
    const flight = { ...shot, start: 59.5, duration: 1, sourceKnown: false, impacted: false, ...more };
    return drawnIn({ projectiles: [flight as Projectile] }, seen);
  };
  const drawnIn = (battle: Partial<BattleState>, seen: boolean): number => {
    canvas.forget();
    drawCanvas(
      pageOf((s) => void Object.assign(s, battle)),
      () => seen,
    );
    // A blast is an image centred on the target, so its left edge plus half its width must give
    // 1500. Other images on the map are thereby left out.
    const blasts = canvas.of('drawImage').filter(([, x, , width]) => Number(x) + Number(width) / 2 === 1500);
    // The rounded rectangle is the shot in flight, the image its strike; either counts as showing.
    return canvas.of('roundRect').length + blasts.length;
  };
  expect(drawn({}, false)).toBe(0);
  expect(drawn({}, true)).toBe(1);
  // Struck 0.1 s ago and out of sight, yet the blast must show.
  expect(drawn({ impacted: true, impactedAt: 59.9 }, false)).toBeGreaterThan(0);
  // A replay only knows the event of a shot that has struck.
  const impact = {
    id: 1,
    type: 'impact',
    time: 59.9,
    projectileId: 1,
    kind: 'cannon',
    position: shot.target,
  };
  // No projectile is in the list, so the blast can come from the event alone.
  expect(drawnIn({ isReplay: true, events: [impact as BattleEvent] }, false)).toBeGreaterThan(0);
});

test('a clean screen keeps the numbers of the fire points and drops the names', () => {
  const point = { x: 2000, y: 900, radius: 95 };
  const page = pageOf(
    (s) => {
      s.inputMode = { kind: 'fire', points: [{ ...point, remaining: 5, markedAt: 0 }] };
    },
    { fireNumberMarks: new Map([['2000:900', { point, number: 6, at: 0 }]]) },
  );
  const written = () => canvas.of('fillText').map(([text]) => text);
  drawCanvas(page);
  expect(written()).toEqual(expect.arrayContaining(['T1', '6']));
  canvas.forget();
  page.cleanView = true;
  drawCanvas(page);
  // An exact match this time: any further text on the clean screen would fail the test.
  expect(written()).toEqual(['6']);
});

test('over the models of the 3D view lie the annotations alone, drawn anew when one of them changes', () => {
  // Ready and with units that are not null: together with the 3D camera this makes the scene draw
  // the units, and the canvas leaves them out.
  const scene = { ready: true, units: {}, actorDirty: false } as unknown as BattlePage['scene'];
  const page = pageOf(
    (s) => {
      s.units = openedBattle().units;
    },
    { scene, markerShownAt: performance.now() },
  );
  page.camera.overview = false;
  const circles = () => canvas.of('arc').map(([, , radius]) => radius);
  drawCanvas(page);
  expect(circles()).toEqual(expect.arrayContaining(page.state.bases.map((base) => base.captureRadius)));
  // Without a single image on the canvas, no sprite was drawn under the models.
  expect(canvas.of('drawImage')).toEqual([]);
  canvas.forget();
  page.state.elapsed += 1;
  drawCanvas(page);
  // A second of battle time alone must not redraw the annotations, unlike on the flat map.
  expect(canvas.of('clearRect')).toEqual([]);
  page.state.bases[1].captureProgress = 3;
  drawCanvas(page);
  // The capture bar is recognised by its width of 90.
  expect(canvas.of('fillRect').map(([, , width]) => width)).toContain(90);
});
