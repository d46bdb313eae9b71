import { CustomBlending, type Material, OneFactor, OneMinusSrcAlphaFactor } from 'three';
import { insertCode, patchMaterial } from '../scene/shaderPatches';

/** Gives every instance an opacity of its own, which the named attribute holds. */
export function fadeInstances(material: Material, attribute: string): void {
  patchMaterial(material, attribute, (parts) => {
    const passed = 'varying float vInstanceAlpha;';
    const declared = `attribute float ${attribute};\n${passed}`;
    insertCode(parts, 'vertexShader', 'after', '#include <common>', declared);
    insertCode(parts, 'vertexShader', 'after', '#include <begin_vertex>', `vInstanceAlpha = ${attribute};`);
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', passed);
    const faded = 'diffuseColor.a *= vInstanceAlpha;';
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
}

const PUFF_PASSED = `varying vec3 vPuffNormal;
varying vec3 vPuffView;
varying vec3 vPuffPlace;`;
const PUFF_PLACED = `mat3 puffTurn = mat3( instanceMatrix );
vec3 puffScale = vec3( dot( puffTurn[ 0 ], puffTurn[ 0 ] ), dot( puffTurn[ 1 ], puffTurn[ 1 ] ), dot( puffTurn[ 2 ], puffTurn[ 2 ] ) );
vPuffNormal = normalMatrix * ( puffTurn * ( normal / puffScale ) );
vPuffView = - mvPosition.xyz;
// Every puff keeps its own heading, and so its own billows.
vPuffPlace = position + 9.0 * puffTurn[ 0 ] * inversesqrt( puffScale.x );`;
const BILLOWS = `float puffBillows( vec3 p ) {
	vec3 q = 2.9 * p + 1.1 * sin( 2.1 * p.yzx );
	vec3 r = 6.1 * p.zxy + 1.4 * sin( 3.7 * p );
	return 0.5 + 0.5 * sin( q.x ) * sin( q.y + 1.0 ) * sin( q.z + 2.0 ) + 0.25 * sin( r.x ) * sin( r.y ) * sin( r.z );
}`;

/**
 * Makes balls into puffs of smoke or fire: they fade towards their rim, fully seen where they face the eye by the
 * cosine `full`, and the rim is frayed.
 */
export function softenPuffs(material: Material, key: string, full: number): void {
  patchMaterial(material, key, (parts) => {
    insertCode(parts, 'vertexShader', 'after', '#include <common>', PUFF_PASSED);
    insertCode(parts, 'vertexShader', 'after', '#include <project_vertex>', PUFF_PLACED);
    insertCode(parts, 'fragmentShader', 'after', '#include <common>', `${PUFF_PASSED}\n${BILLOWS}`);
    const faded = `float billows = puffBillows( vPuffPlace );
float facing = dot( normalize( vPuffNormal ), normalize( vPuffView ) );
diffuseColor.a *= smoothstep( 0.0, ${full.toFixed(3)}, facing - 0.25 - 0.75 * ( 1.0 - billows ) * ( 1.0 - facing ) ) * ( 0.6 + 0.8 * billows );
diffuseColor.rgb *= 0.75 + 0.5 * billows;`;
    insertCode(parts, 'fragmentShader', 'after', '#include <color_fragment>', faded);
  });
}

/** Light that is only added would be lost on snow and sand: fire also covers what is behind it, by the share `cover`. */
export function glow(material: Material, cover: number): void {
  material.setValues({ blending: CustomBlending, blendSrc: OneFactor, blendDst: OneMinusSrcAlphaFactor });
  patchMaterial(material, 'glow-v1', (parts) => {
    const added = `gl_FragColor.rgb *= gl_FragColor.a;\ngl_FragColor.a *= ${cover.toFixed(3)};`;
    insertCode(parts, 'fragmentShader', 'after', '#include <premultiplied_alpha_fragment>', added);
  });
}
