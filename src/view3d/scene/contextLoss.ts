import { element } from '../../page/pageElements';
import type { Scene } from './scene';

/** The flat map takes over. A canvas never gets its context back: the page makes a new scene when it wants one. */
export function contextLost(scene: Scene, event: Event): void {
  event.preventDefault();
  scene.ready = false;
  scene.resetEffects();
  scene.error = 'WebGL context lost; using flat-map fallback';
  letGoOfCamera(scene);
  element('mapShell').classList.remove('three-terrain');
  scene.canvas.hidden = true;
  scene.onUnavailable();
}

/** The camera sees the flat map again. */
export function letGoOfCamera({ camera }: Scene): void {
  camera.surface = null;
  camera.pickSurface = null;
  camera.displayLens = null;
}
