import type { Object3D } from 'three';
import { renderOptions } from '../../page/renderOptions';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import { attachObjectFog } from '../scene/objectFog';
import type { Scene } from '../scene/scene';

/** Gives what stands on the map the fog of war and the surface that the player chose for all models. */
export function dressModel(scene: Scene, model: Object3D): void {
  // In this order: the fog comes with copies of the materials, and a copy knows nothing of surfaces.
  attachObjectFog(scene, model);
  const surface = renderOptions().material ?? 'efficient';
  model.traverse((node) => OrvaneRiVoMiniatures.styleMesh(node, surface, scene.reflectiveEnvironment));
}
