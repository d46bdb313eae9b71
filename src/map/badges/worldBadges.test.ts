/*
 * Checks where the badges stand from pass to pass, when they show, and how long a regiment chosen
 * by its badge waits. Before each test the clock, the document, the battle and the page are made
 * anew, so no displacement passes from one test to the next. Most tests move whole regiments with
 * gather, run a pass through places and compare the screen positions. The two tables at the end
 * set the page's fields by hand instead of tapping.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattlePage } from '../../page/pageState';
import type { Badge } from '../../page/state/badgeState';
import type { BattleState } from '../../records/battleTypes';
import { FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { badgesRevealed } from './badgeReveal';
import { positionQuickDefend } from './quickButtonPlacement';
import { updateBadges } from './worldBadges';

// Leaves only the badges in a pass: updateBadges calls the facility tags each time, and nothing
// here looks at them.
vi.mock('./facilityTags', () => ({ updateFacilityTags() {} }));

let page: TestPage;

beforeEach(() => {
  vi.useFakeTimers({ now: 10_000, toFake: ['performance'] });
  // The faked performance.now counts from 0 when it is installed, so this brings it to 10 000, the
  // moment the tables below reckon with.
  vi.advanceTimersByTime(10_000);
  fakeDocument();
  // Every badge measures 44 pixels.
  for (const side of ['offsetWidth', 'offsetHeight']) {
    // The placement measures the buttons by these two properties. With 44 and a gap of 4,
    // neighbours stand 48 apart.
    Object.defineProperty(FakeElement.prototype, side, { value: 44, configurable: true });
  }
  const s = openedBattle(3);
  s.inputMode = { kind: 'none' };
  page = testPage(s);
  page.size = { w: 1280, h: 800, dpr: 1 };
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Everybody of a regiment at one place. */
function gather(index: number, x: number, y: number): void {
  const { id } = page.state.formations[index];
  for (const unit of page.state.units) if (unit.formationId === id) Object.assign(unit, { x, y });
}

/**
 * Forces the pass, so that no time has to go by between two calls. The result follows the order in
 * which the badges were built, not the one in which they were placed.
 */
function places(): { x: number; y: number }[] {
  updateBadges(page, true);
  return page.badges.map(({ x, y }) => ({ x, y }));
}

function overlap(a: Badge, b: Badge): boolean {
  // Exactly 44 apart is no overlap, in agreement with isFree at a gap of 0.
  return Math.abs(a.x - b.x) < 44 && Math.abs(a.y - b.y) < 44;
}

describe('the badges of regiments', () => {
  test('that stand together are placed side by side, and stay so on the march', () => {
    for (const index of [0, 1]) gather(index, 2000, 1100);
    gather(2, 3000, 400);
    const [first, second] = places();
    // Equal widths are placed in building order, so the second badge has to yield. Left and right
    // are equally far; the left is tried first, and a later place has to be nearer to win.
    expect(second.x - first.x).toBeCloseTo(-48);
    expect(second.y).toBeCloseTo(first.y);
    for (const index of [0, 1]) gather(index, 2600, 1500);
    const [moved, beside] = places();
    // Proves that the badges did move; otherwise the next line would also hold for two that stood
    // still.
    expect(moved.x).toBeGreaterThan(first.x + 50);
    expect(beside.x - moved.x).toBeCloseTo(-48);
  });

  test('that meet on the way make room for each other', () => {
    gather(0, 1500, 1100);
    gather(1, 2500, 1100);
    gather(2, 3500, 1100);
    places();
    // The first regiment marches through both others in steps of 50, with a check after each, so
    // that a cover lasting a single step is caught too.
    for (let x = 1500; x <= 3500; x += 50) {
      gather(0, x, 1100);
      places();
      const [a, b, c] = page.badges;
      expect([overlap(a, b), overlap(b, c), overlap(a, c)]).toEqual([false, false, false]);
    }
  });

  test('that stand in a crowd do not change sides while it stirs', () => {
    let jumps = 0;
    let last: { x: number; y: number }[] = [];
    for (let step = 0; step < 200; step++) {
      // The outer regiments close in from 600 to 0 by step 60. For the other 140 steps all three
      // only tremble about one point, and there a badge has no reason to jump.
      const apart = Math.max(0, 600 - 10 * step);
      gather(0, 2000 - apart, 1100 + 15 * Math.sin(step));
      gather(1, 2000 + apart, 1100 + 15 * Math.sin(2 * step));
      gather(2, 2000 + 15 * Math.sin(step / 2), 1100);
      const now = places();
      // In the first step the earlier list is empty and nothing is counted. Afterwards a move of
      // more than 30 pixels in one pass is a jump.
      jumps += last.filter(({ x, y }, i) => Math.hypot(now[i].x - x, now[i].y - y) > 30).length;
      last = now;
    }
    // Two badges have to let each other pass when their regiments meet.
    expect(jumps).toBeLessThan(4);
  });

  test('keep their places when a shared battle comes as a new record, and forget them with the battle', () => {
    // Each call gives a new object, as a snapshot does. Only the match id tells whether it is
    // still the same battle.
    const shared = (matchId: string): BattleState => ({
      ...page.state,
      network: { player: 'a', room: 'r', matchId },
    });
    page.state = shared('one');
    for (const index of [0, 1, 2]) gather(index, 2000, 1100);
    const before = places();
    // Alone the second regiment would have its badge over itself.
    gather(0, 3000, 400);
    gather(2, 1000, 400);
    page.state = shared('one');
    // The regiment stands alone now, but its displacement outlives the new record because room,
    // player and match are the same.
    expect(places()[1]).toEqual(before[1]);
    page.state = shared('two');
    // Another match clears the displacements: the badge returns over its regiment, 48 to the right
    // of where it had stepped aside.
    expect(places()[1].x).toBeCloseTo(before[1].x + 48);
  });

  test('stay where they are while a finger is about to choose one', () => {
    const before = places();
    // With a badge under an unmoved finger, updateBadges returns before it places anything, even
    // when forced.
    page.drag = { badge: { formation: page.state.formations[0].id } } as BattlePage['drag'];
    gather(0, 3000, 1100);
    expect(places()).toEqual(before);
  });
});

// Taken at 10 000: activity at 9000 is 1000 ms old and within the rest of 2000, activity at 7000
// is not. A tap time of 10 001 is still running.
test.each<[string, Partial<BattlePage>, boolean]>([
  ['nobody touches the map', {}, false],
  ['the mouse moves over it', { badgePointerInside: true, badgeActivity: 9000 }, true],
  ['the mouse rests on it', { badgePointerInside: true, badgeActivity: 7000 }, false],
  ['a finger has tapped', { badgeTapTouch: true, badgeTapUntil: 10_001 }, true],
  ['a click has selected, and the mouse has left', { badgeTapUntil: 10_001 }, false],
  ['a regiment waits for its point', { commandCleanHold: true, badgeOrderSelected: true }, true],
  ['guns wait for theirs', { commandCleanHold: true, badgePointerInside: true, badgeActivity: 9999 }, false],
])('whether the badges show while %s', (_, own, shown) => {
  expect(badgesRevealed({ ...page, ...own }, 10_000)).toBe(shown);
});

// The choice ends after 2000 ms. At 1900 a strength of 0.05 is left, which is enough to keep the
// regiment.
test.each([
  { waits: 'for two seconds', after: 2001, own: {}, selected: null },
  { waits: 'less', after: 1900, own: {}, selected: 'main_1' },
  { waits: 'while its route is drawn', after: 2001, own: { stroke: {} }, selected: 'main_1' },
  {
    waits: 'while its order is turned',
    after: 2001,
    own: { orderPlacement: { draft: {} } },
    selected: 'main_1',
  },
])('a regiment chosen by its badge waits $waits', ({ after, own, selected }) => {
  // Builds the badges first, so that positionQuickDefend finds one for the chosen regiment.
  updateBadges(page, true);
  page.state.selectedFormation = 'main_1';
  page.state.inputMode = { kind: 'formation', id: 'main_1' };
  // The row's own fields come last. A stroke keeps the strength at 1, so the choice is not ended
  // at all; a draft lets the time run out, but makes endChoice return early.
  Object.assign(page, { badgeOrderSelected: true, badgeChoicesUntil: performance.now() + 2000, ...own });
  vi.advanceTimersByTime(after);
  positionQuickDefend(page);
  expect(page.state.selectedFormation).toBe(selected);
  expect(page.state.inputMode.kind).toBe(selected ? 'formation' : 'none');
});
