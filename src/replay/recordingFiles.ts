import { cleanPaint } from '../rules/loadout/cleanLoadout';
import { heldIds } from './heldRecordings';
import { uid } from './recordingIds';
import {
  type BattleFile,
  FORMAT,
  MAX_FILE,
  playable,
  type RecordingChunk,
  type RecordingMeta,
  VERSION,
} from './recordingTypes';
import { packChunk } from './rowPacking';
import type { RecordingStore } from './stores/recordingStore';
import { validate } from './validateBattleFile';

const UNFINISHED: readonly string[] = ['进行中', '暂停封存'];

/** The recordings that can be watched, the newest first. `activeIds`: those that are still being recorded. */
export async function listRecordings(
  store: RecordingStore,
  activeIds: readonly string[],
): Promise<RecordingMeta[]> {
  const listed = (await store.list()).filter(playable).sort((a, b) => b.createdAt - a.createdAt);
  const held = await heldIds();
  for (const meta of listed) {
    meta.storedBytes ??= await store.size(meta);
    meta.recording = activeIds.includes(meta.id);
    // Its page was closed in the middle of the battle.
    if (!meta.recording && !held.includes(meta.id) && UNFINISHED.includes(meta.status))
      meta.status = '已结束';
  }
  return listed;
}

export async function exportRecording(store: RecordingStore, meta: RecordingMeta): Promise<BattleFile> {
  if ((meta.sourceBytes ?? 0) > MAX_FILE) {
    throw new Error('回看超过当前 JSON 导出大小上限，可在本机分段播放');
  }
  const chunks: RecordingChunk[] = [];
  for (const { index } of meta.parts) chunks.push(packChunk(await store.readChunk(meta.id, index, 'file')));
  return { format: FORMAT, version: VERSION, meta, chunks };
}

/** Answers the record under which the file's battle is kept now. */
export async function importRecording(
  store: RecordingStore,
  file: unknown,
  session: string,
): Promise<RecordingMeta> {
  const { meta: given, chunks } = validate(file);
  const meta: RecordingMeta = {
    ...given,
    id: uid(),
    session,
    createdAt: Date.now(),
    external: true,
    storedBytes: 0,
    status: '外部战局',
  };
  let storedBytes = 0;
  try {
    for (const [index, chunk] of chunks.entries()) {
      cleanPaints(chunk);
      storedBytes += (await store.writeChunk(meta.id, index, chunk)).storedBytes;
    }
    await store.put({ ...meta, storedBytes });
  } catch (error) {
    await discard(store, meta);
    throw error;
  }
  return { ...meta, storedBytes };
}

/** Paint from outside is held to the same rules as the player's own. */
function cleanPaints({ definitions }: RecordingChunk): void {
  for (const definition of definitions) {
    const { personalPaint: paint } = definition;
    if (paint) definition.personalPaint = cleanPaint(paint);
  }
}

/** Chunks can only be deleted with their match. */
async function discard(store: RecordingStore, meta: RecordingMeta): Promise<void> {
  try {
    await store.put(meta);
    await store.prune([], meta.id);
  } catch (error) {
    console.error('Part of a refused import stays stored.', error);
  }
}
