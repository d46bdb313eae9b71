import { type ModelMaterial, renderOptions } from '../../page/renderOptions';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import type { Batch } from './instancedBatch';
import type { Units } from './units';

const STYLED = new Set(['body', 'detail', 'head', 'headLow', 'ghostBody', 'ghostDetail']);

/** Gives all models a surface; those that are made later get theirs by `styleNewModel`. */
export function styleModels({ batches, environment }: Units, surface: ModelMaterial): void {
  for (const [key, { mesh }] of batches) {
    if (STYLED.has(key) || key.startsWith('low-')) OrvaneRiVoMiniatures.styleMesh(mesh, surface, environment);
  }
}

/** Gives a model that was just made the surface that the player has chosen. */
export function styleNewModel({ environment }: Units, { mesh }: Batch): void {
  const surface = renderOptions().material ?? 'efficient';
  OrvaneRiVoMiniatures.styleMesh(mesh, surface, environment);
}
