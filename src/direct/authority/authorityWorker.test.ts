/*
 * Drives the worker code in the test's own thread: a page object plays the worker scope, passes
 * plain messages to the handler that serveAuthority installs, and collects what is posted back.
 * The tests cover refused requests, a running battle, saving and resuming through an in-memory
 * IndexedDB, and a save that cannot be written. Each test gets an empty database before its first
 * page is made, because serveAuthority opens its store when it is called. Only intervals and
 * performance are faked, so setTimeout keeps running.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DirectRoom, SaveHeader } from '../directRoom';
import type { DirectRules } from '../directRules';
import { openResumeStore } from '../resumeStore';
import { type AuthorityMessage, serveAuthority, type WorkerScope } from './authorityWorker';
import type { DirectCheckpoint } from './session';

const RULES = { protocol: 1, version: 'v220-room-voice', digest: '1'.repeat(64) } as DirectRules;
const SEAT = { faction: 'usa', name: '' };
/**
 * The save test expects the match 'ab12:42', made from this id and seed, so a change to either has
 * to be made there too.
 */
const ROOM = {
  ...RULES,
  id: 'ab12',
  seed: 42,
  settings: {},
  roster: [
    { ...SEAT, player: 'host', team: 0, slot: 0 },
    { ...SEAT, player: 'guest', team: 1, slot: 1 },
  ],
} as unknown as DirectRoom;
const HEADER: SaveHeader = { room: ROOM, host: 'key', keys: { guest: 'other' } };

/** The page's side of a worker. */
interface Page {
  scope: WorkerScope;
  messages: AuthorityMessage[];
  closed: boolean;
  /** Answers the response. */
  ask(message: object): Promise<unknown>;
}

/** A busy machine may take its time. */
const waitUntil: typeof vi.waitUntil = (check) => vi.waitUntil(check, { timeout: 60_000 });

let lastRequest = 0;

function newPage(): Page {
  const page: Page = {
    messages: [],
    closed: false,
    scope: {
      onmessage: null,
      // The transfer list is ignored here, so buffers stay attached and the test reads the very
      // object that was posted.
      postMessage: (message) => page.messages.push(message),
      close() {
        page.closed = true;
      },
    },
    async ask(message) {
      // Counted up before use, so the first number is 1: the worker refuses a request without a
      // whole number from 1 up.
      const request = ++lastRequest;
      page.scope.onmessage?.({ data: { request, ...message } });
      // Packets and notices arrive in between, so an answer is recognised by its type and its
      // number together.
      const find = () => page.messages.find((one) => one.type === 'response' && one.request === request);
      await waitUntil(find);
      return find();
    },
  };
  serveAuthority(page.scope, RULES);
  return page;
}

async function startBattle(page: Page, room: object): Promise<void> {
  // Each step is awaited before the next one goes out: start may still be reading the store, and a
  // join that overtook it would find no active authority.
  const steps = [
    { type: 'start', room, prepareOpening: true, localFramesPlayer: 'host' },
    { type: 'join', player: 'host' },
    { type: 'join', player: 'guest' },
    { type: 'activate' },
  ];
  for (const step of steps) expect(await page.ask(step)).toMatchObject({ ok: true });
}

async function closeAndSave(page: Page): Promise<void> {
  page.scope.onmessage?.({ data: { type: 'closeAndSave' } });
  // This message has no request number and gets no response; the closed flag is the sign, and it
  // is set just after 'closed' is posted.
  await waitUntil(() => page.closed);
  expect(page.messages.at(-1)).toEqual({ type: 'closed' });
}

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a page drives the battle by requests, and each gets one answer', async () => {
  const page = newPage();
  expect(page.messages).toEqual([{ type: 'ready', rules: RULES, localFrames: true }]);
  // 'constructor' would be found on a plain object by inheritance; the handler table is a Map, so
  // it is as unknown as 'pause'.
  const refusals: [string, object][] = [
    ['Unknown authority request', { type: 'pause' }],
    ['Unknown authority request', { type: 'constructor' }],
    ['No active direct authority', { type: 'join', player: 'host' }],
    ['Invalid direct room identity', { type: 'start' }],
  ];
  for (const [error, message] of refusals)
    expect(await page.ask(message)).toMatchObject({ ok: false, error });
  for (const data of [null, { type: 'join', request: 1.5 }]) {
    // No waiting is needed: the number is checked before the first await, so the refusal is posted
    // before onmessage returns. A missing number comes back as 0, while 1.5 comes back as it was.
    page.scope.onmessage?.({ data });
    const answer = { request: data?.request ?? 0, ok: false, error: 'Invalid authority request' };
    expect(page.messages.at(-1)).toMatchObject(answer);
  }

  await startBattle(page, ROOM);
  const types = page.messages.map(({ type }) => type);
  expect(types.indexOf('started')).toBeLessThan(types.indexOf('packet'));
  // An unclosed string of 901 characters: the reason must still say something, but is cut to 200
  // characters.
  const broken = await page.ask({ type: 'command', player: 'host', text: `"${'x'.repeat(900)}` });
  expect(broken).toMatchObject({ ok: false, error: expect.stringMatching(/^.{20,200}$/) });
  expect(await page.ask({ type: 'dispose' })).toMatchObject({ ok: true });
  expect(await page.ask({ type: 'join', player: 'host' })).toMatchObject({
    error: 'No active direct authority',
  });
  // ROOM has no saveHeader, so activate has set no save interval, and the battle's own timers must
  // be gone after dispose.
  expect(vi.getTimerCount()).toBe(0);
});

test('a battle is saved while it runs, and another worker goes on with it', async () => {
  const store = openResumeStore();
  const saved = async () => (await store.read('record'))?.snapshot as DirectCheckpoint | undefined;
  const secondsOf = (checkpoint: DirectCheckpoint | undefined) => checkpoint?.model.data.elapsed as number;
  const page = newPage();
  // Nothing has started, so there is no header and the save returns at once, without a message.
  page.scope.onmessage?.({ data: { type: 'checkpoint' } });
  await startBattle(page, { ...ROOM, saveHeader: HEADER });
  // A page that closes while a save is on its way gets that one.
  await waitUntil(saved);
  // Eight seconds are less than the 15 between two saves, so it is the closing save that has to
  // bring the later state.
  vi.advanceTimersByTime(8000);
  await closeAndSave(page);
  const left = await saved();
  expect(await store.read('header')).toEqual(HEADER);
  expect(await store.read('record')).toMatchObject({ match: 'ab12:42', snapshot: { openingFinished: true } });

  const next = newPage();
  // Seed 43 does not fit the stored match. The refusal leaves the worker usable, and the right
  // room starts in it next.
  const elsewhere = { ...ROOM, seed: 43, resume: true };
  expect(await next.ask({ type: 'start', room: elsewhere })).toMatchObject({ error: '直连存档已变化' });
  await startBattle(next, { ...ROOM, saveHeader: HEADER, resume: true });
  await waitUntil(async () => (await saved())?.snapshotSequence !== left?.snapshotSequence);
  vi.advanceTimersByTime(1000);
  await closeAndSave(next);
  // One second was added, with 0.1 s of tolerance: from 8.0 it must pass 8.9. A battle begun
  // afresh would stand far below that.
  expect(secondsOf(await saved())).toBeGreaterThan(secondsOf(left) + 0.9);
  expect(next.messages.map(({ type }) => type)).not.toContain('saveFailed');
});

test('a save that fails is told, and changes nothing', async () => {
  const page = newPage();
  // IndexedDB cannot clone a function, so writing this header fails.
  const keys = { guest: () => {} } as unknown as SaveHeader['keys'];
  await startBattle(page, { ...ROOM, saveHeader: { ...HEADER, keys } });
  await waitUntil(() => page.messages.some(({ type }) => type === 'saveFailed'));
  expect(await openResumeStore().read('record')).toBeUndefined();
  // save catches its own failure, so closing still reaches 'closed'.
  await closeAndSave(page);
});
