import {
  BoxGeometry,
  Mesh,
  MeshLambertMaterial,
  type PerspectiveCamera,
  Vector4,
  WebGLRenderTarget,
} from 'three';
import { FULL_VIEW } from './fullView';
import { compileScene } from './programReadiness';
import type { Scene } from './scene';

/** Farther away than any view reaches. */
const OUT_OF_SIGHT = 1e7;

/** Once per scene, while the player still chooses his battle: the first frames of the 3D view then don't stall. */
export function preparePrograms(scene: Scene): void {
  if (scene.programsPrepared || !scene.ready) return;
  scene.programsPrepared = true;
  // Jets come later, and their kind of material with them.
  const jet = new Mesh(new BoxGeometry(), new MeshLambertMaterial({ transparent: true }));
  jet.position.setScalar(OUT_OF_SIGHT);
  scene.aircraftWarmMaterial = jet.material;
  scene.scene.add(jet);
  scene.camera.matrix();
  scene.programPreparation = scene.whenNeeded
    .then(() => prepare(scene, scene.camera.lens, true))
    .finally(() => {
      jet.removeFromParent();
      jet.geometry.dispose();
    });
}

/** Ends in any case: a battle may wait for it. */
export async function prepare(scene: Scene, lens: PerspectiveCamera, withPasses: boolean): Promise<void> {
  try {
    let ready = await compileScene(scene, scene.scene, lens);
    if (withPasses) {
      ready &&= await compileScene(scene, scene.post, FULL_VIEW);
      ready &&= await compileScene(scene, scene.flareScene, FULL_VIEW);
    }
    if (ready && scene.ready && !document.hidden) warmPrograms(scene, lens);
  } catch (cause) {
    scene.preparationError = String(cause);
  }
}

const viewport = new Vector4();

/** Draws everything once, one pixel large: some drivers finish a program only when it is used. */
export function warmPrograms(scene: Scene, lens: PerspectiveCamera): void {
  const { renderer, target } = scene;
  if (!renderer || !target) return;
  const drawnOn = renderer.getRenderTarget();
  renderer.getViewport(viewport);
  const pixel = new WebGLRenderTarget(1, 1);
  const takeOut = scene.units?.showSamples();
  try {
    target.viewport.set(0, 0, 1, 1);
    renderer.setRenderTarget(target);
    renderer.render(scene.scene, lens);
    renderer.setRenderTarget(pixel);
    renderer.render(scene.post, FULL_VIEW);
    renderer.render(scene.flareScene, FULL_VIEW);
  } finally {
    takeOut?.();
    renderer.setRenderTarget(drawnOn);
    renderer.setViewport(viewport);
    pixel.dispose();
  }
}
