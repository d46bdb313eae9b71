/*
 * Brings units, facilities and the ground's picture up to date for a camera that is not in use
 * yet, then starts preparing the scene for that camera's lens. The scene's own camera lends its
 * rectangle and stays where it is.
 */
import type { Visible } from '../../page/handles/visible';
import type { BattleState } from '../../records/battleTypes';
import { Camera } from '../../view/camera/camera';
import type { CameraPose } from '../../view/camera/cameraTypes';
import { refreshTexture } from './groundTexture';
import type { Scene } from './scene';
import { prepare } from './warmUp';

/** Gets ready what the opening flight will show first, at `pose`. */
export function preloadEntry(scene: Scene, state: BattleState, observed: Visible, pose: CameraPose): void {
  const ahead = new Camera(scene.T.WIDTH, scene.T.HEIGHT);
  ahead.layout(scene.camera.rect);
  ahead.surface = scene.T;
  ahead.focus(pose, pose.zoom);
  ahead.matrix();
  const { suspended } = scene;
  // While suspended, `refreshTexture` would only note the request and return.
  scene.suspended = false;
  try {
    if (scene.units) scene.units.eventCursor = state.eventSequence;
    scene.units?.update(state, observed, ahead);
    scene.updateFacilities(state, observed);
    const force = scene.pendingTextureForce;
    // Cleared first, because the waiting force is handed on right below.
    scene.pendingTextureForce = false;
    refreshTexture(scene, force);
  } finally {
    // Also after an error, so that a failed update cannot leave the scene switched on.
    scene.suspended = suspended;
  }
  scene.entryPreparation = prepare(scene, ahead.lens, false);
}
