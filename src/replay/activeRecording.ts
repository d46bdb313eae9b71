import type { BattleState } from '../records/battleTypes';
import { hold } from './heldRecordings';
import { uid } from './recordingIds';
import type { RecordingMeta } from './recordingTypes';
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
  /** Other pages may say that it is over. */
  release(): void;
}

export function newRecording(s: BattleState, session: string): ActiveRecording {
  return {
    meta: {
      id: uid(),
      session,
      createdAt: Date.now(),
      mapId: s.mapId,
      player: s.playerName,
      opponent: s.opponentName || s.opponentPlayerName || '',
      faction: s.faction,
      enemyFaction: s.enemyFaction,
      duration: 0,
      status: '进行中',
      parts: [],
      counts: {},
      external: false,
    },
    chunk: openChunk(),
    nextSample: s.elapsed,
    lastSample: null,
    queue: Promise.resolve(),
    pending: 0,
    bytes: 0,
    nextPart: 0,
    finished: false,
    failed: false,
    suspended: false,
    release() {},
  };
}

export function isOpen({ failed, finished, suspended }: ActiveRecording): boolean {
  return !failed && !finished && !suspended;
}

/** What follows is a recording of its own. */
export function beginAnew(recording: ActiveRecording): void {
  Object.assign(recording.meta, { id: uid(), createdAt: Date.now(), parts: [], storedBytes: 0 });
  recording.bytes = 0;
  recording.nextPart = 0;
  recording.release();
  recording.release = hold(recording.meta.id);
}
