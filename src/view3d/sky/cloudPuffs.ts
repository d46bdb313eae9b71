import { type BufferGeometry, Float32BufferAttribute, type Matrix4, SphereGeometry, Vector3 } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { clamp } from '../../rules/clamp';
import type { Cloud } from '../scene/sceneRecords';

const CLOUDS = 24;
export const PUFFS = 9;
/** Flat ones below; the others stand on them. */
const BASE_PUFFS = 5;

/** Where clouds gather, in parts of the battlefield's width and height. */
const CLUSTERS = [
  [0.2, 0.3],
  [0.44, 0.72],
  [0.74, 0.25],
  [0.81, 0.75],
] as const;

export function placeClouds({ WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>): Cloud[] {
  return Array.from({ length: CLOUDS }, (_, i) => {
    const [x, y] = CLUSTERS[i % CLUSTERS.length];
    const strays = i % 3 === 0 ? 0.6 : 0.24;
    return {
      x: WIDTH * clamp(x + (chance(i, 1) - 0.5) * strays, 0.07, 0.93),
      y: -HEIGHT * clamp(y + (chance(i, 2) - 0.5) * 0.42, 0.08, 0.92),
      z: 430 + 230 * chance(i, 3),
      scale: 18 + 67 * chance(i, 4) ** 1.4,
    };
  });
}

/** Puff `j` of cloud `i`. */
export function placePuff(matrix: Matrix4, { x, y, z, scale }: Cloud, i: number, j: number): Matrix4 {
  const base = j < BASE_PUFFS;
  return matrix
    .makeScale(scale * (0.7 + 0.18 * (j % 3)), 0.75 * scale, scale * (base ? 0.45 : 0.8))
    .setPosition(
      x + Math.sin(2.4 * j + i) * scale * (base ? 1.2 : 0.45),
      y + Math.cos(2.3 * j + i) * scale * 0.8,
      z + (base ? 0 : (j - 4) * 0.35 * scale),
    );
}

/** A lumpy ball with a flattened underside, shaded from below. */
export function puffShape(): BufferGeometry {
  const ball = new SphereGeometry(1, 12, 8).rotateX(Math.PI / 2);
  // The ball's seam would show in the light: points that lie together have to be one.
  for (const name of ['uv', 'normal']) ball.deleteAttribute(name);
  const puff = mergeVertices(ball);
  ball.dispose();
  const { position } = puff.attributes;
  const shades: number[] = [];
  const point = new Vector3();
  for (let i = 0; i < position.count; i++) {
    const { x, y, z } = point.fromBufferAttribute(position, i);
    const lumps =
      1 + 0.05 * Math.sin(5 * x + 4 * y) * Math.cos(5 * z - 3 * x) + 0.018 * Math.sin(11 * y + 9 * z);
    position.setXYZ(i, x * lumps, y * lumps, Math.max(-0.48, z * lumps));
    const shade = 0.78 + 0.22 * Math.max(0, z);
    shades.push(0.96 * shade, 0.99 * shade, shade);
  }
  puff.setAttribute('color', new Float32BufferAttribute(shades, 3));
  puff.computeVertexNormals();
  return puff;
}

function chance(cloud: number, salt: number): number {
  const n = 43758.5453 * Math.sin(127.1 * (cloud + 1) + 311.7 * salt);
  return n - Math.floor(n);
}
