/*
 * Runs checkLobby and beforeWorld against a stubbed platform and host under fake timers. What
 * fetch and the host give is set first, since both are looked up when a check runs. Each outcome
 * is then paired with the virtual milliseconds it took, and the addresses handed to
 * location.assign show whether the page was led away.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readModes } from './platformModes';
import { createPlatformPage } from './platformPage';
import { beforeWorld, checkLobby } from './worldStatus';

const OPEN = { networkEnabled: true, versions: { desktop: 'v1' } };
const NEWER = { networkEnabled: true, versions: { desktop: 'v2' } };
const CLOSED = { networkEnabled: false };

let opened: string[];

beforeEach(() => {
  vi.useFakeTimers();
  opened = [];
  // One map for each test, shared by the pages made in it, so a later page can find what an
  // earlier one left.
  const kept = new Map<string, string>();
  vi.stubGlobal('location', { assign: (address: string) => opened.push(address) });
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
    removeItem: (key: string) => kept.delete(key),
  });
  // beforeWorld dispatches an event on window when it refuses, so the stub has to be a real event
  // target.
  vi.stubGlobal('window', new EventTarget());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pageOf = (query = '') => createPlatformPage(readModes(new URL(`http://game/?gameVersion=v1${query}`)));

/** The platform answers after 100 ms, or never. The host says what it has found at once. */
function answer(status: object | null, found?: string): void {
  // The timer passes its third argument to resolve. Each call makes a new Response, because a body
  // can be read only once.
  const late = () => new Promise((resolve) => setTimeout(resolve, 100, new Response(JSON.stringify(status))));
  vi.stubGlobal('fetch', () => (status ? late() : new Promise(() => {})));
  const check = async () => ({ state: found });
  vi.stubGlobal('OrvLaunchNetwork', found ? { check, available: () => true } : undefined);
}

const until = async <Value>(outcome: Promise<Value>) => {
  const began = Date.now();
  // The time is taken as the outcome settles; after the run it would include timers that fire
  // later.
  const timed = outcome.then((value) => [value, Date.now() - began]);
  await vi.runAllTimersAsync();
  return timed;
};

// Bad news takes the whole budget of 2000 ms, while a good answer counts at once. In the 850 case
// the first try runs out, then the host answers without delay.
test.each([
  ['an open platform', OPEN, undefined, false, ['online', 100]],
  ['a closed one', CLOSED, undefined, false, ['offline', 2000]],
  ['a closed one, asked again', CLOSED, undefined, true, ['closed', 2000]],
  ['a closed one, though its host sees nothing', CLOSED, 'offline', true, ['offline', 2000]],
  ['a closed one, as its host knows', CLOSED, 'closed', true, ['closed', 2000]],
  ['silence', null, undefined, true, ['offline', 2000]],
  ['silence, but its host has found the way', null, 'online', true, ['loading', 850]],
  ['a platform for a newer build', NEWER, undefined, false, ['loading', 100]],
  ['one that names no build', { networkEnabled: true }, undefined, false, ['online', 100]],
] as const)('the way to %s', async (_, status, found, retry, expected) => {
  answer(status, found);
  expect(await until(checkLobby(pageOf(), () => true, 'world', 2000, retry))).toEqual(expected);
  expect(opened).toEqual(expected[0] === 'loading' ? ['/game/?channel=desktop&mode=online&world=1'] : []);
});

test('whoever has turned away is led nowhere', async () => {
  answer(NEWER);
  expect(await until(checkLobby(pageOf(), () => false))).toEqual(['cancelled', 100]);
  expect(opened).toEqual([]);
});

test('a page that plays alone goes to others by way of the online build', async () => {
  answer(OPEN);
  const page = pageOf('&platformMode=offline');
  expect(await until(checkLobby(page, () => true))).toEqual(['loading', 100]);
  expect(await until(checkLobby(page, () => true, 'direct'))).toEqual(['online', 100]);
});

test('a server that still gives the old build does not send the page round in circles', async () => {
  answer(NEWER);
  // Each entry makes a new page, as a reload would, while the session storage stays.
  const enter = () => until(beforeWorld(pageOf(), () => {}));
  expect(await enter()).toEqual([false, 100]);
  expect(await enter()).toEqual([true, 100]);
  expect(opened).toHaveLength(1);
  // A later page tries again: the right build may be there by now.
  expect(await enter()).toEqual([false, 100]);
});

test('a player hears why there is no way, unless nobody asked', async () => {
  const reasons: unknown[] = [];
  const enter = (quiet: boolean) =>
    until(beforeWorld(pageOf(), (reason) => reasons.push(reason), undefined, quiet));
  answer(CLOSED);
  await enter(true);
  await enter(false);
  answer(null);
  await enter(false);
  // The quiet refusal adds nothing. The closed platform gives no reason, and silence gives the
  // text.
  expect(reasons).toEqual([undefined, '服务器暂未连接，可返回战前进行单机游戏']);
});
