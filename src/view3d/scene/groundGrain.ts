import {
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  type Material,
  RedFormat,
  RepeatWrapping,
} from 'three';
import { sineNoise } from '../../rules/battlefield/sineNoise';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { insertCode, patchMaterial } from './shaderPatches';

/** World units after which the grain repeats. */
const TILE = 210;
const SIZE = 512;
/** How much brighter or darker than the picture a single blade may be. */
const STRENGTH = 0.3;

const DECLARED = 'uniform sampler2D groundGrain;';

/**
 * Scatters a grain over the ground, like the flock on a model landscape. Its mean is the picture of the ground itself:
 * that one is too coarse for near views, and from afar nothing is left of the grain.
 */
export function grainGround(material: Material, { WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>): void {
  const grain = new DataTexture(paintGrain(), SIZE, SIZE, RedFormat);
  grain.wrapS = RepeatWrapping;
  grain.wrapT = RepeatWrapping;
  grain.magFilter = LinearFilter;
  grain.minFilter = LinearMipmapLinearFilter;
  grain.generateMipmaps = true;
  grain.anisotropy = 2;
  grain.needsUpdate = true;
  material.addEventListener('dispose', () => grain.dispose());
  const repeats = `vec2( ${(WIDTH / TILE).toFixed(4)}, ${(HEIGHT / TILE).toFixed(4)} )`;
  const grained = `#ifdef USE_MAP
	float blade = texture2D( groundGrain, vMapUv * ${repeats} ).r - 0.5;
	diffuseColor.rgb *= 1.0 + ${(2 * STRENGTH).toFixed(2)} * blade;
#endif`;
  patchMaterial(material, 'ground-grain', (parts) => {
    parts.uniforms.groundGrain = { value: grain };
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', DECLARED);
    insertCode(parts, 'fragmentShader', 'after', '#include <map_fragment>', grained);
  });
}

const BLADES = 21000;
const MIDDLE = 127.5;

/** Short blades, light and dark ones, that go on beyond the edge on the other side. */
function paintGrain(): Uint8Array<ArrayBuffer> {
  const heights = new Float32Array(SIZE * SIZE);
  for (let blade = 0; blade < BLADES; blade++) {
    const x = SIZE * sineNoise(blade);
    const y = SIZE * sineNoise(blade + 0.31);
    const turn = Math.PI * sineNoise(blade + 0.62);
    const length = 3 + 6 * sineNoise(blade + 0.17);
    const light = blade % 2 === 0 ? 1 : -1;
    for (let step = 0; step < length; step++) {
      const column = (x + step * Math.cos(turn) + SIZE) & (SIZE - 1);
      const row = (y + step * Math.sin(turn)) & (SIZE - 1);
      heights[row * SIZE + column] += light;
    }
  }
  const mean = heights.reduce((sum, height) => sum + height, 0) / heights.length;
  return Uint8Array.from(heights, (height) =>
    Math.round(Math.min(255, Math.max(0, MIDDLE + 60 * (height - mean)))),
  );
}
