import { playable, RETAIN, type RecordingMeta } from '../recordingTypes';

/**
 * The recordings to delete: the one that is named, all with "*", or without a name those that can't be
 * played and all but the newest. A recording that is still being written always stays.
 */
export function removalRows(
  rows: readonly RecordingMeta[],
  activeIds: readonly string[],
  remove?: string,
): RecordingMeta[] {
  const inactive = rows.filter(({ id }) => !activeIds.includes(id));
  if (remove !== undefined) return inactive.filter(({ id }) => remove === '*' || id === remove);
  const watchable = inactive.filter(playable).sort(newestFirst);
  return [...inactive.filter((meta) => !playable(meta)), ...watchable.slice(RETAIN)];
}

function newestFirst(a: RecordingMeta, b: RecordingMeta): number {
  if (a.createdAt !== b.createdAt) return b.createdAt - a.createdAt;
  return a.id < b.id ? 1 : -1;
}
