import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { openedBattle } from '../../battle/testing/openedBattle';
import { placementContext } from '../../page/presentation/placementContext';
import type { BattleState, InputMode, MapClickPlacement } from '../../records/battleTypes';
import { type FakeElement, fakeDocument, testPage } from '../../session/testing/testPage';
import { OrderPlacement } from './orderPlacement';

// The overlay by its own rules; the page puts others in their place.

const TARGET = { x: 2000, y: 1100 };
const ENEMY = Math.atan2(M.BASES[1].y - TARGET.y, M.BASES[1].x - TARGET.x);

let state: BattleState;
let overlay: OrderPlacement;
let orders: MapClickPlacement[];

function open(phone = false): void {
  vi.stubGlobal('OrvaneRiVoMobile', { enabled: phone });
  const { camera } = testPage(state);
  const getState = () => state;
  const shell = document.getElementById('mapShell') as HTMLElement;
  overlay = new OrderPlacement(shell, camera, placementContext(getState, M), getState, (_, placement) => {
    orders.push(placement);
    state.inputMode = { kind: 'none' };
    return true;
  });
}

function frameAfter(ms: number): void {
  vi.advanceTimersByTime(ms);
  overlay.draw(performance.now(), 1280, 800);
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
  fakeDocument();
  orders = [];
  state = openedBattle();
  state.inputMode = { kind: 'formation', id: 'main_1' };
  open();
});

afterEach(() => {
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

  test.each([
    { away: 10, heading: ENEMY, scale: 1 },
    { away: 300, heading: Math.PI / 2, scale: 1 },
    { away: 1425, heading: Math.PI / 2, scale: 2.5 },
  ])('a pointer $away units away turns and widens the order', ({ away, heading, scale }) => {
    overlay.move({ x: TARGET.x, y: TARGET.y + away });
    expect(overlay.draft).toMatchObject({ heading, pocketScale: scale });
  });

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
    expect(orders.map(({ command, heading }) => [command, heading])).toEqual([
      ['rush', ENEMY],
      ['rush', -Math.PI / 2],
      ['advance', -Math.PI / 2],
    ]);
    frameAfter(499);
    expect(overlay.draft).not.toBeNull();
    frameAfter(1);
    expect(overlay.draft).toBeNull();
  });

  test('a switch of the era drops the order unconfirmed', () => {
    state.activeEra = '2030';
    frameAfter(1);
    expect(overlay.draft).toBeNull();
    expect(orders).toHaveLength(1);
  });

  test('regiments that have merged since get no further order', () => {
    state.formations = state.formations.filter(({ id }) => id !== 'main_1');
    overlay.click({ x: TARGET.x, y: TARGET.y - 100 });
    expect(orders).toHaveLength(1);
    expect(overlay.draft).toBeNull();
  });
});

test('a phone confirms by itself after three seconds', () => {
  open(true);
  overlay.begin(TARGET);
  frameAfter(2999);
  expect(orders).toHaveLength(1);
  frameAfter(1);
  expect(orders).toHaveLength(2);
  expect(overlay.draft).toBeNull();
});
