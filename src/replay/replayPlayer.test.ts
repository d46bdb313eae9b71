import type { RecordedCamera } from '../view/camera/cameraTypes';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { emit, observeEvents } from '../battle/events/eventLog';
import { create } from '../battle/state/createBattle';
import { emptyMatch, field } from '../battle/testing/smallMatch';
import type { BattleState, Projectile } from '../records/battleTypes';
import { Archive } from './archive';
import { Player } from './replayPlayer';

let archive: Archive;
let camera: RecordedCamera;
let s: BattleState;

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  camera = { x: 0, y: 0, zoom: 1, pitch: 90, yaw: 0 };
  archive = new Archive({ ...OrvaneRiVoDesignModel }, { camera: () => camera });
  s = emptyMatch();
});
afterEach(() => {
  observeEvents();
  vi.unstubAllGlobals();
});

function sampleAt(time: number): void {
  s.elapsed = time;
  archive.sample(s, true);
}

async function watch(): Promise<Player> {
  return new Player(archive, (await archive.list())[0], create());
}

test('between two samples everything moves on, and turns the shorter way', async () => {
  const a = field(s, 0, { id: 'a', x: 1000, y: 1000, formationId: 'f1' });
  a.heading = 3;
  a.path = [{ x: 2000, y: 1000 }];
  camera.yaw = 350;
  const [{ engineer }] = s.research;
  engineer.x = 300;
  sampleAt(10);
  Object.assign(a, { x: 1100, heading: -3, path: [] });
  engineer.x = 350;
  camera = { ...camera, yaw: 10, zoom: 2 };
  field(s, 0, { id: 'late' });
  sampleAt(10.5);
  const player = await watch();

  const shown = await player.seek(10.2);
  expect(shown?.units.map(({ id }) => id)).toEqual(['a']);
  const [seen] = shown?.units ?? [];
  expect(seen).toMatchObject({
    x: expect.closeTo(1040),
    y: 1000,
    heading: expect.closeTo(3.1133, 4),
    alive: true,
  });
  expect(seen).toMatchObject({ formationId: 'f1', path: [{ x: 1000, y: 1000 }], pathIndex: 0 });
  expect(shown?.research[0].engineer.x).toBeCloseTo(320);
  expect(player.camera).toMatchObject({ yaw: expect.closeTo(358), zoom: expect.closeTo(1.4) });
  expect(shown).toMatchObject({ isReplay: true, elapsed: 10.2, phase: 'running' });

  await player.seek(10);
  expect(seen).toMatchObject({ x: 1000, heading: 3 });
  await player.seek(99);
  expect(player.time).toBe(10.5);
  expect(shown?.units.map(({ id, x, path }) => [id, x, path.length])).toEqual([
    ['a', 1100, 0],
    ['late', 2265, 0],
  ]);
  expect(shown?.actorIndex.get('late')).toBe(shown?.units[1]);
});

test('who is still there in the next sample keeps his record, and nothing in it grows old', async () => {
  const a = field(s, 0, { id: 'a', hit: { time: 1, angle: 0, push: 1, tilt: 1 } });
  const foe = field(s, 1, { id: 'foe', type: 'infantry', x: 1500, y: 900 });
  a.targetId = foe.id;
  sampleAt(1);
  Object.assign(a, { hit: null, targetId: null });
  s.research[0].engineer.posture = 'prone';
  sampleAt(1.5);
  const player = await watch();
  const [seen] = (await player.seek(1))?.units ?? [];
  expect(seen).toMatchObject({ aimPoint: { x: 1500, y: 900 }, aimUpdatedAt: 1, hit: { time: 1 } });
  expect((await player.seek(1.5))?.units[0]).toBe(seen);
  expect([seen.hit, seen.aimPoint]).toEqual([undefined, undefined]);
  expect((await player.seek(1))?.research[0].engineer.posture).toBeUndefined();
});

test('a time between two parts goes from the last frame of one to the first of the other', async () => {
  const a = field(s, 0, { x: 1000 });
  sampleAt(1);
  await archive.list();
  a.x = 1100;
  sampleAt(3);
  const player = await watch();
  expect(player.meta.parts).toMatchObject([{ end: 1 }, { start: 3 }]);
  expect((await player.seek(2.5))?.units[0].x).toBe(1075);
  expect((await player.seek(0))?.units[0].x).toBe(1000);
});

test('shots fly until they strike, also those of the part before', async () => {
  const fire = (id: number, duration: number) => {
    s.projectiles.push({ id, start: s.elapsed, duration, impacted: false } as Projectile);
    emit(s, 'weapon_fired', { sourceTeam: 0, projectileId: id, unitId: 'a' } as never);
  };
  s.eventSequence = 0;
  s.elapsed = 1;
  fire(1, 9);
  fire(2, 9);
  fire(3, 0.5);
  sampleAt(1.2);
  await archive.list();
  s.elapsed = 2;
  emit(s, 'impact', { projectileId: 2 } as never);
  sampleAt(2.2);
  const player = await watch();
  const seen = async (time: number) => {
    const shown = await player.seek(time);
    return [shown?.projectiles.map(({ id }) => id), shown?.events.length, shown?.eventSequence];
  };
  expect(await seen(0)).toEqual([[], 0, 0]);
  expect(await seen(1)).toEqual([[1, 2, 3], 3, 3]);
  expect(await seen(1.9)).toEqual([[1, 2], 3, 3]);
  expect(await seen(2)).toEqual([[1], 4, 4]);
});

test('of several seeks only the newest one writes, and none after the end of the replay', async () => {
  sampleAt(1);
  sampleAt(2);
  const player = await watch();
  const { state } = player;
  const seeks = await Promise.all([player.seek(1), player.seek(2)]);
  expect(seeks).toEqual([undefined, state]);
  const pending = player.seek(1);
  player.close();
  expect([await pending, await player.seek(1)]).toEqual([undefined, undefined]);
  expect(state?.elapsed).toBe(2);
});

test('a part that can not be read fails the seeks that need it, and no others', async () => {
  for (const time of [1, 2, 3]) {
    sampleAt(time);
    await archive.list();
  }
  const player = await watch();
  const { store } = archive;
  const read = store.readChunk.bind(store);
  vi.spyOn(store, 'readChunk').mockImplementation((id, index, playback) =>
    index === 2 ? Promise.reject(new Error('战局分块缺失')) : read(id, index, playback),
  );
  expect((await player.seek(1))?.elapsed).toBe(1);
  await expect(player.seek(2)).rejects.toThrow('战局分块缺失');
  expect((await player.seek(1))?.elapsed).toBe(1);
});

test.each([
  ['after the last part', 4],
  ['at the very moment at which a part ends', 3],
])(
  'a battle that is over %s shows its result, and can be watched from its beginning again',
  async (_, end) => {
    for (const time of [1, 2, 3]) {
      sampleAt(time);
      await archive.list();
    }
    s.result = { outcome: 'defeat', reason: 'surrender' } as BattleState['result'];
    s.finale = { baseId: 'base_0', reason: 'barracks_destroyed' } as BattleState['finale'];
    sampleAt(end);
    const player = await watch();
    expect(await player.seek(end)).toMatchObject({
      result: { outcome: 'defeat' },
      finale: { baseId: 'base_0' },
    });
    expect(await player.seek(1)).toMatchObject({ result: null, finale: undefined });
  },
);
