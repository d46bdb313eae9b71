import type { BattleState } from '../records/battleTypes';
import { uid } from './recordingIds';
import { playable, type RecordingMeta } from './recordingTypes';
import { type OpenChunk, openChunk } from './sampleBattle';

/** What is known of a battle while it is recorded. */
export interface ActiveRecording {
  meta: RecordingMeta;
  chunk: OpenChunk;
  /** Battle times. */
  nextSample: number;
  lastSample: number | null;
  /** The end of the chain in which everything reaches the store. */
  queue: Promise<void>;
  /** Chunks on their way to the store. */
  pending: number;
  /** JSON text stored so far. */
  bytes: number;
  nextPart: number;
  finished: boolean;
  failed: boolean;
  suspended: boolean;
}

export function newRecording(s: BattleState, session: string): ActiveRecording {
  return {
    meta: {
      id: uid(),
      session,
      createdAt: Date.now(),
      mapId: s.mapId,
      player: s.playerName,
      opponent: s.opponentName,
      faction: s.faction,
      enemyFaction: s.enemyFaction,
      duration: 0,
      status: '进行中',
      parts: [],
      counts: {},
      external: false,
    },
    chunk: openChunk(),
    nextSample: 0,
    lastSample: null,
    queue: Promise.resolve(),
    pending: 0,
    bytes: 0,
    nextPart: 0,
    finished: false,
    failed: false,
    suspended: false,
  };
}

export function isOpen({ failed, finished, suspended }: ActiveRecording): boolean {
  return !failed && !finished && !suspended;
}

/** Nothing can be added to a damaged record. */
export function canGoOn(meta: RecordingMeta): boolean {
  const { combat, counts, sourceBytes = 0 } = meta;
  const isCounted = typeof counts === 'object' && counts !== null && Number.isFinite(sourceBytes);
  const sides =
    combat === undefined || (Array.isArray(combat) && combat.length === 2 && combat.every(Boolean));
  return playable(meta) && isCounted && sides;
}

/** What was recorded of the battle before its page closed, up to the time `elapsed`, becomes the beginning. */
export function continueFrom(recording: ActiveRecording, earlier: RecordingMeta, elapsed: number): void {
  const { session, status } = recording.meta;
  // A page that broke down may have recorded more than it had saved.
  const parts = earlier.parts.filter(({ end }) => end <= elapsed);
  Object.assign(recording.meta, earlier, { session, status, parts });
  recording.bytes = earlier.sourceBytes ?? 0;
  recording.nextPart = parts.length;
}

/** What follows is a recording of its own. */
export function beginAnew(recording: ActiveRecording): void {
  Object.assign(recording.meta, { id: uid(), createdAt: Date.now(), parts: [], storedBytes: 0 });
  recording.bytes = 0;
  recording.nextPart = 0;
}
