import { sample, type TerrainSample } from '../../rules/battlefield/groundHeight';
import type { Actor } from '../state/battleTypes';

interface KeptSample {
  x: number;
  y: number;
  sample: TerrainSample;
}

/** The ground under each actor as it was last measured. */
const terrainSamples = new WeakMap<Actor, KeptSample>();

export function groundUnder(a: Actor): TerrainSample {
  const kept = terrainSamples.get(a);
  if (!kept) {
    const ground = sample(a.x, a.y);
    terrainSamples.set(a, { x: a.x, y: a.y, sample: ground });
    return ground;
  }
  if (kept.x !== a.x || kept.y !== a.y) {
    kept.sample = sample(a.x, a.y);
    kept.x = a.x;
    kept.y = a.y;
  }
  return kept.sample;
}
