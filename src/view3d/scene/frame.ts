import { Color, Mesh, Vector3, type WebGLRenderer } from 'three';
import { renderOptions } from '../../page/renderOptions';
import { type ShakeOffset, shakeOffset } from './cameraShake';
import { fitDrawing } from './drawingSize';
import { renderFlare } from './lensFlare';
import { drawPost } from './postPass';
import type { Scene } from './scene';
import { fogDensity } from './thickFog';

/** Around the view, where the canvas is larger. */
const BESIDE_VIEW = new Color('#d4dfe1');

/**
 * Radians, less than anybody sees. Leaning down by exactly 45° along an axis of the map, the lens would have four
 * corners of the background's cube in its own plane, and a flat grey would take the place of the classroom.
 */
const ASKEW = 1e-4;

const focusPoint = new Vector3();
const offset: ShakeOffset = { x: 0, y: 0, strength: 0 };

/** `time` in battle seconds. `capture` leaves the picture in the target of the post pass. */
export function render(scene: Scene, time: number, capture: boolean): void {
  const { renderer, camera } = scene;
  if (!scene.ready || !renderer || document.hidden || !camera.is3D) return;
  if (!fitDrawing(scene, renderer)) return;
  const now = performance.now();
  const focus = aimLens(scene);
  if (scene.scene.fog) scene.denseFog.density = fogDensity(focus);
  if (renderOptions().effects !== false) scene.cinematic?.update(time, scene.renderLens);
  scene.updateCloudOpacity(scene.renderLens, now);
  shakeOffset(scene, now, offset);
  shakeLens(scene);
  uploadCanvases(scene);
  if (scene.section) scene.section.visible = true;
  driftMist(scene, time);

  const samples = scene.target?.samples ?? 0;
  const styled = scene.renderStyle !== 'none' && scene.renderStyle !== 'mist';
  scene.postActive = offset.strength > 0.035 || samples > 0 || styled;
  drawScene(scene, renderer, scene.postActive || capture);
  if (scene.postActive) drawPost(scene, renderer, focus, offset);
  if (!capture) renderFlare(scene);
}

/** Takes over the camera's lens, and answers how far it is from what it looks at. */
function aimLens({ T, camera, renderLens }: Scene): number {
  camera.matrix();
  const lens = camera.liftedLens;
  const focus = focusPoint.set(camera.x, -camera.y, T.heightAt(camera.x, camera.y)).distanceTo(lens.position);
  renderLens.copy(lens, false);
  renderLens.rotateX(ASKEW).updateMatrixWorld();
  // With the camera's own near plane the depth of far things would be too coarse: units would vanish under their
  // shadows. Particles fly 120 units before the lens.
  renderLens.near = Math.min(100, focus / 50);
  renderLens.updateProjectionMatrix();
  return focus;
}

/** Moves the picture by some pixels; the camera itself stays where it is. */
function shakeLens({ camera, renderLens }: Scene): void {
  const { elements } = renderLens.projectionMatrix;
  elements[8] += (2 * offset.x) / camera.rect.w;
  elements[9] += (2 * offset.y) / camera.rect.h;
  renderLens.projectionMatrixInverse.copy(renderLens.projectionMatrix).invert();
  camera.displayLens = renderLens;
}

function uploadCanvases(scene: Scene): void {
  if (scene.actorDirty) scene.updateCanvasTexture('actorTexture', scene.actors);
  scene.actorDirty = false;
  if (scene.fogDirty) scene.updateCanvasTexture('fogTexture', scene.fog);
  scene.fogDirty = false;
}

function drawScene(scene: Scene, renderer: WebGLRenderer, offScreen: boolean): void {
  const { target, h } = scene;
  const { rect } = scene.camera;
  const bottom = h - rect.y - rect.h;
  if (offScreen && target) {
    const ratio = renderer.getPixelRatio();
    // The target's own, because the shadow pass forgets a viewport that was set on the renderer.
    target.viewport.set(rect.x, bottom, rect.w, rect.h).multiplyScalar(ratio);
    renderer.setRenderTarget(target);
  } else {
    renderer.setViewport(rect.x, bottom, rect.w, rect.h);
  }
  // Whatever was drawn with a background colour of its own has left that behind.
  renderer.setClearColor(BESIDE_VIEW);
  renderer.clear();
  renderer.render(scene.scene, scene.renderLens);
  renderer.setRenderTarget(null);
}

function driftMist({ groundMist }: Scene, time: number): void {
  if (!groundMist?.visible) return;
  // All its sheets share one material.
  const [sheet] = groundMist.children;
  if (sheet instanceof Mesh) sheet.material.uniforms.time.value = time;
}
