import { BoxGeometry, type BufferGeometry, CanvasTexture, SRGBColorSpace, type Texture } from 'three';
import type { Point, Wreck } from '../../records/battleTypes';
import { type WreckKind, wreckKind } from '../../view/wreckKind';
import { motion } from './actorGait';
import type { ActorMotion, Appearance } from './modelTypes';

/**
 * The textured miniatures. Geometries and textures are shared and belong to this table until `clear`; the textures
 * say so in their user data by `sharedLowModel`.
 */
export interface LowModels {
  readonly TILES: readonly string[];
  geometry(kind: string, look: Appearance, distant?: boolean): BufferGeometry;
  texture(look: Appearance): Texture;
  motion(actor: Point, time: number, firedAt?: number): ActorMotion;
  wreckKind(wreck: Pick<Wreck, 'era' | 'role'>): WreckKind;
  wreckGeometry(kind: WreckKind): BufferGeometry;
  wreckTexture(): Texture;
  /** For painted figures of plain boxes. */
  paintTexture(look: Appearance): Texture;
  atlas(look: Appearance, guide?: boolean): HTMLCanvasElement;
  clear(): void;
}

// The models are being built: until then each kind is one block in the first colour of its look.
const blocks = new Map<string, BufferGeometry>();
const paints = new Map<string, Texture>();

export const OrvaneRiVoLowModels: LowModels = {
  TILES: [],
  geometry(kind) {
    let block = blocks.get(kind);
    if (!block) {
      block = new BoxGeometry(6, 4, 6).translate(0, 0, 3).toNonIndexed();
      blocks.set(kind, block);
    }
    return block;
  },
  texture: (look) => plainTexture(look.paint[0]),
  motion,
  wreckKind,
  wreckGeometry: (kind) => OrvaneRiVoLowModels.geometry(kind, {} as Appearance),
  wreckTexture: () => plainTexture('#252726'),
  paintTexture: (look) => plainTexture(look.paint[0]),
  atlas: (look) => plainCanvas(look.paint[0]),
  clear() {
    for (const made of [...blocks.values(), ...paints.values()]) made.dispose();
    blocks.clear();
    paints.clear();
  },
};

function plainTexture(color: string): Texture {
  let texture = paints.get(color);
  if (!texture) {
    texture = new CanvasTexture(plainCanvas(color));
    texture.colorSpace = SRGBColorSpace;
    texture.userData.sharedLowModel = true;
    paints.set(color, texture);
  }
  return texture;
}

function plainCanvas(color: string): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 8;
  const context = canvas.getContext('2d');
  if (context) {
    context.fillStyle = color;
    context.fillRect(0, 0, 8, 8);
  }
  return canvas;
}
