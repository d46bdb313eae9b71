import { Color, type Material, Mesh, MeshStandardMaterial, type Object3D, type Texture } from 'three';
import { copyPatches } from '../scene/shaderPatches';

type Properties = Record<string, unknown>;

/** What a mesh was made with: every switch starts from it again, so that surfaces never add up. */
interface Surface {
  readonly kind: new (properties: Properties) => Material;
  readonly properties: Properties;
}

const CARRIED = [
  'color',
  'map',
  'alphaMap',
  'alphaTest',
  'transparent',
  'opacity',
  'depthWrite',
  'depthTest',
  'side',
  'vertexColors',
  'blending',
  'roughness',
  'metalness',
  'emissive',
  'emissiveIntensity',
  'envMap',
  'envMapIntensity',
  'bumpMap',
  'bumpScale',
];

/**
 * Gives a mesh a new surface: "efficient" is the one it was made with, "plastic", "glass" and "metal" reflect the
 * room. Changes of the material's program stay; other materials than single ones are left alone.
 */
export function styleMesh(node: Object3D, preset: string, environment: Texture | null = null): void {
  if (!(node instanceof Mesh) || Array.isArray(node.material)) return;
  const worn: Material = node.material;
  if (worn.userData.appliedSurface === preset) return;
  const original: Surface = worn.userData.originalSurface ?? surfaceOf(worn);
  const next = dress(original, preset, environment);
  copyPatches(worn, next);
  next.userData.originalSurface = original;
  next.userData.appliedSurface = preset;
  node.material = next;
  worn.dispose();
}

function surfaceOf(material: Material): Surface {
  const values = material as unknown as Properties;
  const properties: Properties = {};
  for (const name of CARRIED) {
    const value = values[name];
    if (value !== undefined) properties[name] = value instanceof Color ? value.clone() : value;
  }
  return { kind: material.constructor as Surface['kind'], properties };
}

function dress({ kind, properties }: Surface, preset: string, envMap: Texture | null): Material {
  if (preset === 'efficient') return new kind(properties);
  const reflecting = { ...properties, envMap, metalness: 0, envMapIntensity: 0.8 };
  switch (preset) {
    case 'plastic':
      return new MeshStandardMaterial({ ...reflecting, roughness: 0.22 });
    case 'glass':
      return properties.transparent
        ? new MeshStandardMaterial({ ...reflecting, metalness: 1, roughness: 0.1 })
        : new MeshStandardMaterial({
            ...reflecting,
            metalness: 1,
            roughness: 0.04,
            opacity: 1,
            depthWrite: true,
          });
    case 'metal':
      return new MeshStandardMaterial({
        ...reflecting,
        metalness: 0.82,
        roughness: 0.28,
        envMapIntensity: 1.25,
      });
    default:
      return new MeshStandardMaterial({ ...reflecting, roughness: 0.28 });
  }
}
