/*
 * Runs the same tests against three ways to keep recordings: the page's database, a desktop host
 * behind a local server, and an app behind a stubbed bridge. Each keeper is set up through
 * globals, and only then is the store chosen, so this order matters. Further tests cover what is
 * special to one keeper: damaged bytes, low space, a database that won't open, and the messages
 * for a host or an app that fails. The retention rule is tested on plain rows, without a store.
 */
import 'fake-indexeddb/auto';
import type { Server } from 'node:http';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { listenLocally } from '../../../host/listenLocally';
import { createPackageServer } from '../../../host/packageServer';
import type { RecordingChunk, RecordingMeta } from '../recordingTypes';
import { chooseStore } from './chooseStore';
import { PageStore } from './pageStore';
import type { RecordingStore } from './recordingStore';
import { removalRows } from './retention';

/**
 * An `end` of 0 makes a recording without any length, which the retention test counts as not
 * playable.
 */
const meta = (id: string, createdAt = 0, end = 1) =>
  ({ id, createdAt, duration: end, parts: [{ index: 0, start: 0, end }] }) as unknown as RecordingMeta;

/**
 * The 30 equal numbers in a row give gzip something to shrink: a test below needs the stored size
 * to differ from the source size.
 */
const chunk = {
  definitions: [{ id: 'a' }],
  frames: [0, 1].map((t) => ({ t, rows: [[[0, ...Array(30).fill(t), true]], [], [], [], [], [], []] })),
  events: [{ id: 1, time: 0, type: '战' }],
} as unknown as RecordingChunk;

// A new factory is an empty database. The page store opens the same name each time, so rows would
// otherwise carry over from test to test.
beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Each way to keep recordings, with what ends it. */
const STORES: Record<string, () => Promise<() => void>> = {
  'the page': async () => () => {},
  'a desktop host': async () => {
    const server: Server = createPackageServer('.');
    const port = await listenLocally(server, 0);
    // The real fetch is taken before the stub replaces it; otherwise the stub would call itself.
    // The stub only puts the server's address in front of the path.
    const request = fetch;
    vi.stubGlobal('OrvTerminalReplay', true);
    vi.stubGlobal('fetch', (path: string, options: RequestInit) =>
      request(`http://127.0.0.1:${port}${path}`, options),
    );
    return () => server.close();
  },
  'an app': async () => {
    const answers = stubEvents();
    // Holds both kinds of entries: a record under its id, as "b", and a chunk under id and index,
    // as "b 0". Only records have `createdAt`, by which a list tells them apart.
    const kept = new Map<string, Record<string, unknown>>();
    const carryOut = (request: { action: string; id: string; index: number; meta: { id: string } }) => {
      const key = `${request.id} ${request.index}`;
      if (request.action === 'meta') kept.set(request.meta.id, request.meta);
      else if (request.action === 'chunk') kept.set(key, { ...request });
      else if (request.action === 'read') return kept.get(key) ?? null;
      else if (request.action === 'list') return [...kept.values()].filter((value) => 'createdAt' in value);
      else for (const id of (request as unknown as { ids: string[] }).ids) forget(id);
      return null;
    };
    const forget = (id: string) => {
      // The part before the space is the id for both kinds of keys, so "b" and "b 0" go together
      // while "c 0" stays.
      for (const key of kept.keys()) if (key.split(' ')[0] === id) kept.delete(key);
    };
    vi.stubGlobal('OrvaneAndroid', {
      replayRequest(ticket: string, text: string) {
        const value = carryOut(JSON.parse(text));
        // A failure with a foreign ticket arrives first. A store that didn't compare tickets would
        // take it for its own answer and reject.
        setTimeout(() => answers({ ticket: 'of somebody else', ok: false }));
        setTimeout(() => answers({ ticket, ok: true, value }));
        return true;
      },
    });
    return () => {};
  },
};

/**
 * Gives the store a private event target in place of the global one, and returns the function that
 * sends an answer to it. The methods are bound because they are called without their target.
 */
function stubEvents(): (detail: object) => void {
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  return (detail) => page.dispatchEvent(new CustomEvent('orv-replay-result', { detail }));
}

describe.each(Object.keys(STORES))('kept by %s', (keeper) => {
  let store: RecordingStore;
  let end: () => void;
  beforeEach(async () => {
    end = await STORES[keeper]();
    // Has to follow the setup, since the stubs are what the choice depends on.
    store = chooseStore();
  });
  afterEach(() => end());

  test.each([true, false])('a chunk comes back as it was written, compressed or not (%s)', async (gzip) => {
    // Without the stream the chunk is kept as plain text, so its stored and source sizes are
    // equal.
    if (!gzip) vi.stubGlobal('CompressionStream', undefined);
    const sizes = await store.writeChunk('a', 0, chunk);
    expect((await store.chunk('a', 0))?.compressed).toBe(gzip);
    expect(sizes.storedBytes === sizes.sourceBytes).toBe(!gzip);
    expect(await store.readChunk('a', 0)).toEqual(chunk);
    expect(await store.readChunk('a', 0, 'playback')).toEqual(chunk);
    expect(await store.size(meta('a'))).toBe(sizes.storedBytes);
    // The record of "b" lists part 0, but no such chunk was written, and one missing chunk makes
    // the whole size unknown.
    expect(await store.size(meta('b'))).toBeNull();
    await expect(store.readChunk('a', 1)).rejects.toThrow('战局分块缺失');
  });

  test('a chunk fits exactly into what the recording may still grow by', async () => {
    const { sourceBytes } = await store.writeChunk('a', 0, chunk);
    // One byte too few is refused before anything is stored, so chunk 1 is still absent. With
    // exactly `sourceBytes` left it passes, because only a larger chunk is refused.
    await expect(store.writeChunk('a', 1, chunk, sourceBytes - 1)).rejects.toThrow('2 GiB');
    expect(await store.chunk('a', 1)).toBeNull();
    await store.writeChunk('a', 1, chunk, sourceBytes);
    expect(await store.chunk('a', 1)).not.toBeNull();
  });

  test('a deleted recording goes with its chunks', async () => {
    for (const id of ['a', 'b', 'c']) {
      await store.put(meta(id));
      await store.writeChunk(id, 0, chunk);
    }
    await store.prune([], 'b');
    expect((await store.list()).map(({ id }) => id)).toEqual(['a', 'c']);
    expect([await store.chunk('b', 0), (await store.chunk('c', 0)) !== null]).toEqual([null, true]);
    // Even "*" spares what is being recorded: "c" goes and "a" stays.
    await store.prune(['a'], '*');
    expect((await store.list()).map(({ id }) => id)).toEqual(['a']);
  });
});

test('a chunk whose bytes are damaged is refused in the player’s language', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const store = new PageStore();
  await store.writeChunk('a', 0, chunk);
  const stored = await store.chunk('a', 0);
  // Leaves the first 21 bytes alone and flips the lowest bit of each later one. The length stays
  // the same, so the damage only shows on decoding. The row then replaces the intact one under the
  // same key.
  const blob = (stored?.blob ?? new Uint8Array()).map((byte, i) => (i > 20 ? byte ^ 1 : byte));
  await store.putChunk({ id: 'a', index: 0, blob, compressed: true });
  await expect(store.readChunk('a', 0)).rejects.toThrow('战局分块损坏');
});

test('the newest twelve stay, and whatever is being recorded', () => {
  // By age, kept14 to kept3 are the twelve that stay, and kept2 to kept0 go. "x", "y" and "z" are
  // the newest of all but can't be played, so they go first. "running" is the oldest and has no
  // length either, and stays only because it is active.
  const rows = [
    ...Array.from({ length: 15 }, (_, i) => meta(`kept${i}`, i)),
    ...['x', 'y', 'z'].map((id) => meta(id, 99, 0)),
    meta('running', -1, 0),
  ];
  const removed = removalRows(rows, ['running']).map(({ id }) => id);
  expect(removed).toEqual(['x', 'y', 'z', 'kept2', 'kept1', 'kept0']);
});

test('the page leaves 128 MiB free', async () => {
  const store = new PageStore();
  const space = (quota: number | undefined) =>
    vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota, usage: 0 }) } });
  // One byte more than the reserve of 2 ** 27, so any chunk of two bytes or more is too much.
  // Later, 2 ** 28 leaves ample room, and an undefined quota skips the check.
  space(2 ** 27 + 1);
  await expect(store.writeChunk('a', 0, chunk)).rejects.toThrow('可用存储不足，已保留可回看的部分');
  expect(await store.chunk('a', 0)).toBeNull();
  for (const quota of [undefined, 2 ** 28]) {
    space(quota);
    await store.writeChunk('a', 0, chunk);
  }
});

test('a database that can not be opened fails every operation, not the page', async () => {
  vi.stubGlobal('indexedDB', {
    open: () => {
      // Thrown at once and not reported by an event. The constructor must survive it, and both
      // `list`, which uses the shared helper, and `prune`, which opens its own transaction, must
      // pass it on.
      throw new Error('refused');
    },
  });
  const store = new PageStore();
  await expect(store.list()).rejects.toThrow('refused');
  await expect(store.prune([])).rejects.toThrow('refused');
});

test.each([
  ['refuses', () => false, '本地回看不可用'],
  ['says nothing', () => true, '本地回看读写超时'],
])('an app that %s', async (_, replayRequest, message) => {
  vi.useFakeTimers();
  stubEvents();
  vi.stubGlobal('OrvaneAndroid', { replayRequest });
  // The expectation is attached before the clock moves. Otherwise the promise would reject during
  // the advance with nobody listening.
  const list = expect(chooseStore().list()).rejects.toThrow(message);
  await vi.advanceTimersByTimeAsync(15_000);
  await list;
});

test.each([
  [{ lowSpace: true }, '可用存储不足，已保留可回看的部分'],
  [{}, '本地回看读写失败'],
])('an app fails with %o', async (reason, message) => {
  const answer = stubEvents();
  const replayRequest = (ticket: string) => {
    setTimeout(() => answer({ ticket, ok: false, ...reason }));
    return true;
  };
  vi.stubGlobal('OrvaneAndroid', { replayRequest });
  await expect(chooseStore().list()).rejects.toThrow(message);
});

// The same status 500 gets a message that depends on the operation, while 507 stands for a full
// disk and gets the text for low space.
test.each([
  [507, 'putChunk', '可用存储不足，已保留可回看的部分'],
  [500, 'putChunk', '本地回看写入失败'],
  [500, 'chunk', '本地回看读取失败'],
  [500, 'list', '本地回看读写失败'],
] as const)('a desktop host answers %i to %s', async (status, operation, message) => {
  vi.stubGlobal('OrvTerminalReplay', true);
  vi.stubGlobal('fetch', async () => new Response(null, { status }));
  const row = { id: 'a', index: 0, blob: new Uint8Array(), compressed: false };
  const store = chooseStore();
  // Functions, so that only the operation under test is started.
  const failure = {
    putChunk: () => store.putChunk(row),
    chunk: () => store.chunk('a', 0),
    list: () => store.list(),
  };
  await expect(failure[operation]()).rejects.toThrow(message);
});
