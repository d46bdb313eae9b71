/*
 * Checks what the fog paints by reading the calls that a recorded canvas context has noted, and
 * checks the predicate that hides things in the fog. Each test builds a page with a few chosen
 * observers and draws it once or several times. The page clock is a fake one, so the time between
 * two drawings is exactly what a test advances.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import { createRenderOptions } from '../../page/renderOptions';
import type { Actor, BattleState } from '../../records/battleTypes';
import { fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { type RecordedContext, recordedContext } from '../testing/recordedContext';
import { drawFog } from './fogCanvas';
import { renderVisibility } from './renderVisibility';

let fog: RecordedContext;

beforeEach(() => {
  fakeDocument();
  vi.useFakeTimers({ toFake: ['performance'] });
  fog = recordedContext(900, 560);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** A battle in which only the given observers look out, beside the barracks. */
function pageOf(observers: Partial<Actor>[], change: Partial<BattleState> = {}): TestPage {
  const s = openedBattle();
  const [sample] = s.units;
  const units = observers.map((own, i) => ({ ...sample, id: `u${i}`, visionRange: 300, ...own }));
  // The change is copied last, so a test can override the defaults, such as the elapsed time of 60
  // that has the fog up.
  Object.assign(s, { elapsed: 60, scouts: [], supportUnits: [], autonomous: [], enemies: [], units }, change);
  const settings = { detail: 'low', material: 'efficient' };
  const renderOptions = createRenderOptions({}, settings, { getItem: () => null, setItem() {} });
  return testPage(s, { fog: fog.context, renderOptions });
}

// The second drawing finds the stamp of the lifted fog unchanged and returns before it clears
// again.
test('there is no fog before the fight, and nothing is painted for it twice', () => {
  const page = pageOf([{ x: 1000, y: 1000 }], { elapsed: 4 });
  drawFog(page);
  drawFog(page);
  expect(fog.of('clearRect')).toHaveLength(1);
  expect(fog.of('fill')).toHaveLength(0);
});

// 1000 and 1001 both round to cell 167 of 6 units, as do 1000 and 999 the other way, so the first
// two observers count as one. The holes begin one range to the west: 1000 - 300 = 700 and 1300 -
// 300 = 1000.
test('observers side by side clear one hole, and a blind one none', () => {
  const here = { x: 1000, y: 1000 };
  drawFog(pageOf([here, { x: 1001, y: 999 }, { x: 1300, y: 1000 }, { x: 1600, y: 1000, visionRange: 0 }]));
  // Further west look out the barracks and its engineers.
  const holes = fog.of('drawImage').map(([, x]) => Number(x));
  expect(holes.filter((x) => x > 600)).toEqual([700, 1000]);
});

// The unit moves by 50, but after 100 ms the old sample still holds, and the moved camera repaints
// it at 1000 - 300 = 700. At 125 ms a new sample gives 750. The last one is due as well, but finds
// the same places and paints nothing.
test('follows its observers 8 times a second and the camera at once', () => {
  const page = pageOf([{ x: 1000, y: 1000 }]);
  const repainted = (): boolean => {
    fog.forget();
    drawFog(page);
    return fog.of('fill').length > 0;
  };
  expect(repainted()).toBe(true);
  page.state.units[0].x += 50;
  vi.advanceTimersByTime(100);
  expect(repainted()).toBe(false);
  page.projection = { ...page.projection, x: 5 };
  expect(repainted()).toBe(true);
  expect(fog.of('drawImage')[0][1]).toBe(700);
  vi.advanceTimersByTime(25);
  expect(repainted()).toBe(true);
  expect(fog.of('drawImage')[0][1]).toBe(750);
  vi.advanceTimersByTime(200);
  expect(repainted()).toBe(false);
});

// The flat fog has an alpha of 204 of 255, which is 0.8. White is thinned to 0.7 of that: 142.8,
// rounded to 143, and 143 / 255 = 0.5607….
test.each([
  { color: '#889ba5', painted: 'rgba(136,155,165,0.8)' },
  { color: '#FFFFFF', painted: 'rgba(255,255,255,0.5607843137254902)' },
])('$color is painted as $painted', ({ color, painted }) => {
  const page = pageOf([]);
  page.renderOptions.fogColor = color;
  drawFog(page);
  expect(fog.of('fillStyle')).toEqual([[painted]]);
});

// Each team's fog is filled on a canvas of its own and then copied, so the page's context sees two
// images and no fill.
test('where both sides have fog in a replay, their layers add up', () => {
  const page = pageOf([], { isReplay: true, replayFogMask: 3 });
  drawFog(page);
  expect(fog.of('drawImage')).toHaveLength(2);
  expect(fog.of('fill')).toHaveLength(0);
});

// At x 3000 the enemy is 2000 units from an observer who sees 300. A step of the battle's time is
// enough for a new predicate.
test('one predicate serves a frame; an enemy not yet found is hidden from it even in sight', () => {
  const page = pageOf([{ x: 1000, y: 1000 }]);
  const sees = renderVisibility(page);
  const enemy = { x: 1010, y: 1000, team: 1, known: true };
  expect(sees(enemy)).toBe(true);
  expect(sees({ ...enemy, known: false } as typeof enemy)).toBe(false);
  expect(sees({ ...enemy, x: 3000 })).toBe(false);
  expect(renderVisibility(page)).toBe(sees);
  page.state.elapsed += 0.05;
  expect(renderVisibility(page)).not.toBe(sees);
});
