import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { create } from '../../battle/state/createBattle';
import type { HistoryBridge } from '../../page/handles/historyHandles';
import { fakeDocument } from '../../session/testing/testPage';
import type { Archive } from '../archive';
import type { RecordingMeta } from '../recordingTypes';
import { Player } from '../replayPlayer';
import { createLibrary, type Library } from './libraryState';
import { wireBar } from './replayBar';
import { leaveReplay, moveTo, tick, watch } from './replaySession';

let library: Library;
let seek: ReturnType<typeof vi.fn>;
let calls: string[];
let paused: boolean;
let find: ReturnType<typeof fakeDocument>;

beforeEach(() => {
  find = fakeDocument();
  calls = [];
  paused = false;
  const note = (name: string) => (value?: unknown) =>
    void calls.push(value === undefined ? name : `${name} ${value}`);
  const bridge = {
    paused: () => paused,
    pause(value: boolean) {
      paused = value;
    },
    wake() {},
    report: note('report'),
    seeked: note('seeked'),
    leave: note('leave'),
    pose: note('pose'),
    enter: note('enter'),
    model: { create, dispose: () => calls.push('dispose') },
  } as unknown as HistoryBridge;
  library = createLibrary(bridge, {} as Archive);
  const player = { time: 10, duration: 20, playing: true, state: create(), close() {} };
  seek = vi.fn(async (time: number) => {
    player.time = time;
    return player.state;
  });
  library.player = Object.assign(player, { seek }) as unknown as Player;
  library.pending = 10;
});
afterEach(() => vi.unstubAllGlobals());

test('the replay goes on with the frames, one seek at a time, and starts the sound anew after a leap', async () => {
  tick(library, 0.05);
  tick(library, 0.05);
  expect(seek.mock.calls).toEqual([[10.05]]);
  await expect.poll(() => library.busy).toBe(false);
  expect(calls).toEqual([]);
  library.pending = 15;
  tick(library, 0.05);
  await expect.poll(() => library.busy).toBe(false);
  expect(seek).toHaveBeenLastCalledWith(15.05);
  expect(calls).toEqual(['seeked']);
});

test('the pause button of the page holds the replay, and lets it go on', () => {
  for (const held of [true, false]) {
    paused = held;
    tick(library, 0);
    expect([library.player?.playing, find('replayPlay').textContent]).toEqual([
      !held,
      held ? '播放' : '暂停',
    ]);
  }
});

test('at its end the replay stands still, however short the last step is', async () => {
  await library.player?.seek(19.9995);
  library.pending = 19.9995;
  tick(library, 0.05);
  await expect.poll(() => library.busy).toBe(false);
  expect([library.player?.playing, paused]).toEqual([false, true]);
  tick(library, 0.05);
  expect(seek).toHaveBeenCalledTimes(2);
});

test.each([
  { place: 19.9, shown: 19.96 },
  { place: 19.8, shown: 19.8 },
])(
  'the slider at $place of 19.96 seconds shows $shown, also while the replay is held',
  async ({ place, shown }) => {
    Object.assign(library.player ?? {}, { duration: 19.96, playing: false });
    paused = true;
    wireBar(library);
    const slider = find('replaySeek');
    slider.value = String(place);
    slider.dispatch('input');
    await expect.poll(() => library.player?.time).toBe(shown);
  },
);

test.each([
  ['战局分块缺失', '战局分块缺失'],
  ['incorrect data check', '未能完成，请重试'],
])('a part that fails with "%s" stops the replay once, and the player reads "%s"', async (message, text) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  seek.mockRejectedValue(new Error(message));
  for (let frame = 0; frame < 5; frame++) {
    tick(library, 0.05);
    await expect.poll(() => library.busy).toBe(false);
  }
  expect(calls).toEqual([`report ${text}`]);
  expect([seek.mock.calls.length, paused]).toEqual([1, true]);
});

test.each([
  ['library is closed', false, false],
  ['page is hidden', true, true],
])('a replay whose %s while it loads leaves the battle on display', async (_, open, hidden) => {
  Object.assign(find('historyDialog'), { open });
  Object.assign(document, { hidden });
  vi.spyOn(Player.prototype, 'seek').mockResolvedValue(undefined);
  library.player = null;
  await watch(library, { parts: [{ index: 0, start: 0, end: 1 }] } as RecordingMeta);
  expect([calls, library.player, library.busy]).toEqual([['dispose'], null, false]);
});

test('a replay that is left while it seeks changes nothing any more', async () => {
  const move = moveTo(library, 15);
  leaveReplay(library);
  await move;
  leaveReplay(library);
  expect(calls).toEqual(['leave', 'dispose']);
});
