import { type Material, Mesh, type Object3D } from 'three';
import { veilObject } from './fogOfWar';
import type { Scene } from './scene';
import { copyMaterial } from './shaderPatches';

/**
 * Gives every mesh under `root` the fog of war. They get copies of their materials; whoever made the originals
 * releases them. Style a material afterwards: a copy knows nothing of styles.
 */
export function attachObjectFog(scene: Pick<Scene, 'fogUniform' | 'T'>, root: Object3D): void {
  const copies = new Map<Material, Material>();
  const foggy = (material: Material): Material => {
    let copy = copies.get(material);
    if (!copy) {
      copy = copyMaterial(material);
      veilObject(copy, scene.fogUniform, scene.T);
      copies.set(material, copy);
    }
    return copy;
  };
  root.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    const { material } = node as Mesh;
    node.material = Array.isArray(material) ? material.map(foggy) : foggy(material);
  });
}
