/*
 * Drives an order from its first tap to its confirmation, first on a bare OrderPlacement and then
 * on the one that orderOverlay has altered. A fake performance clock and hand-made frames decide
 * when anything happens, because draw is where deadlines take effect. The commit callback records
 * each placement in orders, and the tests compare that list and the open draft. Each test starts
 * with a fresh battle whose regiment main_1 waits for a target.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { openedBattle } from '../../battle/testing/openedBattle';
import { placementContext } from '../../page/presentation/placementContext';
import type { BattleState, InputMode, MapClickPlacement } from '../../records/battleTypes';
import { FakeElement, fakeDocument, testPage } from '../../session/testing/testPage';
import { type RecordedContext, recordedContext } from '../testing/recordedContext';
import { orderOverlay } from './orderOverlay';
import { type CommitOrder, OrderPlacement } from './orderPlacement';

// First the overlay by its own rules, then with those that the page puts in their place.

const TARGET = { x: 2000, y: 1100 };
/**
 * The heading of an unturned order, since TARGET lies farther than SAME_PLACE from the second
 * base.
 */
const ENEMY = Math.atan2(M.BASES[1].y - TARGET.y, M.BASES[1].x - TARGET.x);

let state: BattleState;
let overlay: OrderPlacement;
let orders: MapClickPlacement[];

function open({ phone = false, onPage = false } = {}): void {
  // OrderPlacement reads this flag once, when it is constructed, so it has to be set before.
  vi.stubGlobal('OrvaneRiVoMobile', { enabled: phone });
  const { camera } = testPage(state);
  // Reads the variable at each call, so a test that assigns a new state swaps the battle under the
  // open overlay.
  const getState = () => state;
  const commit: CommitOrder = (_, placement) => {
    orders.push(placement);
    // applyDraft has just set the mode to formations; taking the order ends the waiting.
    state.inputMode = { kind: 'none' };
    return true;
  };
  const shell = document.getElementById('mapShell') as HTMLElement;
  overlay = onPage
    ? orderOverlay(camera, getState, commit)
    : new OrderPlacement(shell, camera, placementContext(getState, M), getState, commit);
}

const given = () => orders.map(({ command, heading }) => [command, heading]);

function frameAfter(ms: number): void {
  vi.advanceTimersByTime(ms);
  overlay.draw(performance.now(), 1280, 800);
}

beforeEach(() => {
  // Only performance is faked, as the drafts take their times from performance.now.
  vi.useFakeTimers({ toFake: ['performance'] });
  fakeDocument();
  orders = [];
  state = openedBattle();
  state.inputMode = { kind: 'formation', id: 'main_1' };
  open();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, InputMode]>([
  ['nobody waits', { kind: 'none' }],
  ['artillery waits', { kind: 'fire', points: [] }],
  ['a launcher waits', { kind: 'rocket', id: 'R1' }],
  ['the regiment is gone', { kind: 'formation', id: 'gone' }],
])('leaves the tap to others while %s', (_, mode) => {
  state.inputMode = mode;
  expect(overlay.begin(TARGET)).toBe(false);
  expect(orders).toEqual([]);
});

test.each([
  ['the way that the regiment has to go', null, () => M.centroid(state, state.formations[0])],
  ['the end of a drawn route', [{ x: 3400, y: 400 }, M.BASES[1]], () => ({ x: 3400, y: 400 })],
])('an attack on the middle of the barracks faces along %s', (_, route, from) => {
  state.inputMode = { kind: 'formation', id: state.formations[0].id };
  const { x, y } = M.BASES[1];
  // Three units off the middle is within SAME_PLACE, so the heading comes from the last stretch of
  // the way; the loose precision absorbs that offset.
  overlay.begin({ x: x + 3, y }, true, route);
  const start = from();
  expect(orders[0].heading).toBeCloseTo(Math.atan2(y - start.y, x - start.x), 1);
});

describe('with a mouse', () => {
  beforeEach(() => {
    overlay.begin(TARGET);
  });

  test('the order is given at once, facing the enemy', () => {
    expect(orders).toEqual([
      {
        ...{ ids: ['main_1'], command: 'rush', shape: state.marchShape },
        ...{ heading: ENEMY, pocketScale: 1, orderId: 1, joint: false },
      },
    ]);
    expect(overlay.points).toHaveLength(state.units.filter((u) => u.formationId === 'main_1').length);
  });

  // 10 units are within SAME_PLACE and change nothing. At 1425 the scale is 1 + (1425 - 300) / 750
  // = 2.5, just at its upper limit.
  test.each([
    { away: 10, heading: ENEMY, scale: 1 },
    { away: 300, heading: Math.PI / 2, scale: 1 },
    { away: 1425, heading: Math.PI / 2, scale: 2.5 },
  ])('a pointer $away units away turns and widens the order', ({ away, heading, scale }) => {
    overlay.move({ x: TARGET.x, y: TARGET.y + away });
    expect(overlay.draft).toMatchObject({ heading, pocketScale: scale });
  });

  // Beyond 200 units the slow fade runs, beyond 400 the fast one.
  test.each([
    { away: 300, fade: 1500 },
    { away: 500, fade: 450 },
  ])('a pointer that rests $away units away confirms after $fade ms', ({ away, fade }) => {
    overlay.move({ x: TARGET.x, y: TARGET.y + away });
    frameAfter(fade - 1);
    expect(orders).toHaveLength(1);
    frameAfter(1);
    expect(orders[1]).toMatchObject({ heading: Math.PI / 2, orderId: 1 });
    expect(overlay.draft).toBeNull();
  });

  test('the second tap turns, and a choice made then changes the pace and closes', () => {
    expect(overlay.click({ x: TARGET.x, y: TARGET.y - 100 })).toBe(true);
    const [advance] = overlay.menu.children as unknown as FakeElement[];
    advance.dispatch('click');
    expect(given()).toEqual([
      ['rush', ENEMY],
      ['rush', -Math.PI / 2],
      ['advance', -Math.PI / 2],
    ]);
    // The choice set closeAt 500 ms ahead, since the draft already had its facing.
    frameAfter(499);
    expect(overlay.draft).not.toBeNull();
    frameAfter(1);
    expect(overlay.draft).toBeNull();
  });

  // draw cancels here instead of finishing, so begin's order stays the only one.
  test('a switch of the era drops the order unconfirmed', () => {
    state.activeEra = '2030';
    frameAfter(1);
    expect(overlay.draft).toBeNull();
    expect(orders).toHaveLength(1);
  });

  test('regiments that have merged since get no further order', () => {
    state.formations = state.formations.filter(({ id }) => id !== 'main_1');
    // No id is left in applyDraft, so it cancels before commit is reached.
    overlay.click({ x: TARGET.x, y: TARGET.y - 100 });
    expect(orders).toHaveLength(1);
    expect(overlay.draft).toBeNull();
  });
});

test('a phone confirms by itself after three seconds', () => {
  // beforeEach opened a desktop overlay; the phone flag needs a new one.
  open({ phone: true });
  overlay.begin(TARGET);
  frameAfter(2999);
  expect(orders).toHaveLength(1);
  frameAfter(1);
  expect(orders).toHaveLength(2);
  expect(overlay.draft).toBeNull();
});

describe('on the page', () => {
  let canvas: RecordedContext;

  function openOnPage(phone = false): void {
    canvas = recordedContext();
    // The constructor fetches its context once, so the recorder must be in place before open.
    vi.spyOn(FakeElement.prototype, 'getContext').mockReturnValue(canvas.context);
    open({ onPage: true, phone });
    canvas.forget();
  }

  /** What the next frame draws: the places with an arrow, an arrow alone, or nothing. */
  function drawnAfter(ms: number): string {
    canvas.forget();
    frameAfter(ms);
    // Arcs are looked at first, since a frame with places can contain fills as well.
    if (canvas.of('arc').length > 0) return 'places';
    return canvas.of('fill').length > 0 ? 'arrow' : '';
  }

  test('the second click turns the order, a third one is lost, and the preview fades', () => {
    openOnPage();
    overlay.begin(TARGET);
    overlay.move({ x: TARGET.x, y: TARGET.y + 300 });
    expect(drawnAfter(100)).toBe('places');
    expect(given()).toEqual([['rush', ENEMY]]);
    expect(overlay.click({ x: TARGET.x, y: TARGET.y + 300 })).toBe(true);
    // The bare overlay would cancel here and return false; on the page the tap is swallowed and
    // gives no order.
    expect(overlay.click({ x: TARGET.x - 500, y: TARGET.y })).toBe(true);
    expect(given()).toEqual([
      ['rush', ENEMY],
      ['rush', Math.PI / 2],
    ]);
    frameAfter(850);
    expect(overlay.canvas.style.opacity).toBe('0.5');
    frameAfter(150);
    expect(overlay.draft).toBeNull();
  });

  test('a pointer that left the map confirms the facing shown last', () => {
    openOnPage();
    overlay.begin(TARGET);
    overlay.move({ x: TARGET.x, y: TARGET.y + 300 });
    overlay.move(null);
    frameAfter(999);
    expect(overlay.canvas.style.opacity).toBe('0.66');
    expect(orders).toHaveLength(1);
    expect(drawnAfter(1)).toBe('places');
    expect(given()[1]).toEqual(['rush', Math.PI / 2]);
    // The confirmation came at 1000 ms, and the draft stays for another 1000.
    frameAfter(999);
    expect(overlay.draft).not.toBeNull();
    frameAfter(1);
    expect(overlay.draft).toBeNull();
  });

  test('a battle that was replaced gets no order', () => {
    openOnPage();
    overlay.begin(TARGET);
    // A new object of the same opening: a check of the era alone would not notice the change.
    state = openedBattle();
    overlay.move({ x: TARGET.x, y: TARGET.y + 300 });
    expect(overlay.draft).toBeNull();
    expect(orders).toHaveLength(1);
  });

  test('a phone left alone confirms the order as it was given, towards the enemy', () => {
    openOnPage(true);
    overlay.begin(TARGET);
    frameAfter(1299);
    expect(overlay.draft?.facingAt).toBeNull();
    frameAfter(1);
    expect(overlay.draft?.facingAt).not.toBeNull();
    frameAfter(1000);
    expect(overlay.draft).toBeNull();
    // begin gave this order already, so the unturned facing is not committed a second time.
    expect(given()).toEqual([['rush', ENEMY]]);
  });

  // 5 ms plus 995 reach the default lifetime of 1000 ms, at which the preview ends.
  test.each([
    ['its time is over', () => {}, 995, ''],
    ['the era is switched', () => Object.assign(state, { activeEra: '2030' }), 10, ''],
    ['the computer takes over', () => Object.assign(state, { delegated: {} }), 10, ''],
    ['a new order is placed', () => overlay.begin(TARGET), 10, 'places'],
  ])('a facing shown alone disappears when %s', (_, happens, later, drawn) => {
    openOnPage(true);
    overlay.showFacing(TARGET, 0, '1970');
    expect(drawnAfter(5)).toBe('arrow');
    happens();
    expect(drawnAfter(later)).toBe(drawn);
    // A further frame shows that a dropped preview does not come back.
    expect(drawnAfter(1)).toBe(drawn);
  });

  test('dots are drawn at half their size', () => {
    openOnPage();
    overlay.begin(TARGET);
    frameAfter(1);
    // The set collapses equal radii, so this holds only if every dot has radius 1.2.
    expect(new Set(canvas.of('arc').map(([, , radius]) => radius))).toEqual(new Set([1.2]));
  });
});
