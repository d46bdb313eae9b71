/*
 * Makes a cloud material whose opacity varies by instance.
 */
import { MeshLambertMaterial, NoBlending } from 'three';
import { fadeInstances } from '../units/instanceAlpha';

/** Drawn solid until a cloud fades. */
export function cloudMaterial(): MeshLambertMaterial {
  // `transparent` puts the clouds in the pass for see-through things, while `NoBlending` writes
  // their colour unmixed.
  const material = new MeshLambertMaterial({
    color: '#e6efff',
    emissive: '#cbd8dc',
    emissiveIntensity: 0.38,
    vertexColors: true,
    transparent: true,
    blending: NoBlending,
  });
  fadeInstances(material, 'cloudOpacity');
  return material;
}
