import { Color, type Material, ShaderChunk } from 'three';
import { insertCode, type ProgramParts, patchMaterial } from '../scene/shaderPatches';

/** A shadow of the sun is a grey veil over the lit colour. */
export const shadowStyle = { color: '#242424', opacity: 0.7 };

const LIGHTS = '#include <lights_fragment_begin>';
const SHADOW_FACTOR =
  /directLight\.color \*= (\( directLight\.visible && receiveShadow \) \? getShadow\( directionalShadowMap[^;]+;)/;

const DECLARED = `uniform vec3 battleShadowColor;
uniform float battleShadowOpacity;`;
const VEILED = `outgoingLight = mix(
	outgoingLight, battleShadowColor, ( 1.0 - battleShadow ) * battleShadowOpacity
);`;

let tintedLights: string | undefined;

export function veilShadows(material: Material): void {
  patchMaterial(material, 'gray-shadow-v1', tintRealtimeShadow);
}

/** Programs without lighting stay as they are. */
export function tintRealtimeShadow(
  parts: Pick<ProgramParts, 'uniforms' | 'vertexShader' | 'fragmentShader'>,
) {
  if (!parts.fragmentShader.includes(LIGHTS)) return;
  parts.uniforms.battleShadowColor = { value: new Color(shadowStyle.color) };
  parts.uniforms.battleShadowOpacity = { value: shadowStyle.opacity };
  insertCode(parts, 'fragmentShader', 'after', '#include <common>', DECLARED);
  insertCode(parts, 'fragmentShader', 'before', '#include <opaque_fragment>', VEILED);
  parts.fragmentShader = parts.fragmentShader.replace(LIGHTS, () => lightsWithoutShadow());
}

/** The renderer's own lighting, but the sun's shadows gather in `battleShadow` and take no light away. */
function lightsWithoutShadow(): string {
  if (!tintedLights) {
    const lights = ShaderChunk.lights_fragment_begin;
    const tinted = lights.replace(SHADOW_FACTOR, 'battleShadow *= $1');
    if (tinted === lights) throw new Error('The lighting has no shadow factor');
    tintedLights = `float battleShadow = 1.0;\n${tinted}`;
  }
  return tintedLights;
}
