import {
  type BufferGeometry,
  ExtrudeGeometry,
  LatheGeometry,
  type Material,
  Mesh,
  Shape,
  Vector2,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** Across and along: a radius, or a distance from the middle, at a place along the fuselage. The nose is at +x. */
type Pair = readonly [number, number];

/** A body turned about the x axis, through [radius, x] from the tail to the nose; its ends are closed. */
export function turnedBody(profile: readonly Pair[]): BufferGeometry {
  const points = profile.map(([radius, x]) => new Vector2(radius, x));
  const [tail] = points;
  if (tail.x > 0) points.unshift(new Vector2(0, tail.y));
  return new LatheGeometry(points).rotateZ(-Math.PI / 2);
}

/** A flat plate over an outline in the x–y plane, from z = 0 upwards. */
export function plate(outline: readonly Pair[], thickness: number): BufferGeometry {
  return new ExtrudeGeometry(flatOutline(outline), { depth: thickness, bevelEnabled: false });
}

export function flatOutline(outline: readonly Pair[]): Shape {
  return new Shape(outline.map(([x, y]) => new Vector2(x, y)));
}

/** One mesh of parts that share a material: a formation of aircraft costs few draws. */
export function joinParts(parts: readonly BufferGeometry[], material: Material): Mesh {
  const plain = parts.map((part) => (part.index ? part.toNonIndexed() : part));
  const joined = mergeGeometries(plain);
  for (const part of [...parts, ...plain]) part.dispose();
  return new Mesh(joined, material);
}
