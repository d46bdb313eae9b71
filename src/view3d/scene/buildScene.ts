/*
 * Turns an empty scene into one that can be drawn: it opens a WebGL 2 renderer, fills the scene's
 * fields with ground, surroundings, canvases, units and overlays, and then marks it ready. The
 * steps hand their results on through the scene, so their order counts: the ground comes first,
 * because the section, the canvas layers and the fog veil read its mesh. Without a renderer all
 * the rest is skipped.
 */
import { PCFShadowMap, WebGLRenderer } from 'three';
import { renderOptions } from '../../page/renderOptions';
import { reasonOf } from '../../rules/reasonOf';
import { classroom } from '../diorama/classroom';
import { Airlift } from '../overlays/airlift';
import { Cinematic } from '../overlays/particleGusts';
import { Units } from '../units/units';
import { layCanvases } from './canvasLayers';
import { capabilities } from './capabilities';
import { veilGround } from './fogOfWar';
import { COLUMNS, createGround, ROWS } from './groundMesh';
import { pickSurface } from './groundPicking';
import { createPostTarget } from './postPass';
import type { Scene } from './scene';

/** Without WebGL the scene stays empty and never becomes ready; `error` says why. */
export function buildScene(scene: Scene): void {
  const renderer = openRenderer(scene);
  if (!renderer) return;
  scene.renderer = renderer;
  scene.renderCapabilities = capabilities(renderer);
  // The sun's target has to be in the scene as well, or three would not update its world matrix,
  // from which the direction of the light is taken.
  scene.scene.add(scene.hemisphere, scene.sun, scene.sun.target);
  layGround(scene);
  standOnTable(scene, renderer);
  layCanvases(scene);
  veilGround(scene.ground.material, scene.fogUniform);
  scene.camera.surface = scene.T;
  scene.camera.pickSurface = (x, y) => pickSurface(scene, x, y);
  scene.makeClouds();
  // Comes after `standOnTable`, which sets the environment that the units are given here.
  scene.units = createUnits(scene);
  scene.airlift = new Airlift(scene.scene, scene.T);
  scene.cinematic = new Cinematic(scene.scene, scene.reducedMotion);
  scene.target = createPostTarget(renderer, scene.postMaterial);

  // Until now `render` and `updateEffects` return at once, so no frame meets a half-built scene.
  scene.ready = true;
  scene.setRendering(renderOptions());
  scene.canvas.classList.add('ready');
  scene.canvas.addEventListener('webglcontextlost', scene.contextLost);
  scene.refreshTexture(true);
}

export function createUnits({ scene, T, flash, reflectiveEnvironment }: Scene): Units {
  const units = new Units(scene, T, flash);
  units.environment = reflectiveEnvironment;
  return units;
}

/** The context is asked for here, because the renderer would complain on the console of every device without one. */
function openRenderer(scene: Scene): WebGLRenderer | null {
  const { canvas } = scene;
  const settings = { antialias: false, alpha: false, powerPreference: 'high-performance' } as const;
  try {
    const context = canvas.getContext('webgl2', settings) as WebGL2RenderingContext | null;
    if (!context) throw new Error('WebGL 2 is not available');
    const renderer = new WebGLRenderer({ canvas, context, ...settings });
    renderer.setPixelRatio(1);
    // Each pass clears once; otherwise the last one would wipe the frame.
    renderer.autoClear = false;
    renderer.shadowMap.type = PCFShadowMap;
    renderer.shadowMap.enabled = false;
    renderer.shadowMap.autoUpdate = false;
    // With `autoUpdate` off, shadows are drawn only on request. This request stays open while
    // shadows are disabled, so the first frame that has them draws the map.
    renderer.shadowMap.needsUpdate = true;
    return renderer;
  } catch (cause) {
    // Failures of the renderer's constructor end here too, not only a context that is missing.
    canvas.hidden = true;
    scene.error = reasonOf(cause);
    return null;
  }
}

function layGround(scene: Scene): void {
  scene.ground = createGround(scene.T);
  scene.ground.name = 'ground';
  scene.scene.add(scene.ground);
}

/** The battlefield is a model in a classroom, cut out of the earth. */
function standOnTable(scene: Scene, renderer: WebGLRenderer): void {
  const { background, pedestal } = classroom(renderer, scene.T);
  scene.scene.background = background;
  scene.reflectiveEnvironment = background;
  scene.pedestal = pedestal;
  scene.scene.add(pedestal);
  scene.makeSection(scene.ground.geometry.attributes.position.array, COLUMNS, ROWS);
}
