import type { Actor, BattleState } from '../records/battleTypes';
import { clone } from './copyRule';
import {
  type ActorRow,
  DYNAMIC,
  GROUPS,
  PATH_COLUMN,
  type RecordingChunk,
  type RecordingFrame,
  STATE,
} from './recordingTypes';

/** Makes a record look like the battle at the time of a sample. Nothing steps it. */
export function applyFrame(s: BattleState, chunk: RecordingChunk, frame: RecordingFrame): void {
  const fields = s as unknown as Record<string, unknown>;
  for (const key of STATE) if (frame.shell[key] !== undefined) fields[key] = clone(frame.shell[key]);
  s.isReplay = true;
  s.elapsed = frame.t;
  s.inputMode = { kind: 'none' };
  s.selectedFormation = null;
  s.actorIndex.clear();
  GROUPS.forEach((group, i) => {
    s[group] = frame.rows[i].map((row) => actorOf(row, chunk));
    for (const a of s[group]) s.actorIndex.set(a.id, a);
  });
  for (const { engineer } of s.research) {
    if (!engineer) continue;
    engineer.path = [];
    s.actorIndex.set(engineer.id, engineer);
  }
  s.projectiles = clone(frame.projectiles) as BattleState['projectiles'];
  s.wrecks = clone(frame.wrecks) as BattleState['wrecks'];
  s.hitEffects = [];
}

function actorOf(row: ActorRow, { definitions }: RecordingChunk): Actor {
  const a: Record<string, unknown> = { ...definitions[row[0] as number] };
  DYNAMIC.forEach((column, i) => {
    const value = row[i + 1];
    if (value !== null) a[column] = value;
  });
  a.alive = true;
  // One point is enough for those who draw somebody on his way.
  a.path = row[PATH_COLUMN] === true ? [{ x: a.x, y: a.y }] : [];
  a.pathIndex = 0;
  a.needsPath = false;
  return a as unknown as Actor;
}
