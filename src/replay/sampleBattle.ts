import type { BattleModel } from '../battle/battleModel';
import type { BattleEvent } from '../records/battleEvents';
import type { BattleState } from '../records/battleTypes';
import type { RecordedCamera } from '../view/camera/cameraTypes';
import { newRoll, type Roll, writeActors } from './actorCapture';
import { clone } from './copyRule';
import { type RecordingMeta, STATE } from './recordingTypes';
import { type OpenTape, openTape, write, writeFields, writeNumber, writeOnce } from './tape';

/** What comes next on a chunk's tape. */
export const [FRAME, EVENT, SHOT] = [0, 1, 2];

/** A chunk that is being filled. */
export interface OpenChunk {
  tape: OpenTape;
  roll: Roll;
  frames: number;
  events: number;
  /** The tape's end and the number of events after the last frame. */
  seen: { end: number; events: number };
  /** Battle times of the first and of the last frame. */
  start: number | null;
  end: number | null;
}

export function openChunk(cells?: Float64Array<ArrayBuffer>): OpenChunk {
  const seen = { end: 0, events: 0 };
  return { tape: openTape(cells), roll: newRoll(), frames: 0, events: 0, seen, start: null, end: null };
}

/** Adds the battle as it stands. It takes the place of a frame of the same time. */
export function sampleBattle(s: BattleState, chunk: OpenChunk, camera: RecordedCamera | null): void {
  const { tape } = chunk;
  writeNumber(tape, FRAME);
  writeNumber(tape, s.elapsed);
  writeFields(tape, s, STATE);
  writeActors(tape, s, chunk.roll);
  write(tape, camera ?? null, 'camera');
  write(tape, s.projectiles, 'projectiles');
  writeNumber(tape, s.wrecks.length);
  // Nobody changes a wreck.
  for (const wreck of s.wrecks) writeOnce(tape, wreck, 'wreck');
  if (chunk.end !== s.elapsed) chunk.frames++;
  chunk.start ??= s.elapsed;
  chunk.end = s.elapsed;
  chunk.seen = { end: tape.end, events: chunk.events };
}

export function recordEvent(s: BattleState, chunk: OpenChunk, event: BattleEvent): void {
  const { tape } = chunk;
  chunk.events++;
  if (event.type !== 'weapon_fired') {
    writeNumber(tape, EVENT);
    write(tape, event, event.type);
  } else {
    writeNumber(tape, SHOT);
    write(tape, event, event.type);
    write(tape, s.projectiles[s.projectiles.length - 1] ?? null, 'projectiles');
  }
}

/** Drops the events since the last frame. */
export function forgetUnseen(chunk: OpenChunk): void {
  chunk.tape.end = chunk.seen.end;
  chunk.events = chunk.seen.events;
}

/** Sums the battle up in the record of the match. */
export function summarise(meta: RecordingMeta, s: BattleState, model: BattleModel): void {
  const survivors: [number, number] = [0, 0];
  for (const { team } of model.livingActors(s)) survivors[team]++;
  const research: [number, number] = [0, 0];
  const labs: [number, number] = [0, 0];
  for (const lab of s.research) {
    if (lab.research >= model.RESEARCH_SECONDS) research[lab.team]++;
    if (lab.health > 0) labs[lab.team]++;
  }
  const enemyLosses = clone(s.enemyLosses);
  Object.assign(meta, {
    hosted: s.hostedEver === true,
    survivors,
    research,
    labs,
    casualties: [clone(s.losses), enemyLosses],
    stats: { ...clone(model.stats(s)), enemyLosses },
    result: clone(s.result),
  } satisfies Partial<RecordingMeta>);
}
