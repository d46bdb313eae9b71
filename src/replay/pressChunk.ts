import { definitionOf, rowsOf } from './actorCapture';
import { clone } from './copyRule';
import type { RecordingChunk } from './recordingTypes';
import { packChunk } from './rowPacking';
import type { CapturedChunk } from './sampleBattle';
import { type EncodedChunk, encodeChunk } from './stores/chunkCodec';

/** Makes of a filled chunk what a store keeps. It takes longer than the battle's steps. */
export type Press = (chunk: CapturedChunk) => Promise<EncodedChunk>;

export const pressHere: Press = async (chunk) => encodeChunk(pressChunk(chunk));

/** The chunk as it is stored, with packed rows. */
function pressChunk({ definitions, frames, events }: CapturedChunk): RecordingChunk {
  const values: unknown[] = [];
  return packChunk({
    definitions: definitions.map(definitionOf),
    frames: frames.map(({ actors, projectiles, wrecks, ...frame }) => ({
      t: frame.t,
      shell: frame.shell,
      rows: rowsOf(actors, values),
      camera: frame.camera,
      projectiles: clone(projectiles),
      wrecks: clone(wrecks),
    })),
    events: events.map(({ event, projectile }) =>
      clone(projectile === undefined ? event : { ...event, projectile }),
    ),
  });
}
