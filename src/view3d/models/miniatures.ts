import { buildAccessory } from './accessories';
import { buildActor } from './actorModels';
import { appearance, forgetLooks } from './appearance';
import type { AddBlock, AddPart, Appearance } from './modelTypes';
import { personalHull, primitive, releaseHulls } from './personalHull';
import { styleMesh } from './surfacePresets';

/** How every actor looks, the machines of 2030, and the surfaces of all models. */
export const OrvaneRiVoMiniatures = {
  appearance,
  /** No model is built of blocks any more; tools still hand over their adder. */
  buildActor: (kind: string, look: Appearance, part: AddPart, _block?: AddBlock, distant = false) =>
    buildActor(kind, look, part, distant),
  buildAccessory,
  personalHull,
  primitive,
  styleMesh,
  /** Looks made before stay valid for whoever holds them. */
  clear() {
    releaseHulls();
    forgetLooks();
  },
};
