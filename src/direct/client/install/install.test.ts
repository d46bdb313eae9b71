/*
 * Tries how direct play gets into a page and what it takes from the player's choices there. The
 * document is a stub whose buttons come from a shared map, and `openPage` supplies a session that
 * writes each call into `asked`. The order of that list shows which calls still reach the session
 * once direct play is attached. The later tests need no page and check the app's owner, the choice
 * of the worker file and the preferences by their results.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RULES, testEnvironment } from '../testing/testEnvironment';
import { directProfile, directSettings, isOccupied } from './directPreferences';
import { authorityFile, install, installNative } from './install';
import { nativeOwner } from './nativeOwner';
import type { OwnSession } from './sessionPatch';

const buttons = new Map<string, { onclick?: unknown; removeAttribute?: unknown }>();
const listeners = new EventTarget();
/**
 * Counts what is put into the head, which shows whether a second install adds anything.
 */
let appended = 0;

beforeEach(() => {
  appended = 0;
  const element = () => ({ append() {}, remove() {} });
  vi.stubGlobal('document', {
    createElement: element,
    head: { append: () => appended++ },
    getElementById: (id: string) => buttons.get(id) ?? null,
    querySelectorAll: () => [],
    addEventListener: listeners.addEventListener.bind(listeners),
    removeEventListener: listeners.removeEventListener.bind(listeners),
  });
  vi.stubGlobal('HTMLDialogElement', class {});
  vi.stubGlobal('location', { search: '' });
});
// The globals belong to the whole process, so a stub left behind would reach the next test.
afterEach(() => vi.unstubAllGlobals());

/** A page with a session that notes what it is asked for. */
function openPage(available = true) {
  const asked: string[] = [];
  const ask = (name: string) => () => void asked.push(name);
  const api = {
    get active() {
      return false;
    },
    ready: true,
    open: async (source?: string) => ask(`open ${source ?? ''}`)(),
    // `push` answers the new length, so this notes the call and is always true.
    send: () => asked.push('send') > 0,
    leaveBattle: ask('leaveBattle'),
    getState: () => ({ player: 'me' }),
    dispose: ask('dispose'),
  };
  const bridge = { getPreferences: () => ({}) };
  vi.stubGlobal('OrvDirectGame', { api, bridge, keys: [] });
  const environment = testEnvironment();
  const owner = { info: () => ({ available, permitted: true, rules: RULES }) };
  return { asked, api, environment, install: () => install({ owner, base: '/direct/', environment }) };
}

test('direct play comes into a page once, and leaves what it doesn’t need as it was', async () => {
  const { api, asked, install: attach, environment } = openPage();
  const chat = { onclick: () => void asked.push('chat') };
  buttons.set('chatEntry', chat);
  const nearby = { removeAttribute: vi.fn() };
  buttons.set('launchNearby', nearby);
  const direct = attach();
  // The second call gives back the same object and appends nothing more.
  expect([attach(), appended]).toEqual([direct, 1]);
  expect(nearby.removeAttribute).toHaveBeenCalledWith('hidden');
  expect([api.active, api.ready, api.send()]).toEqual([false, true, true]);
  await api.open();
  expect(globalThis.orvRoomMode).toBe('direct');
  // Company in the room: opening from another source must then leave the mode at `direct`.
  if (direct) direct.provider.hasCompany = () => true;
  await api.open('world');
  expect(globalThis.orvRoomMode).toBe('direct');
  chat.onclick();
  api.leaveBattle();
  expect(asked).toEqual(['send', 'open ', 'open world', 'chat', 'leaveBattle']);
  // Opening on a hidden page must not reach the session. The list compared at the end shows it, as
  // only `dispose` follows the first five entries.
  environment.hidden = true;
  await api.open();
  environment.hidden = false;
  api.dispose();
  await api.open();
  expect(asked.slice(5)).toEqual(['dispose']);
  // An owner without direct play gives null, a page without the game's handle undefined; the two
  // answers are kept apart.
  expect(openPage(false).install()).toBeNull();
  vi.stubGlobal('OrvDirectGame', undefined);
  const owner = { info: () => ({ available: true, rules: RULES }) };
  expect(install({ owner, base: '/' })).toBeUndefined();
});

test('the app brings direct play along, and gets the policy only when it is short enough', async () => {
  expect(installNative('/')).toBeNull();
  const policies: string[] = [];
  const app = {
    directInfo: () => JSON.stringify({ available: true, rules: RULES }),
    directPolicy: (policy: string) => void policies.push(policy),
  };
  const owner = nativeOwner(app);
  expect([owner?.info().available, owner?.hmac]).toEqual([true, undefined]);
  // Both sides of the limit: 16,384 characters are handed to the app, one more is not.
  for (const length of [16_384, 16_385]) {
    vi.stubGlobal('fetch', async () => new Response('x'.repeat(length)));
    await owner?.refresh?.();
  }
  vi.stubGlobal('location', { search: '?platformMode=offline' });
  await owner?.refresh?.();
  expect(policies.map(({ length }) => length)).toEqual([16_384]);
});

// The border lies between Chrome 84 and 85, and a browser that names no Chrome gets the usual
// file. As text, 100 would sort before 85, so versions have to be compared as numbers.
test.each([
  ['Mozilla/5.0 Chrome/84.0.1 Safari', 'authority-legacy.js'],
  ['Mozilla/5.0 Chrome/85.0.1 Safari', 'authority.js'],
  ['Mozilla/5.0 Chromium/100.0 Safari', 'authority.js'],
  ['Mozilla/5.0 Firefox/80.0', 'authority.js'],
])('%s runs battles with %s', (userAgent, file) => {
  expect(authorityFile(userAgent)).toBe(file);
});

test('what a player has chosen goes into his room, and chance decides the rest', () => {
  const chosen = {
    count: 2,
    mapId: 'random',
    enemyFaction: 'random',
    faction: 'personal',
    paint: 5,
    persona: '疯子',
  };
  const bridge = { getPreferences: () => chosen } as never;
  const settings = directSettings(bridge, crypto);
  // A chosen count stays, an unknown persona is replaced, and artillery is filled in though nobody
  // chose it.
  expect(settings).toMatchObject({ count: 2, persona: '疯了', artillery: 6 });
  // The draw uses real random numbers, so the test can only say that something definite has come
  // out.
  expect([settings.mapId, settings.enemyFaction]).not.toContain('random');
  // Nothing is confirmed and no name is chosen, so the defaults appear; `personal` is no faction
  // of a room and becomes `china`. A missing rank is left out altogether.
  expect(directProfile(bridge)).toEqual({ name: '指挥官', faction: 'china', factionIcon: '' });
});

// Neither the player's own seat nor an empty one counts as company. Another player at home, a room
// other than home or watching does.
test.each([
  ['alone at home', false, { own: { room: 'a' }, homeRoom: { id: 'a', seats: [{ player: 'me' }, null] } }],
  [
    'with a guest',
    true,
    { own: { room: 'a' }, homeRoom: { id: 'a', seats: [{ player: 'me' }, { player: 'b' }] } },
  ],
  ['elsewhere', true, { own: { room: 'b' }, homeRoom: { id: 'a' } }],
  ['watching', true, { observation: 'b' }],
  ['without a lobby', false, {}],
])('a player who is %s: with others already? %j', (_place, busy, state) => {
  // With `isActive` false the first check lets everything through, and the answer rests on the
  // state alone.
  const own = {
    isActive: () => false,
    getState: () => ({ player: 'me', ...state }),
  } as unknown as OwnSession;
  expect(isOccupied(own)).toBe(busy);
});
