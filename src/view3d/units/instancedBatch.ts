import {
  type BufferGeometry,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  type MeshBasicMaterial,
  Sphere,
  Vector3,
} from 'three';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';

/**
 * All parts of one kind, drawn in one go. Whoever writes instances writes into the arrays; `mesh` gets them at the
 * end of an update.
 */
export interface Batch {
  readonly mesh: InstancedMesh<BufferGeometry, Material>;
  /** Instances written since the last reset. */
  count: number;
  capacity: number;
  /** 16 numbers an instance. */
  matrices: Float32Array;
  /** 3 numbers an instance, linear. */
  colors: Float32Array;
  /** 1 number an instance; solid batches have none. */
  alphas: Float32Array | null;
}

/** Around the whole battlefield: what is out of view is never written, so the renderer need not look again. */
const EVERYWHERE = new Sphere(new Vector3(WIDTH / 2, -HEIGHT / 2, 0), WIDTH);

export function createBatch(
  geometry: BufferGeometry,
  material: Material,
  capacity: number,
  fading: boolean,
): Batch {
  const mesh = new InstancedMesh(geometry, material, 0);
  mesh.frustumCulled = false;
  mesh.boundingSphere = EVERYWHERE;
  mesh.matrixAutoUpdate = false;
  mesh.visible = false;
  const batch: Batch = {
    mesh,
    count: 0,
    capacity,
    matrices: new Float32Array(16 * capacity),
    colors: new Float32Array(3 * capacity),
    alphas: fading ? new Float32Array(capacity) : null,
  };
  setBuffers(batch);
  return batch;
}

/** Doubles the room of a full batch. */
export function growBatch(batch: Batch): void {
  batch.capacity *= 2;
  batch.matrices = enlarged(batch.matrices);
  batch.colors = enlarged(batch.colors);
  if (batch.alphas) batch.alphas = enlarged(batch.alphas);
  // The graphics card can't resize a buffer: it forgets the old ones first.
  batch.mesh.dispose();
  if (batch.alphas) batch.mesh.geometry.dispose();
  setBuffers(batch);
}

/** Hands over what has been written, and no more: an almost empty batch would send its whole reserve. */
export function uploadBatch(batch: Batch): void {
  const { mesh, count } = batch;
  mesh.count = count;
  mesh.visible = count > 0;
  if (count === 0) return;
  send(mesh.instanceMatrix, count);
  if (mesh.instanceColor) send(mesh.instanceColor, count);
  if (batch.alphas) send(mesh.geometry.attributes.instanceAlpha as InstancedBufferAttribute, count);
}

export function emptyBatch(batch: Batch): void {
  batch.count = 0;
  uploadBatch(batch);
}

/** A geometry that others draw too is loaded anew for them; a texture that they share stays. */
export function disposeBatch({ mesh }: Batch): void {
  const { geometry, material } = mesh;
  const { map } = material as MeshBasicMaterial;
  if (map && !map.userData.sharedLowModel) map.dispose();
  mesh.removeFromParent();
  mesh.dispose();
  geometry.dispose();
  material.dispose();
}

function send(attribute: InstancedBufferAttribute, count: number): void {
  attribute.clearUpdateRanges();
  attribute.addUpdateRange(0, count * attribute.itemSize);
  attribute.needsUpdate = true;
}

function setBuffers({ mesh, matrices, colors, alphas }: Batch): void {
  mesh.instanceMatrix = rewritten(matrices, 16);
  mesh.instanceColor = rewritten(colors, 3);
  if (alphas) mesh.geometry.setAttribute('instanceAlpha', rewritten(alphas, 1));
}

function rewritten(array: Float32Array, itemSize: number): InstancedBufferAttribute {
  return new InstancedBufferAttribute(array, itemSize).setUsage(DynamicDrawUsage);
}

function enlarged(array: Float32Array): Float32Array {
  const larger = new Float32Array(2 * array.length);
  larger.set(array);
  return larger;
}
