import type { RecordedCamera } from '../view/camera/cameraTypes';
import { type KnownActors, readActors } from './actorCapture';
import {
  type BattleShell,
  emptyChunk,
  type RecordedEvent,
  type RecordedProjectile,
  type RecordingChunk,
  type RecordingFrame,
  STATE,
} from './recordingTypes';
import { packChunk } from './rowPacking';
import { FRAME, SHOT } from './sampleBattle';
import { type EncodedChunk, encodeChunk } from './stores/chunkCodec';
import { readTape, type Tape, type TapeReader } from './tape';

export interface PressedChunk extends EncodedChunk {
  /** The tape's, free for the next one. */
  cells: Tape['cells'];
}

/** Makes of a chunk's tape what a store keeps. It takes longer than the battle's steps. */
export type Press = (tape: Tape) => Promise<PressedChunk>;

export const pressHere: Press = async (tape) => ({
  ...(await encodeChunk(packChunk(chunkOn(tape)))),
  cells: tape.cells,
});

function chunkOn(written: Tape): RecordingChunk {
  const tape = readTape(written);
  const chunk = emptyChunk();
  const actors: KnownActors = { definitions: chunk.definitions, values: [] };
  const { events, frames } = chunk;
  while (!tape.atEnd()) {
    const kind = tape.number();
    if (kind !== FRAME) events.push(readEvent(tape, kind === SHOT));
    else {
      const frame = readFrame(tape, actors);
      if (frames[frames.length - 1]?.t === frame.t) frames.pop();
      frames.push(frame);
    }
  }
  return chunk;
}

function readFrame(tape: TapeReader, actors: KnownActors): RecordingFrame {
  const t = tape.number();
  const shell: BattleShell = {};
  for (const key of STATE) {
    const value = tape.read();
    if (value !== undefined) shell[key] = value;
  }
  return {
    t,
    shell,
    rows: readActors(tape, actors),
    camera: tape.read() as RecordedCamera | null,
    projectiles: tape.read() as RecordedProjectile[],
    wrecks: Array.from({ length: tape.number() }, () => tape.read() as object),
  };
}

function readEvent(tape: TapeReader, isShot: boolean): RecordedEvent {
  const event = tape.read() as RecordedEvent;
  return isShot ? { ...event, projectile: tape.read() as RecordedProjectile | null } : event;
}
