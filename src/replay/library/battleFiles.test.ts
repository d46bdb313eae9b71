import { expect, test } from 'vitest';
import { type BattleFile, FORMAT, type RecordingChunk, type RecordingMeta, VERSION } from '../recordingTypes';
import { readBattleFile, writeBattleFile } from './battleFiles';

const chunk: RecordingChunk = { definitions: [], frames: [], events: [{ id: 1, time: 2, type: '炮' }] };
const battle: BattleFile = {
  format: FORMAT,
  version: VERSION,
  meta: { player: '甲' } as RecordingMeta,
  chunks: Array(500).fill(chunk),
};

const pressed = (file: Blob) => new Response(file.stream().pipeThrough(new CompressionStream('gzip'))).blob();

test('a battle is written as JSON text, and also read as earlier versions pressed it', async () => {
  const file = writeBattleFile(battle);
  expect(JSON.parse(await file.text())).toEqual(battle);
  for (const data of [file, await pressed(file)]) expect(await readBattleFile(data)).toEqual(battle);
});

test('a file that is too large is refused, also when it hides its size; a damaged one is no battle file', async () => {
  const data = await pressed(writeBattleFile(battle));
  for (const most of [data.size - 1, data.size + 1000]) {
    await expect(readBattleFile(data, most)).rejects.toThrow('战局文件不能超过512MB');
  }
  expect(await readBattleFile(data.slice(0, 200))).toBeNull();
  expect(await readBattleFile(new Blob(['Dear player']))).toBeNull();
});
