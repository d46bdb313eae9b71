import { BoxGeometry, type BufferGeometry, type Object3D, type Texture } from 'three';
import { appearance, forgetLooks } from './appearance';
import type { AddBlock, AddPart, Appearance, DrawnActor } from './modelTypes';

/** How every actor looks, the machines of 2030, and the surfaces of all models. */
export interface Miniatures {
  appearance(actor: DrawnActor, lowDetail?: boolean): Appearance;
  /** Whether the kind is known. Tints are colours. */
  buildActor(kind: string, look: Appearance, part: AddPart, block?: AddBlock, distant?: boolean): boolean;
  buildAccessory(kind: string, look: Appearance, part: AddPart): void;
  /** For a painted vehicle of plain boxes: a block of about size 1, kept by look until `clear`. */
  personalHull(look: Appearance): BufferGeometry;
  primitive(kind: string): BufferGeometry;
  /** Puts a new material on a mesh: "efficient", "plastic", "glass" or "metal". */
  styleMesh(mesh: Object3D, preset: string, environment?: Texture | null): void;
  clear(): void;
}

// The models are being built: until then each hull is a plain block, and surfaces keep their materials.
export const OrvaneRiVoMiniatures: Miniatures = {
  appearance,
  buildActor: () => false,
  buildAccessory() {},
  personalHull: () => new BoxGeometry(),
  primitive: () => new BoxGeometry(),
  styleMesh() {},
  clear: forgetLooks,
};
