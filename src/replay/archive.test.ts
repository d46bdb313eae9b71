/*
 * Drives the recorder against an in-memory IndexedDB and reads back what got stored. A test builds
 * a small battle, moves its clock by hand through play, emits events and then asks the archive for
 * its list. Listing matters for more than its result: it flushes the open chunks, waits for the
 * queued writes and prunes, so stored data is looked at after it. Sampling and emitting return
 * before their writes are done, which lets some tests catch a recording halfway.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { emit, observeEvents } from '../battle/events/eventLog';
import { viewOver } from '../battle/state/battleView';
import { emptyMatch, field } from '../battle/testing/smallMatch';
import type { BattleState } from '../records/battleTypes';
import { Archive, type ArchiveOptions } from './archive';
import { DYNAMIC, type RecordingChunk, type RecordingMeta } from './recordingTypes';
import { PageStore } from './stores/pageStore';

const VIEW = { x: 1, y: 2, zoom: 3, pitch: 90, yaw: 0 };
let errors: string[];

beforeEach(() => {
  // A new factory gives each test an empty database, while two recorders within one test still
  // share theirs.
  vi.stubGlobal('indexedDB', new IDBFactory());
  errors = [];
});
afterEach(() => {
  observeEvents();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A recorder with a model table of its own, because it wraps what it finds there. */
const recorder = (options: ArchiveOptions = {}) =>
  new Archive(
    { ...OrvaneRiVoDesignModel },
    { onError: (message) => errors.push(message), camera: () => VIEW, ...options },
  );

function battle(): BattleState {
  const s = emptyMatch();
  field(s, 0, { id: 'own' });
  field(s, 1, { id: 'enemy' });
  return s;
}

/** Steps without a battle: only the clock runs. */
function play(archive: Archive, s: BattleState, seconds: number): void {
  // Rounded because the quotient of two fractions may miss a whole number by a hair.
  const steps = Math.round(seconds / 0.05);
  for (let i = 0; i < steps; i++) {
    // The clock moves before the sample is offered, so a new battle has its first frame at 0.05
    // and not at 0.
    s.elapsed += 0.05;
    archive.sample(s);
  }
}

async function chunksOf(archive: Archive, meta: RecordingMeta): Promise<RecordingChunk[]> {
  return Promise.all(meta.parts.map(({ index }) => archive.store.readChunk(meta.id, index)));
}

test('a battle is sampled twice a second, and can be watched while it is still recorded', async () => {
  const archive = recorder();
  const s = battle();
  Object.assign(s, { playerName: '指挥官', opponentPlayerName: '小红' });
  emit(s, 'battle_started', { formations: 1, vehicles: 0, infantry: 1, faction: null, scoutGroups: 0 });
  play(archive, s, 5);
  const [meta, ...others] = await archive.list();
  expect(others).toEqual([]);
  expect(meta).toMatchObject({ player: '指挥官', opponent: '小红', status: '进行中', survivors: [1, 1] });
  expect(meta.recording).toBe(true);
  expect(meta.counts).toEqual({ battle_started: 1 });
  const times = (await chunksOf(archive, meta)).map(({ frames }) =>
    frames.map(({ t }) => Number(t.toFixed(2))),
  );
  // Samples fall at 0.05 and every half second after. The eighth, at 3.55, fills the first chunk;
  // list() flushes the second with just two frames, since the next sample would be due at 5.05.
  expect(times).toEqual([
    [0.05, 0.55, 1.05, 1.55, 2.05, 2.55, 3.05, 3.55],
    [4.05, 4.55],
  ]);
  expect(meta.storedBytes).toBe(await archive.store.size(meta));
});

test('a frame holds the living with all that moves, and defines each once a chunk', async () => {
  const archive = recorder();
  const s = battle();
  const [own] = s.units;
  Object.assign(own, { path: [{ x: 0, y: 0 }], hit: { time: 1, angle: 0, push: 1, tilt: 0 }, members: 4 });
  // The copy differs from the living unit in its id and in being dead, so its absence from
  // definitions and rows comes from alive alone.
  s.units.push({ ...own, id: 'dead', alive: false });
  play(archive, s, 1);
  const [chunk] = await chunksOf(archive, (await archive.list())[0]);
  expect(chunk.definitions.map(({ id }) => id)).toEqual(['own', 'enemy']);
  expect(chunk.definitions[0]).not.toHaveProperty('members');
  const frame = chunk.frames[1];
  expect(frame.rows.map((group) => group.length)).toEqual([1, 1, 0, 0, 0, 0, 0]);
  // A row starts with the actor's index in the chunk's definitions, then holds the moving columns
  // with null for what is missing. The final true stands for the path that isn't empty; its points
  // aren't kept.
  expect(frame.rows[0][0]).toEqual([0, ...DYNAMIC.map((column) => own[column] ?? null), true]);
  expect(frame.shell).toMatchObject({ mapId: 'dunes', phase: 'running', result: null });
  expect(frame.shell).not.toHaveProperty('persona');
  expect(frame.camera).toEqual(VIEW);
});

test('shots, damage and kills count for the side that did them', async () => {
  const archive = recorder();
  const s = battle();
  s.projectiles.push({ id: 7, start: 0, duration: 1 } as BattleState['projectiles'][number]);
  const hit = { unitId: 'enemy', damage: 9, hp: 1, friendly: false, kind: 'direct' } as const;
  emit(s, 'weapon_fired', { sourceTeam: 0, projectileId: 7, unitId: 'own' } as never);
  emit(s, 'unit_damaged', { ...hit, sourceTeam: 0, targetTeam: 1, applied: 5 });
  // Damage to one's own side must not count: the score stays at 5 and doesn't become 10. It is
  // also the applied 5 that counts, not the nominal 9.
  emit(s, 'unit_damaged', { ...hit, sourceTeam: 0, targetTeam: 0, applied: 5 });
  // Nobody is named: the side of the one it is about.
  emit(s, 'unit_destroyed', { unitId: 'enemy', targetTeam: 0 } as never);
  play(archive, s, 1);
  const [meta] = await archive.list();
  expect(meta.combat).toEqual([
    { shots: 1, damage: 5, kills: 0 },
    { shots: 0, damage: 0, kills: 1 },
  ]);
  // The event carries its projectile along, found by id 7 in the battle's list when the shot was
  // emitted.
  expect((await chunksOf(archive, meta))[0].events[0]).toMatchObject({ projectile: { id: 7 } });
});

test('a sample at the time of the last one takes its place when it is forced', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 0.05);
  s.playerName = 'late';
  // The unforced call returns at once, because the clock still stands at the last sample. The
  // forced one replaces that frame, so one frame is left, with the new name.
  archive.sample(s);
  archive.sample(s, true);
  const [chunk] = await chunksOf(archive, (await archive.list())[0]);
  expect(chunk.frames.map(({ shell }) => shell.playerName)).toEqual(['late']);
});

test('an order on a view belongs to its battle, and the battle below a drill to nobody', async () => {
  const archive = recorder();
  const s = battle();
  emit(viewOver(viewOver(s)), 'formation_arrived');
  const raw = Object.assign(battle(), { networkRoster: [] });
  emit(raw, 'formation_arrived');
  play(archive, raw, 1);
  // The drill reads through to the battle below it, but its clock is written on the drill itself.
  // Both count as separate battles, and only the drill may get a recording: with s that makes two
  // active ones.
  const drill = Object.create(raw, { network: { value: { local: true } } }) as BattleState;
  emit(drill, 'player_departed', { name: '', delegate: '' });
  play(archive, drill, 1);
  play(archive, s, 1);
  expect(archive.active.size).toBe(2);
  // No shot of a drill is heard, so it has no score.
  expect((await archive.list()).map(({ counts, combat }) => [counts, combat !== undefined])).toEqual(
    expect.arrayContaining([
      [{ formation_arrived: 1 }, true],
      [{ player_departed: 1 }, false],
    ]),
  );
});

test('nothing is recorded while a replay is watched in the place of the battle', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 1);
  archive.suspend(s);
  expect((await archive.list())[0]).toMatchObject({ status: '暂停封存', recording: true });
  // These two seconds pass on the clock but leave no frames. Suspending forced a sample at 1,
  // which ends the first part; the first step after resuming, at 3.05, is already overdue and
  // starts the second.
  play(archive, s, 2);
  archive.resume(s);
  play(archive, s, 1);
  const [meta] = await archive.list();
  expect(meta).toMatchObject({
    status: '进行中',
    parts: [{ end: expect.closeTo(1) }, { start: expect.closeTo(3.05) }],
  });
});

test.each([
  [null, '已结束'],
  ['victory', 'victory'],
])('a battle that is disposed of with result %s ends its recording as %s', async (outcome, status) => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 0.8);
  if (outcome) s.result = { outcome } as BattleState['result'];
  archive.model.dispose(s);
  // Disposing twice must not end the recording twice: finish returns early once it is marked
  // finished. The forced sample of the first call brings the duration from 0.55 to 0.8.
  archive.model.dispose(s);
  const [meta] = await archive.list();
  expect(meta).toMatchObject({ status, duration: expect.closeTo(0.8), recording: false, survivors: [1, 1] });
  expect(archive.active.size).toBe(0);
});

test('a recording whose page was closed in the middle of the battle is over', async () => {
  const archive = recorder();
  play(archive, battle(), 1);
  expect(await archive.list()).toMatchObject([{ status: '进行中' }]);
  // The second recorder reads the same database, but has no active battle of its own and finds
  // nobody holding the recording, so it lists it as over.
  expect(await recorder().list()).toMatchObject([{ status: '已结束' }]);
});

test.each([
  ['goes on with', false],
  ['begins anew because this one has deleted it', true],
])('a recording that another page %s is not over', async (_, isDeleted) => {
  const held = new Set<string>();
  // Stands in for the browser's Web Locks: a name is held until the promise of its work resolves,
  // and query tells which names are held. By this one recorder knows that another is still
  // writing.
  const request = (name: string, work: () => Promise<void>) => {
    held.add(name);
    return work().then(() => held.delete(name));
  };
  const query = async () => ({ held: [...held].map((name) => ({ name })) });
  vi.stubGlobal('navigator', { locks: { request, query } });
  const elsewhere = recorder();
  const s = battle();
  play(elsewhere, s, 1);
  await elsewhere.list();
  const here = recorder();
  if (isDeleted) {
    // The other recorder isn't told. It notices the loss at its next flush and begins anew, and
    // the new recording must be held as well.
    await here.remove('*');
    play(elsewhere, s, 1);
    await elsewhere.list();
  }
  expect(await here.list()).toMatchObject([{ status: '进行中', recording: false }]);
  elsewhere.finish(s);
  // The lock is released in a queued step after the last write, so the queue has to settle before
  // held is checked.
  await elsewhere.list();
  expect(held.size).toBe(0);
});

test('a battle that never got going leaves no recording', async () => {
  const archive = recorder();
  const s = battle();
  emit(s, 'formation_arrived');
  // Finishing forces a sample at second 0, but flush drops a chunk that doesn't end after 0.
  // Without a part there is nothing to list.
  archive.finish(s);
  expect(await archive.list()).toEqual([]);
});

test('a recording that fails stays watchable up to there, and disturbs nothing else', async () => {
  const archive = recorder();
  const [s, other] = [battle(), battle()];
  play(archive, s, 4);
  await archive.list();
  // No sample is due meanwhile, so all of these land in one chunk. The event past the limit fails
  // the recording and later ones are ignored, hence a single message.
  for (let i = 0; i < 12_002; i++) emit(s, 'formation_arrived');
  play(archive, s, 4);
  play(archive, other, 4);
  const message = '战局事件过密，已停止记录以保护游戏性能';
  expect(errors).toEqual([message]);
  const byEnd = (await archive.list()).sort(
    (a, b) => Number(a.incomplete ?? false) - Number(b.incomplete ?? false),
  );
  expect(byEnd).toMatchObject([
    { duration: expect.closeTo(3.55) },
    { incomplete: true, error: message, recording: true, parts: [{ end: expect.closeTo(3.55) }] },
  ]);
  archive.finish(s);
  await archive.list();
  expect(archive.active).toEqual(new Set([other]));
});

test('too many events end a recording also in its first moment, whenever it begins', () => {
  const archive = recorder();
  const s = battle();
  // The clock is far along although nothing was sampled yet. That must not pass for
  // fast-forwarding, which would drop events instead of failing.
  s.elapsed = 300;
  for (let i = 0; i < 12_001; i++) emit(s, 'formation_arrived');
  expect(errors).toEqual(['战局事件过密，已停止记录以保护游戏性能']);
  archive.finish(s);
});

test('a battle that is fast-forwarded has a gap in its recording, however much happens in it', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 1);
  // The next sample was due at 1.05, so at 301 it is more than a second late. Overflowing events
  // are then forgotten in the chunk but still tallied, which is why counts reaches 25,000.
  s.elapsed += 300;
  for (let i = 0; i < 25_000; i++) emit(s, 'formation_arrived');
  archive.finish(s);
  const [meta] = await archive.list();
  expect(meta).toMatchObject({
    counts: { formation_arrived: 25_000 },
    parts: [{ end: expect.closeTo(301) }],
  });
  expect([errors, meta.incomplete]).toEqual([[], undefined]);
  const [{ events, frames }] = await chunksOf(archive, meta);
  // Frames at 0.05 and 0.55, and the one that finish forces at 301.
  expect(frames.length).toBe(3);
  expect(events.length).toBeLessThanOrEqual(12_000);
  expect(events[events.length - 1].id).toBe(s.eventSequence);
});

test('a store that falls behind ends the recording instead of filling the memory', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 4);
  // One turn of the microtask queue lets the first write get past its check for failure, so part 0
  // is still stored. The next 16 seconds run without a pause: chunks fill at 7.55 and 11.55, three
  // are pending, and the sample at 12.05 fails.
  await Promise.resolve();
  play(archive, s, 16);
  expect(errors).toEqual(['战局记录写入过慢，已停止记录以保护游戏性能']);
  expect(await archive.list()).toMatchObject([{ incomplete: true, parts: [{ index: 0 }] }]);
});

test('a recording that another page deletes while it is written begins anew, and can be watched', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 4);
  await archive.list();
  const { store } = archive;
  // Bound before the spy takes its place, so that the mock can still do the real write.
  const putChunk = store.putChunk.bind(store);
  vi.spyOn(store, 'putChunk').mockImplementationOnce(async (row) => {
    await putChunk(row);
    // Deletes everything between the chunk's write and the renewal of its meta, the moment when a
    // recording could be left half there.
    await new PageStore().prune([], '*');
  });
  play(archive, s, 4);
  expect(await archive.list()).toEqual([]);
  play(archive, s, 4);
  const [meta] = await archive.list();
  // The numbering starts again at 0 with the frame at 8.05. Precision 0 allows a difference of
  // less than half a second.
  expect(meta.parts).toMatchObject([{ index: 0, start: expect.closeTo(8, 0) }]);
  await chunksOf(archive, meta);
});

test('a battle of which nothing can be kept still tells why', async () => {
  const store = new PageStore();
  const archive = recorder({ store });
  const s = battle();
  vi.spyOn(store, 'putChunk').mockRejectedValue(new Error('disk full'));
  play(archive, s, 4);
  // The list is awaited first, since the refusal is known only after the writes settle. With no
  // part stored, the message can be had from failureOf alone.
  expect([await archive.list(), archive.failureOf(s)]).toEqual([[], 'disk full']);
});

test('a refused write ends the recording with its message', async () => {
  const store = new PageStore();
  const archive = recorder({ store });
  const s = battle();
  play(archive, s, 4);
  // Lets part 0 reach the store before writes are refused, so there is something left to watch.
  await archive.list();
  vi.spyOn(store, 'putChunk').mockRejectedValue(new Error('disk full'));
  play(archive, s, 4);
  expect(await archive.list()).toMatchObject([
    { incomplete: true, error: 'disk full', parts: [{ index: 0 }] },
  ]);
  expect(errors).toEqual(['disk full']);
});

test('an exported battle comes back after it was deleted, under a new name', async () => {
  const archive = recorder();
  const s = battle();
  // Upper case on purpose: the import is expected to bring colours to lower case.
  s.units[0].personalPaint = { colors: ['#AABBCC', '#112233', '#112233'], pattern: 'solid', accessories: {} };
  play(archive, s, 9);
  archive.finish(s);
  const [meta] = await archive.list();
  const chunks = await chunksOf(archive, meta);
  const text = JSON.stringify(await archive.export(meta));
  await archive.remove(meta.id);
  expect(await archive.list()).toEqual([]);

  const imported = await archive.import(JSON.parse(text));
  expect(imported.id).not.toBe(meta.id);
  const [listed] = await archive.list();
  const { player, duration, parts, counts, casualties } = meta;
  expect(listed).toMatchObject({
    player,
    duration,
    parts,
    counts,
    casualties,
    external: true,
    status: '外部战局',
  });
  const restored = await chunksOf(archive, listed);
  expect(restored[0].definitions[0].personalPaint).toMatchObject({
    colors: ['#aabbcc', '#112233', '#112233'],
  });
  expect(restored.map(({ frames }) => frames)).toEqual(chunks.map(({ frames }) => frames));
});

test('an import that can not be written leaves nothing behind', async () => {
  const archive = recorder();
  const s = battle();
  play(archive, s, 9);
  archive.finish(s);
  const [meta] = await archive.list();
  const file = await archive.export(meta);
  const written: string[] = [];
  const putChunk = archive.store.putChunk.bind(archive.store);
  vi.spyOn(archive.store, 'putChunk').mockImplementation(async (row) => {
    // Part 0 is already written when part 1 fails, so the import has something to clean up.
    if (row.index === 1) throw new Error('disk full');
    written.push(row.id);
    await putChunk(row);
  });
  await expect(archive.import(file)).rejects.toThrow('disk full');
  // Looks in the store by the noted id, because a chunk left without its meta would not show in
  // the list.
  expect(await archive.store.chunk(written[0], 0)).toBeNull();
  expect(await archive.list()).toMatchObject([{ id: meta.id }]);
});
