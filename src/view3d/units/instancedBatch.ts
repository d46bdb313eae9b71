import type { InstancedMesh } from 'three';

/**
 * All parts of one kind, drawn in one go. Whoever writes instances writes into the arrays; `mesh` gets them at the
 * end of an update.
 */
export interface Batch {
  readonly mesh: InstancedMesh;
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
