import type { Texture } from 'three';
import { OrvaneRiVoLowModels } from '../models/lowModels';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import type { Appearance } from '../models/modelTypes';
import { makeBatch } from './batchTable';
import type { Batch } from './instancedBatch';
import { styleNewModel } from './modelSurfaces';
import type { Units } from './units';

/** Batches of one look by the names of their parts. */
export interface PartBatches {
  readonly look: Appearance;
  /** Of the batches' names. */
  readonly ending: string;
  readonly batches: Map<string, Batch>;
}

/** All batches of one look, found once: joining their names for each part would take longest of all. */
export interface LookBatches {
  readonly near: PartBatches;
  readonly far: PartBatches;
  /** See-through. */
  readonly ghost: PartBatches;
  readonly farGhost: PartBatches;
  /** Plain boxes in a player's own paint. */
  readonly painted: PartBatches;
}

export function batchesOf(units: Units, look: Appearance): LookBatches {
  let batches = units.looks.get(look);
  if (!batches) {
    const parts = (ending: string): PartBatches => ({ look, ending, batches: new Map() });
    batches = {
      near: parts(''),
      far: parts('-far'),
      ghost: parts('-ghost'),
      farGhost: parts('-far-ghost'),
      painted: parts(''),
    };
    units.looks.set(look, batches);
  }
  return batches;
}

/** The batch of a textured part, such as "turret". */
export function modelBatch(units: Units, parts: PartBatches, name: string): Batch {
  return parts.batches.get(name) ?? makeModelBatch(units, parts, name);
}

/** Soldiers of all roles wear the same; they differ in their weapons. */
const UNIFORM = new Set(['torso', 'helmet', 'leg', 'armL', 'armR', 'prone', 'crouched', 'personFar']);

function makeModelBatch(units: Units, { look, ending, batches }: PartBatches, name: string): Batch {
  const texture = OrvaneRiVoLowModels.texture(look);
  const wearing = UNIFORM.has(name) ? `${name}${ending}-${texture.uuid}` : '';
  let batch = units.uniforms.get(wearing);
  if (!batch) {
    batch = buildModelBatch(units, look, ending, name, texture);
    if (wearing) units.uniforms.set(wearing, batch);
  }
  batches.set(name, batch);
  return batch;
}

function buildModelBatch(
  units: Units,
  look: Appearance,
  ending: string,
  name: string,
  texture: Texture,
): Batch {
  const ghost = ending.endsWith('ghost');
  const model = OrvaneRiVoLowModels.geometry(name, look, ending.startsWith('-far'));
  const batch = makeBatch(units, `low-${name}-${look.key}${ending}`, ghost ? model.clone() : model, {
    fading: ghost,
    shadows: true,
    texture,
  });
  if (ghost) batch.mesh.material.alphaTest = 0.01;
  styleNewModel(units, batch);
  return batch;
}

/** The batch of a plain box or ball in the player's own paint. `hull`: with what its vehicle wears. */
export function paintedBatch(
  units: Units,
  { look, batches }: PartBatches,
  key: 'body' | 'detail' | 'head',
  hull: boolean,
  fading: boolean,
): Batch {
  const name = hull ? 'hull' : key;
  let batch = batches.get(name);
  if (!batch) {
    const shape = hull ? OrvaneRiVoMiniatures.personalHull(look) : units.fixed[key].mesh.geometry;
    batch = makeBatch(units, `personal-${key}-${look.key}${hull ? '-hull' : ''}`, shape.clone(), {
      fading,
      texture: OrvaneRiVoLowModels.paintTexture(look),
    });
    batches.set(name, batch);
  }
  return batch;
}
