import { Mesh, type Object3D } from 'three';

/** Answers later how many geometries and materials below `root` still hold memory of the graphics card. */
export function heldBy(root: Object3D): () => number {
  const held = new Set<object>();
  root.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    for (const thing of [node.geometry, node.material]) {
      held.add(thing);
      thing.addEventListener('dispose', () => held.delete(thing));
    }
  });
  return () => held.size;
}
