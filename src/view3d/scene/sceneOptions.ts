/*
 * Applies the player's picture settings to a scene that is already built: style, fog, mist,
 * antialiasing, shadows and the surface of models. The exported functions change the scene's
 * objects in place and mark what depends on them for renewal, such as the shadow map or the
 * materials. `setRendering` needs a renderer and a target; the other two also work without a
 * renderer, so that the chosen shadow mode is kept.
 */
import { type Material, Mesh } from 'three';
import type { ModelMaterial, RenderOptions, ShadowMode } from '../../page/renderOptions';
import { styles } from '../../view/renderStyles';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import { samples } from './capabilities';
import { gradePost } from './postPass';
import type { Scene } from './scene';

/** Takes over how the player wants the picture. */
export function setRendering(scene: Scene, options: Partial<RenderOptions>): void {
  const { renderer, target } = scene;
  if (!renderer || !target) return;
  globalThis.OrvaneRiVoMobile?.applyRendering?.(options);
  sizeShadowMap(scene, options.highQualityShadows === true);
  const count = samples(options.antialias ?? 0, scene.renderCapabilities);
  // The sample count counts when the buffers are allocated, so the old ones go first and the next
  // draw makes new ones.
  if (target.samples !== count) {
    target.dispose();
    target.samples = count;
  }
  const { renderStyle = 'none' } = options;
  // `Object.hasOwn` keeps inherited names such as `toString` from passing for a style.
  scene.renderStyle = Object.hasOwn(styles, renderStyle) ? renderStyle : 'none';
  gradePost(scene, styles[scene.renderStyle]);
  const misty = options.groundMist === true || scene.renderStyle === 'mist';
  // Built at first need, then only shown or hidden.
  if (misty && !scene.groundMist) scene.makeGroundMist();
  if (scene.groundMist) scene.groundMist.visible = misty;
  scene.scene.fog = options.thickFog ? scene.denseFog : null;
}

function sizeShadowMap({ renderer, sun }: Scene, fine: boolean): void {
  const texels = globalThis.OrvaneRiVoMobile?.enabled && !fine ? 512 : 1024;
  if (sun.shadow.mapSize.width === texels) return;
  // Three.js allocates a shadow map by `mapSize` only while `shadow.map` is null, so 1024 after
  // 512 takes effect only once the old map is gone.
  releaseShadowMap(sun);
  sun.shadow.mapSize.set(texels, texels);
  if (renderer) renderer.shadowMap.needsUpdate = true;
}

function releaseShadowMap({ shadow }: Scene['sun']): void {
  shadow.map?.dispose();
  shadow.map = null;
}

export function setShadowMode(scene: Scene, mode: ShadowMode): void {
  const { renderer, groundShadows, sun, units } = scene;
  scene.shadowMode = mode;
  const realtime = mode === 'realtime';
  if (renderer) {
    renderer.shadowMap.enabled = realtime;
    renderer.shadowMap.autoUpdate = realtime;
    renderer.shadowMap.needsUpdate = realtime;
  }
  if (groundShadows) groundShadows.visible = mode === 'ground';
  if (!realtime) releaseShadowMap(sun);
  // Whether a material receives shadows is part of its program.
  scene.scene.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    for (const material of [node.material as Material | Material[]].flat()) material.needsUpdate = true;
  });
  if (units) units.lastUpdate = null;
}

/** The surface of all models: units, buildings, and what decorates the map. */
export function setSurface(scene: Scene, preset: ModelMaterial): void {
  scene.units?.setSurface(preset);
  const dressed = [
    ...scene.facilities.values(),
    ...(scene.themedDecorations ? [scene.themedDecorations] : []),
  ];
  for (const root of dressed) {
    root.traverse((node) => OrvaneRiVoMiniatures.styleMesh(node, preset, scene.reflectiveEnvironment));
  }
  if (scene.units) scene.units.lastUpdate = null;
}
