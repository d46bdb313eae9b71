import type { ModelMaterial } from '../../page/renderOptions';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import type { Units } from './units';

const STYLED = new Set(['body', 'detail', 'head', 'headLow', 'ghostBody', 'ghostDetail']);

/** Gives all models a surface; those that are made later take it from the player's options. */
export function styleModels({ batches, environment }: Units, surface: ModelMaterial): void {
  for (const [key, { mesh }] of batches) {
    if (STYLED.has(key) || key.startsWith('low-')) OrvaneRiVoMiniatures.styleMesh(mesh, surface, environment);
  }
}
