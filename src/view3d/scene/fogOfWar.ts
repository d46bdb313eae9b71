import type { Material, Texture } from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { veilShadows } from '../units/shadowTint';
import { insertCode, type ProgramParts, patchMaterial } from './shaderPatches';

type FogHolder = { value: Texture | null };

const DECLARED = 'uniform sampler2D battleFog;\nvarying vec2 vBattleFog;';
// Before the conversion to output colours, so that the post pass shows the same fog as the canvas.
const BLENDED = `vec4 fogOfWar = texture2D( battleFog, vBattleFog );
gl_FragColor.rgb = mix( gl_FragColor.rgb, fogOfWar.rgb, fogOfWar.a );`;

/** Veils the ground where nobody of the viewer's side looks. */
export function veilGround(material: Material, fog: FogHolder): void {
  veilShadows(material);
  patchMaterial(material, 'ground-fog', (parts) => veil(parts, fog, 'vBattleFog = uv;'));
}

/** The same for what stands on the ground: each point takes the fog of the place that it is over. */
export function veilObject(
  material: Material,
  fog: FogHolder,
  { WIDTH, HEIGHT }: Pick<Terrain, 'WIDTH' | 'HEIGHT'>,
): void {
  const place = `vec4 fogPlace = vec4( transformed, 1.0 );
#ifdef USE_INSTANCING
	fogPlace = instanceMatrix * fogPlace;
#endif
fogPlace = modelMatrix * fogPlace;
vBattleFog = vec2( fogPlace.x / ${WIDTH.toFixed(4)}, 1.0 + fogPlace.y / ${HEIGHT.toFixed(4)} );`;
  veilShadows(material);
  patchMaterial(material, 'object-fog', (parts) => veil(parts, fog, place));
}

function veil(parts: ProgramParts, fog: FogHolder, place: string): void {
  parts.uniforms.battleFog = fog;
  insertCode(parts, 'vertexShader', 'after', '#include <common>', 'varying vec2 vBattleFog;');
  insertCode(parts, 'vertexShader', 'after', '#include <project_vertex>', place);
  insertCode(parts, 'fragmentShader', 'after', '#include <common>', DECLARED);
  insertCode(parts, 'fragmentShader', 'before', '#include <colorspace_fragment>', BLENDED);
}
