import { Color, Object3D, type Vector2 } from 'three';
import { chance, type GustLayer } from './gustLayers';

/** A gust at one moment. */
export interface Gust {
  /** Counts the gusts; each looks different. */
  sequence: number;
  /** Seconds. */
  age: number;
  duration: number;
  /** Where it drifts in the picture: a unit vector. */
  flow: Vector2;
  /** The view moves. */
  moving: boolean;
  /** Half the width and height of the view, for each unit away from the lens. */
  halfWidth: number;
  halfHeight: number;
}

const SEEDS: Readonly<Record<GustLayer['kind'], number>> = { spark: 3505, ash: 2103, smoke: 3505 };

/** Places the particles before the lens. */
export function placeParticles(layer: GustLayer, gust: Gust): void {
  const { kind, mesh } = layer;
  mesh.count = particleCount(kind, gust.sequence);
  for (let i = 0; i < mesh.count; i++) {
    const seed = i + 211 * gust.sequence + SEEDS[kind];
    placeParticle(gust, seed);
    SHAPES[kind](layer, gust, seed, i);
    particle.updateMatrix();
    mesh.setMatrixAt(i, particle.matrix);
  }
  mesh.instanceMatrix.needsUpdate = true;
  if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
}

function particleCount(kind: GustLayer['kind'], sequence: number): number {
  const grains = 2 + Math.floor(5 * chance(sequence + 43));
  if (kind === 'smoke') return 1;
  return kind === 'spark' ? Math.ceil(grains / 2) : Math.floor(grains / 2);
}

const particle = new Object3D();
const color = new Color();

/** It crosses the whole picture while the gust lasts. */
function placeParticle({ age, duration, flow, halfWidth, halfHeight }: Gust, seed: number): void {
  const depth = 120 + 260 * chance(seed + 55);
  const along = -1.6 + (3.2 * age) / duration;
  const across = 1.5 * (chance(seed + 1) - 0.5);
  const wobble = 0.07 * Math.sin(2.4 * age + seed);
  particle.position.set(
    (flow.x * along - flow.y * across + wobble) * depth * halfWidth,
    (flow.y * along + flow.x * across + wobble) * depth * halfHeight,
    -depth,
  );
  particle.rotation.set(0, 0, Math.atan2(flow.y, flow.x) + 3 * chance(seed + 12));
}

const SHAPES: Readonly<
  Record<GustLayer['kind'], (layer: GustLayer, gust: Gust, seed: number, i: number) => void>
> = {
  spark({ mesh }, { age, moving }, seed, i) {
    const glow = Math.max(0.03, Math.sin(age * (2 + 3 * chance(seed)) + seed));
    mesh.setColorAt(i, color.setRGB(0.12 + 0.88 * glow, 0.09 + 0.52 * glow, 0.06 + 0.12 * glow));
    const width = 0.3 + 0.8 * chance(seed + 8);
    particle.scale.set(moving ? 1.35 * width : width, width, 1);
  },
  ash(_, { age, duration }, seed) {
    const t = age / duration;
    particle.rotation.x = 9 * t;
    particle.rotation.y = 6 * t;
    particle.scale.set(0.4 + chance(seed + 8), 0.4 + chance(seed + 11), 1.4);
  },
  smoke(_, __, seed) {
    const size = 70 + 210 * chance(seed + 18);
    particle.scale.set(size, size * (0.65 + chance(seed + 11)), 1);
  },
};
