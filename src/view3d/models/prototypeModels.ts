import type { BufferGeometry } from 'three';
import type { AddPart, Appearance } from './modelTypes';
import { SILHOUETTES, type TankDimensions } from './tankDesigns';

/** The detailed silhouettes and part lists of soldiers, tanks and support vehicles. */
export interface PrototypeModels {
  readonly DESIGNS: typeof SILHOUETTES;
  /** The layers of a lofted shape from bottom to top, or null for a name that is none. */
  rings(name: string): readonly Ring[] | null;
  contains(name: string, x: number, y: number, z: number): boolean;
  /** A new geometry at each call: whoever asks for it releases it. */
  primitive(name: string): BufferGeometry | null;
  tank(design: string, existing: TankDimensions): TankDimensions;
  /** Whether the kind is one of these models. `low`: with tiles of the atlas as tints, not colours. */
  build(kind: string, look: Appearance, part: AddPart, low?: boolean, distant?: boolean): boolean;
}

export interface Ring {
  /** From -0.5 to 0.5. */
  readonly z: number;
  readonly outline: readonly (readonly [x: number, y: number])[];
}

// The models are being built: until then nothing is placed, and each kind is drawn as a block.
export const OrvaneRiVoPrototypeModels: PrototypeModels = {
  DESIGNS: SILHOUETTES,
  rings: () => null,
  contains: () => false,
  primitive: () => null,
  tank: (_design, existing) => existing,
  build: () => false,
};
