import type { Material } from 'three';
import { insertCode, patchMaterial } from '../scene/shaderPatches';

/** Radians in a battle second. */
export const ROTOR_SPEED = 30;
/** From the middle of an aircraft to the axles of its rotors, along each side. */
const ARM = 6;

/**
 * Turns every rotor about its own axle: all rotors of an aircraft are one part. A drone has one at each corner, a
 * helicopter one at each side. `turn`: the angle that they share.
 */
export function spinRotors(material: Material, helicopter: boolean, turn: { value: number }): void {
  const ahead = helicopter ? '0.0' : `${ARM}.0 * sign( position.x )`;
  patchMaterial(material, helicopter ? 'side-rotors' : 'corner-rotors', (parts) => {
    parts.uniforms.rotorTurn = turn;
    insertCode(parts, 'vertexShader', 'after', '#include <common>', 'uniform float rotorTurn;');
    const turned = `vec2 axle = vec2( ${ahead}, ${ARM}.0 * sign( position.y ) );
vec2 blade = transformed.xy - axle;
transformed.xy = axle + cos( rotorTurn ) * blade + sin( rotorTurn ) * vec2( - blade.y, blade.x );`;
    insertCode(parts, 'vertexShader', 'after', '#include <begin_vertex>', turned);
  });
}
