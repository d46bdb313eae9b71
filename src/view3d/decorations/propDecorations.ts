/*
 * Turns a list of props into one three.js group with a single instanced mesh per shape in use.
 * Each prop gets a frame that places it on the terrain, and each of its parts a matrix within that
 * frame. The products are first collected by shape, because an instanced mesh needs its number of
 * instances when it is made.
 */
import {
  Color,
  Euler,
  Group,
  InstancedMesh,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  Vector3,
} from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import type { ThemeProp } from '../../rules/battlefield/themeProps';
import { type PropPart, propParts } from './propParts';
import { createShape, type PropShape } from './propShapes';

interface Placed {
  part: PropPart;
  matrix: Matrix4;
}

/** The props of a map as they stand on its ground. However many there are, each shape is drawn at once. */
export function makeDecorations(terrain: Pick<Terrain, 'heightAt'>, objects: readonly ThemeProp[]): Group {
  const shapes = new Map<PropShape, Placed[]>();
  for (const prop of objects) {
    const frame = propFrame(terrain, prop);
    for (const part of propParts(prop)) {
      const placed = shapes.get(part.shape) ?? [];
      // Part first, then frame: the part is placed within the prop before the whole prop is
      // scaled, turned and moved.
      placed.push({ part, matrix: partMatrix(part).premultiply(frame) });
      shapes.set(part.shape, placed);
    }
  }
  const group = new Group();
  group.userData = { propCount: objects.length, kinds: [...new Set(objects.map(({ kind }) => kind))] };
  for (const [shape, placed] of shapes) group.add(instances(shape, placed));
  return group;
}

function propFrame(terrain: Pick<Terrain, 'heightAt'>, { x, y, angle, scale }: ThemeProp): Matrix4 {
  // The position is set last, so the scale does not touch it.
  return new Matrix4()
    .makeRotationZ(angle)
    .scale(new Vector3(scale, scale, scale))
    .setPosition(x, -y, terrain.heightAt(x, y));
}

/** What stands on the ground reaches this far into it: on a slope its lower edge would hang in the air. */
const ROOT = 10;
const ROOTED: readonly PropShape[] = ['box', 'cylinder', 'crystal'];

function partMatrix({ shape, at, size, turn }: PropPart): Matrix4 {
  const [width, depth, height] = size;
  // The extra length goes downwards only. A box 68 high with its middle at 34 becomes 78 high with
  // its middle at 29, so it spans -10 to 68 and its top stays put.
  const root = ROOTED.includes(shape) && at[2] - height / 2 < 3 ? ROOT : 0;
  const rotation = new Quaternion().setFromEuler(new Euler(...turn, 'XYZ'));
  const middle = new Vector3(0, 0, -root / 2).applyQuaternion(rotation).add(new Vector3(...at));
  return new Matrix4().compose(middle, rotation, new Vector3(width, depth, height + root));
}

function instances(shape: PropShape, placed: readonly Placed[]): InstancedMesh {
  const mesh = new InstancedMesh(createShape(shape), surface(shape), placed.length);
  const color = new Color();
  placed.forEach(({ part, matrix }, i) => {
    mesh.setMatrixAt(i, matrix);
    mesh.setColorAt(i, color.set(part.color));
  });
  mesh.castShadow = true;
  mesh.receiveShadow = true;
  // Must follow the loop, since the sphere has to enclose the instances where their matrices put
  // them.
  mesh.computeBoundingSphere();
  return mesh;
}

function surface(shape: PropShape): MeshStandardMaterial {
  if (shape !== 'crystal' && shape !== 'crystalTip') {
    return new MeshStandardMaterial({ roughness: 0.8, metalness: 0 });
  }
  return new MeshStandardMaterial({
    roughness: 0.09,
    metalness: 0.65,
    transparent: true,
    opacity: 0.83,
    emissive: '#9bbdce',
    emissiveIntensity: 0.16,
  });
}
