/*
 * Keeps a second instanced mesh holding just the puffs whose opacity is below SOLID, sorted by
 * distance from the lens. It is built once with room for every puff and shows none at first. Each
 * ordering then copies matrices and opacities from the source mesh, so those must be up to date
 * before it runs.
 */
import {
  type BufferGeometry,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  type MeshLambertMaterial,
  type PerspectiveCamera,
  Vector3,
} from 'three';
import { firmMaterial, hazeMaterial, SOLID } from './cloudMaterials';

type CloudMesh = InstancedMesh<BufferGeometry, MeshLambertMaterial>;

export interface FadingClouds extends InstancedMesh<BufferGeometry, MeshLambertMaterial[]> {
  /** Where the lens was when they were put in order. */
  seenFrom: Vector3;
}

/** The puffs of `clouds` that one can look through. */
export function makeFadingClouds(clouds: CloudMesh): FadingClouds {
  // A clone, because this mesh stores opacities in its own sorted order and must not overwrite
  // those of the source.
  const shape = clouds.geometry.clone();
  const opacity = new InstancedBufferAttribute(new Float32Array(clouds.count), 1);
  shape.setAttribute('cloudOpacity', opacity.setUsage(DynamicDrawUsage));
  // The same puffs twice: what is haze, and over it what gets firm.
  const materials = [hazeMaterial(clouds.material), firmMaterial(clouds.material)];
  // Both groups span the whole geometry, so each material draws every puff.
  for (const index of materials.keys()) shape.addGroup(0, Number.POSITIVE_INFINITY, index);
  const fading = new InstancedMesh(shape, materials, clouds.count);
  fading.instanceMatrix.setUsage(DynamicDrawUsage);
  fading.frustumCulled = false;
  fading.boundingSphere = clouds.boundingSphere;
  fading.count = 0;
  return Object.assign(fading, { seenFrom: new Vector3() });
}

/**
 * Holds puff numbers to be sorted. `distances` is indexed by puff number and may keep old entries,
 * which the sort never reads.
 */
const puffs: number[] = [];
const distances: number[] = [];
const place = new Matrix4();
const centre = new Vector3();

/** The far ones first, so that near ones cover them. */
export function orderFadingClouds(clouds: CloudMesh, fading: FadingClouds, lens: PerspectiveCamera): void {
  fading.seenFrom.copy(lens.position);
  const opacities = clouds.geometry.attributes.cloudOpacity.array;
  puffs.length = 0;
  for (let puff = 0; puff < clouds.count; puff++) {
    if (opacities[puff] >= SOLID) continue;
    clouds.getMatrixAt(puff, place);
    // The squared distance gives the same order without a root.
    distances[puff] = centre.setFromMatrixPosition(place).distanceToSquared(lens.position);
    puffs.push(puff);
  }
  puffs.sort(farFirst);
  const { cloudOpacity } = fading.geometry.attributes;
  fading.count = puffs.length;
  for (let i = 0; i < puffs.length; i++) {
    // From here on i is the place in the sorted order, while puffs[i] is the place in the source.
    clouds.getMatrixAt(puffs[i], place);
    fading.setMatrixAt(i, place);
    cloudOpacity.array[i] = opacities[puffs[i]];
  }
  fading.instanceMatrix.needsUpdate = true;
  cloudOpacity.needsUpdate = true;
}

function farFirst(a: number, b: number): number {
  return distances[b] - distances[a];
}
