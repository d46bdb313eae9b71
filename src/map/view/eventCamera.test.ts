/*
 * Checks which battle event is offered to the player and when the camera flies to it unasked.
 * Every test starts from a state in which a flight is allowed: second 40 of the battle, following
 * switched on and the clock at 20,000 ms. A test then changes one circumstance, lets events happen
 * and runs `cameraEvents` as a frame would. Whether the camera flies is read from the shot of its
 * director.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedBattle } from '../../battle/testing/openedBattle';
import type { BattleEvent } from '../../records/battleEvents';
import type { BattleState } from '../../records/battleTypes';
import { type FakeElement, fakeDocument, type TestPage, testPage } from '../../session/testing/testPage';
import { cameraInput } from './cameraOwnership';
import { cameraEvents, jumpEvent } from './eventCamera';

let s: BattleState;
let page: TestPage;
let find: (id: string) => FakeElement;

beforeEach(() => {
  // Only the clock behind `performance.now()` is faked; it moves when a test advances it.
  vi.useFakeTimers({ now: 0, toFake: ['performance'] });
  find = fakeDocument();
  s = openedBattle();
  s.elapsed = 40;
  page = testPage(s);
  // Events from the setup of the battle count as seen, so that only those of the test are found.
  page.eventCursor = s.eventSequence;
  find('eventFollow').checked = true;
  vi.advanceTimersByTime(20_000);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Raises the sequence first, so that the id lies above the cursor and the event counts as new.
 */
function happens(event: Record<string, unknown>): void {
  s.eventSequence++;
  s.events.push({ id: s.eventSequence, time: s.elapsed, ...event } as unknown as BattleEvent);
}

function hit(index: number): void {
  happens({ type: 'unit_damaged', unitId: s.units[index].id });
}

test('the fight for a barracks counts more than hits, and of two hits the later', () => {
  hit(0);
  hit(1);
  cameraEvents(page);
  expect(page.latestEvent).toMatchObject({ x: s.units[1].x, label: '己方部队遭到攻击' });
  happens({ type: 'capture_state', baseId: s.bases[1].id, state: 'contested' });
  // The later hit has priority 2 and must not displace the contest with 4.
  hit(0);
  cameraEvents(page);
  expect(page.latestEvent).toMatchObject({ x: s.bases[1].x, priority: 4 });
  expect(find('eventJump').attributes.get('title')).toBe('转到最近事件：兵营占领争夺');
});

test.each([
  ['an enemy was hit', () => Object.assign(s.units[0], { team: 1 })],
  ['the hit man is dead', () => Object.assign(s.units[0], { alive: false })],
])('nothing to see when %s', (_, change) => {
  change();
  hit(0);
  // A type that every plain object seems to have by inheritance; looking it up carelessly would
  // find a function instead of a hot spot.
  happens({ type: 'constructor' });
  cameraEvents(page);
  expect(page.latestEvent).toBeNull();
});

// The changes are functions because the table is built before `beforeEach` has made a battle and a
// page.
test.each([
  ['when nothing speaks against it', true, () => {}],
  ['not in the first 30 seconds', false, () => Object.assign(s, { elapsed: 29 })],
  ['not while a point is chosen', false, () => Object.assign(s, { inputMode: { kind: 'recon' } })],
  ['not while a finger is down', false, () => page.pointers.set(1, { x: 0, y: 0 })],
  ['not right after input', false, () => Object.assign(page, { lastCameraInput: 19_000 })],
  ['not right after the last jump', false, () => Object.assign(page, { lastEventJump: 16_000 })],
  ['not after the player took the camera', false, () => cameraInput(page)],
])('the camera flies to an event by itself: %s', (_, flies, change) => {
  change();
  hit(0);
  cameraEvents(page);
  // The event is still offered on the button when the camera stays where it is.
  expect(page.latestEvent).not.toBeNull();
  expect(page.cameraDirector.shot !== null).toBe(flies);
});

test('after ten minutes without input the camera follows events again', () => {
  cameraInput(page);
  // One millisecond short of the idle time; the next step reaches it exactly, which is enough.
  vi.advanceTimersByTime(599_999);
  cameraEvents(page);
  expect(find('eventFollow').checked).toBe(false);
  vi.advanceTimersByTime(1);
  cameraEvents(page);
  expect(find('eventFollow').checked).toBe(true);
  // No event has happened, so the flight goes to the first base.
  expect(page.cameraDirector.shot?.end).toMatchObject({ x: s.bases[0].x, y: s.bases[0].y });
});

test('following by hand bears with taps and ends with a zoom', () => {
  page.manualEventFollow = true;
  jumpEvent(page);
  cameraInput(page, 'map');
  expect(page.cameraDirector.shot).not.toBeNull();
  cameraInput(page, 'zoom');
  expect(page.cameraDirector.shot).toBeNull();
  expect([page.manualEventFollow, find('eventFollow').checked]).toEqual([false, false]);
  // The zoom ends the flight but keeps the way back to the view before it.
  expect(page.cameraReturn).toMatchObject({ zoom: 1, projection: 'orthographic' });
});
