/** What this needs to know of an object of a 3D scene. */
export interface DecorationNode {
  children: readonly DecorationNode[];
  parent?: { remove(node: DecorationNode): unknown } | null;
  geometry?: Disposable;
  material?: Disposable | readonly Disposable[];
  isInstancedMesh?: boolean;
  dispose?(): void;
}

interface Disposable {
  dispose(): void;
}

/** Frees what a group of decorations holds on the graphics card and takes it out of its scene. */
export function dispose(group: DecorationNode | null | undefined): void {
  if (!group) return;
  release(group);
  group.parent?.remove(group);
}

function release(node: DecorationNode): void {
  node.geometry?.dispose();
  for (const material of [node.material ?? []].flat()) material.dispose();
  if (node.isInstancedMesh) node.dispose?.();
  for (const child of node.children) release(child);
}
