import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  DoubleSide,
  type MaterialParameters,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
  TorusGeometry,
} from 'three';
import { muzzleTexture, shadowTexture, tracerTexture } from './effectTextures';
import { fadeInstances, glow, softenPuffs } from './instanceAlpha';
import { type Batch, createBatch } from './instancedBatch';
import { puffGeometry } from './puffGeometry';
import { veilShadows } from './shadowTint';
import type { Units } from './units';

const SHAPES = {
  cube: () => new BoxGeometry(),
  ball: () => new SphereGeometry(1, 10, 7).rotateX(Math.PI / 2),
  coarseBall: () => new SphereGeometry(1, 5, 3).rotateX(Math.PI / 2),
  ring: () => new TorusGeometry(1, 0.08, 6, 24),
  square: () => new PlaneGeometry(),
  puff: puffGeometry,
};

interface BatchRow {
  shape: keyof typeof SHAPES;
  /** In its own colour, whatever the light. */
  unlit?: boolean;
  /** Every instance has an opacity of its own. */
  fading?: boolean;
  /** Casts and takes the sun's shadows. */
  shadows?: boolean;
  texture?: () => Texture;
  material?: MaterialParameters;
  /** Before or after all else that one sees through. */
  order?: number;
  /** A ball fades towards its rim; full where the cosine of the view reaches this. */
  softRim?: number;
  /** Glows: its light is added, but for this share it also covers what is behind it. */
  cover?: number;
}

// A see-through material with two sides would be drawn twice.
const TWO_SIDED = { side: DoubleSide, forceSinglePass: true };
/** Lies on the ground without sinking into it. */
export const LYING = { ...TWO_SIDED, polygonOffset: true, polygonOffsetFactor: -1, polygonOffsetUnits: -1 };

/** What every battle needs. In this order see-through things are drawn over each other. */
const FIXED_BATCHES = {
  body: { shape: 'cube', shadows: true },
  detail: { shape: 'cube', shadows: true },
  head: { shape: 'ball', shadows: true },
  headLow: { shape: 'coarseBall', shadows: true },
  ghostBody: { shape: 'cube', fading: true },
  ghostDetail: { shape: 'cube', fading: true },
  selectionRing: {
    shape: 'ring',
    unlit: true,
    fading: true,
    order: 950,
    material: { blending: AdditiveBlending, depthTest: false },
  },
  groundShadow: {
    shape: 'square',
    unlit: true,
    texture: shadowTexture,
    order: -2,
    material: { ...LYING, transparent: true, depthWrite: false, alphaTest: 0.01 },
  },
  tracer: {
    shape: 'square',
    unlit: true,
    fading: true,
    texture: tracerTexture,
    material: { ...TWO_SIDED, alphaTest: 0.05 },
  },
  flash: { shape: 'puff', unlit: true, fading: true, softRim: 1.15, cover: 0.6 },
  muzzle: {
    shape: 'square',
    unlit: true,
    fading: true,
    texture: muzzleTexture,
    material: { ...TWO_SIDED, blending: AdditiveBlending, alphaTest: 0.01 },
  },
  smoke: { shape: 'puff', fading: true, softRim: 0.8 },
  debris: { shape: 'cube', fading: true },
} satisfies Record<string, BatchRow>;

export type FixedBatch = keyof typeof FIXED_BATCHES;

/** Instances for which batches of models, wrecks and paints have room at first. */
const SMALL_BATCH = 128;

export function makeFixedBatches(units: Units): Record<FixedBatch, Batch> {
  const rows: [string, BatchRow][] = Object.entries(FIXED_BATCHES);
  return Object.fromEntries(rows.map(([key, row]) => [key, makeFixedBatch(units, key, row)])) as Record<
    FixedBatch,
    Batch
  >;
}

function makeFixedBatch(units: Units, key: string, row: BatchRow): Batch {
  const batch = makeBatch(units, key, SHAPES[row.shape](), { ...row, texture: row.texture?.() });
  batch.mesh.material.setValues(row.material ?? {});
  if (row.cover) glow(batch.mesh.material, row.cover);
  batch.mesh.renderOrder = row.order ?? 0;
  return batch;
}

interface BatchMaking extends Pick<BatchRow, 'unlit' | 'fading' | 'shadows' | 'softRim'> {
  texture?: Texture;
}

/** Makes a batch and puts it on the scene. A fading one needs a geometry of its own: it keeps its opacities there. */
export function makeBatch(units: Units, key: string, geometry: BufferGeometry, making: BatchMaking): Batch {
  const { unlit, fading = false, shadows = false, softRim, texture } = making;
  const material = new (unlit ? MeshBasicMaterial : MeshLambertMaterial)({
    map: texture ?? null,
    alphaTest: texture ? 0.35 : 0,
    vertexColors: 'color' in geometry.attributes,
    transparent: fading,
    depthWrite: !fading,
  });
  if (fading) fadeInstances(material, 'instanceAlpha');
  if (softRim) softenPuffs(material, `soft-${key}-v1`, softRim);
  veilShadows(material);

  const batch = createBatch(geometry, material, isSmall(key) ? SMALL_BATCH : units.capacity, fading);
  const { mesh } = batch;
  mesh.name = key;
  mesh.castShadow = mesh.receiveShadow = shadows;
  units.batches.set(key, batch);
  units.group.add(mesh);
  return batch;
}

function isSmall(key: string): boolean {
  return key.startsWith('low-') || key.startsWith('wreck-') || key.startsWith('personal-');
}
