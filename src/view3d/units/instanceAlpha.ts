import type { Material } from 'three';
import { insertCode, patchMaterial } from '../scene/shaderPatches';

/** Gives every instance an opacity of its own, from the attribute `instanceAlpha`. */
export function fadeInstances(material: Material): void {
  patchMaterial(material, 'puff-alpha-v1', (parts) => {
    const passed = 'varying float vInstanceAlpha;';
    const declared = `attribute float instanceAlpha;\n${passed}`;
    insertCode(parts, 'vertexShader', 'after', '#include <common>', declared);
    insertCode(parts, 'vertexShader', 'after', '#include <begin_vertex>', 'vInstanceAlpha = instanceAlpha;');
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', passed);
    const faded = 'diffuseColor.a *= vInstanceAlpha;';
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
}

const RIM_PASSED = 'varying vec3 vRimNormal;\nvarying vec3 vRimView;';
const RIM_PLACED = `mat3 rimTurn = mat3( instanceMatrix );
vec3 rimScale = vec3( dot( rimTurn[ 0 ], rimTurn[ 0 ] ), dot( rimTurn[ 1 ], rimTurn[ 1 ] ), dot( rimTurn[ 2 ], rimTurn[ 2 ] ) );
vRimNormal = normalMatrix * ( rimTurn * ( normal / rimScale ) );
vRimView = - mvPosition.xyz;`;

/** Lets balls of smoke and fire fade towards their rim: fully seen where they face the eye by the cosine `full`. */
export function softenRim(material: Material, key: string, full: number): void {
  patchMaterial(material, key, (parts) => {
    insertCode(parts, 'vertexShader', 'after', '#include <common>', RIM_PASSED);
    insertCode(parts, 'vertexShader', 'after', '#include <project_vertex>', RIM_PLACED);
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', RIM_PASSED);
    const faded = `diffuseColor.a *= smoothstep( 0.0, ${full.toFixed(3)}, dot( normalize( vRimNormal ), normalize( vRimView ) ) );`;
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
}
