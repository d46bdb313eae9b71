import { afterEach, expect, test, vi } from 'vitest';
import { type BattleFile, FORMAT, type RecordingChunk, type RecordingMeta, VERSION } from '../recordingTypes';
import { readBattleFile, writeBattleFile } from './battleFiles';

const chunk: RecordingChunk = { definitions: [], frames: [], events: [{ id: 1, time: 2, type: '炮' }] };
const battle: BattleFile = {
  format: FORMAT,
  version: VERSION,
  meta: { player: '甲' } as RecordingMeta,
  chunks: Array(500).fill(chunk),
};

afterEach(() => vi.unstubAllGlobals());

test('a battle is read as it was written, and takes little room where the browser can press it', async () => {
  const pressed = await writeBattleFile(battle);
  vi.stubGlobal('CompressionStream', undefined);
  const plain = await writeBattleFile(battle);
  expect([plain.suffix, pressed.suffix]).toEqual(['.json', '.json.gz']);
  expect(pressed.data.size).toBeLessThan(plain.data.size / 5);
  for (const { data } of [plain, pressed]) expect(await readBattleFile(data)).toEqual(battle);
});

test('a file that is too large is refused, also when it hides its size; a damaged one is no battle file', async () => {
  const { data } = await writeBattleFile(battle);
  for (const most of [data.size - 1, data.size + 1000]) {
    await expect(readBattleFile(data, most)).rejects.toThrow('战局文件不能超过512MB');
  }
  expect(await readBattleFile(data.slice(0, 200))).toBeNull();
  expect(await readBattleFile(new Blob(['Dear player']))).toBeNull();
});
