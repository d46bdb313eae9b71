import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  DoubleSide,
  IcosahedronGeometry,
  InstancedMesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  PlaneGeometry,
  Sphere,
} from 'three';
import { paintedTexture } from '../scene/paintedTexture';

export interface GustLayer {
  readonly kind: 'spark' | 'ash' | 'smoke';
  readonly mesh: InstancedMesh<BufferGeometry, MeshBasicMaterial>;
  /** The capacity. */
  readonly count: number;
  readonly opacity: number;
}

/** Embers, flakes of ash, and dark smoke behind them. */
export function makeGustLayers(): GustLayer[] {
  const spark = layer('spark', new PlaneGeometry(1, 1), 12, 16, {
    color: '#ffc173',
    map: paintedTexture(64, 64, paintGlow),
    blending: AdditiveBlending,
    side: DoubleSide,
    forceSinglePass: true,
  });
  // A program with colours for each instance must find them at its first draw.
  for (let i = 0; i < spark.count; i++) spark.mesh.setColorAt(i, new Color());
  return [
    spark,
    layer('ash', new IcosahedronGeometry(1), 12, 15, { color: '#26282a' }),
    layer('smoke', new PlaneGeometry(1, 1), 3, 15, {
      map: paintedTexture(128, 128, paintHaze),
      opacity: 0.36,
    }),
  ];
}

function layer(
  kind: GustLayer['kind'],
  shape: BufferGeometry,
  count: number,
  order: number,
  look: MeshBasicMaterialParameters,
): GustLayer {
  // Before everything: the ground of a low view would cut through the smoke.
  const depth = { depthTest: false, depthWrite: false };
  const material = new MeshBasicMaterial({ ...look, ...depth, transparent: true });
  const mesh = new InstancedMesh(shape, material, count);
  mesh.count = 0;
  mesh.renderOrder = order;
  mesh.frustumCulled = false;
  mesh.boundingSphere = new Sphere();
  return { kind, mesh, count, opacity: material.opacity };
}

function paintGlow(context: CanvasRenderingContext2D): void {
  const glow = context.createRadialGradient(32, 32, 1, 32, 32, 30);
  glow.addColorStop(0, '#ffffff');
  glow.addColorStop(0.12, '#ffffffe0');
  glow.addColorStop(0.35, '#ffffff35');
  glow.addColorStop(1, '#ffffff00');
  context.fillStyle = glow;
  context.fillRect(0, 0, 64, 64);
}

function paintHaze(context: CanvasRenderingContext2D): void {
  for (let i = 0; i < 20; i++) {
    const x = 38 + 52 * chance(i + 20);
    const y = 38 + 52 * chance(i + 71);
    // The edge of the picture would cut larger ones off.
    const radius = Math.min(14 + 31 * chance(i + 93), x, y, 128 - x, 128 - y);
    const disc = context.createRadialGradient(x, y, 0, x, y, radius);
    disc.addColorStop(0, '#1a1d2088');
    disc.addColorStop(1, '#1a1d2000');
    context.fillStyle = disc;
    context.fillRect(0, 0, 128, 128);
  }
}

/** 0 to 1, always the same for a number: a gust looks as its own number says. */
export function chance(number: number): number {
  const n = Math.sin(127.1 * number + 79.7) * 43758.5453;
  return n - Math.floor(n);
}
