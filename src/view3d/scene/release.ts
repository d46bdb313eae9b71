import { InstancedMesh, Light, type Material, type Object3D, Texture } from 'three';
import { clearCache } from '../diorama/boxes';
import { OrvaneRiVoLowModels } from '../models/lowModels';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import { letGoOfCamera } from './contextLoss';
import type { Scene } from './scene';

/** For good: the page makes a new scene on a new canvas. */
export function dispose(scene: Scene): void {
  scene.ready = false;
  scene.programPoll?.finish(false);
  // A picture that is still being decoded finds nothing to change.
  scene.textureRevision++;
  letGoOfCamera(scene);
  const { renderer } = scene;
  if (!renderer) return;
  const released = new Set<Disposable>();
  for (const graph of [scene.scene, scene.post, scene.flareScene]) {
    releaseContents(graph, released);
    if (graph.background instanceof Texture) graph.background.dispose();
    graph.environment?.dispose();
    graph.background = null;
    graph.environment = null;
    graph.clear();
  }
  scene.target?.depthTexture?.dispose();
  scene.target?.dispose();
  scene.aircraftWarmMaterial?.dispose();
  scene.canvas.removeEventListener('webglcontextlost', scene.contextLost);
  renderer.renderLists.dispose();
  renderer.dispose();
  // Otherwise the browser keeps the card's memory until it tidies up.
  if (!renderer.getContext().isContextLost()) renderer.forceContextLoss();
  scene.flyovers = [];
  clearCache();
  OrvaneRiVoMiniatures.clear();
  OrvaneRiVoLowModels.clear();
}

/** Takes a part off the scene and frees it; textures stay, because models share them. */
export function releaseModel(root: Object3D): void {
  root.removeFromParent();
  const released = new Set<Disposable>();
  root.traverse((node) => releaseNode(node, released));
}

interface Disposable {
  dispose(): void;
}

/** Everything below `root` with all its textures, each thing once. */
function releaseContents(root: Object3D, released: Set<Disposable>): void {
  root.traverse((node) => {
    for (const material of releaseNode(node, released)) {
      for (const texture of texturesOf(material)) release(texture, released);
    }
  });
}

function releaseNode(node: Object3D, released: Set<Disposable>): Material[] {
  const { geometry, material } = node as Drawn;
  if (node instanceof InstancedMesh || node instanceof Light) node.dispose();
  if (geometry) release(geometry, released);
  const materials = [material ?? []].flat();
  for (const used of materials) release(used, released);
  return materials;
}

type Drawn = Object3D & { geometry?: Disposable; material?: Material | Material[] };

function release(thing: Disposable, released: Set<Disposable>): void {
  if (released.has(thing)) return;
  released.add(thing);
  thing.dispose();
}

function texturesOf(material: Material): Texture[] {
  const uniforms = 'uniforms' in material ? (material.uniforms as Record<string, { value: unknown }>) : {};
  const values = [...Object.values(material), ...Object.values(uniforms).map(({ value }) => value)];
  return values.filter((value) => value instanceof Texture);
}
