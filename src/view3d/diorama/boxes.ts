import {
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  Color,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';

/** Centre, size along x, y and z, and colour. */
export type BoxRow = readonly [
  x: number,
  y: number,
  z: number,
  w: number,
  d: number,
  h: number,
  color: string,
];

const MATT = { roughness: 0.88, metalness: 0 };

/** All furniture is this one box, stretched. */
const UNIT_BOX = new BoxGeometry();

const paints = new Map<string, MeshStandardMaterial>();

export function box(
  parent: Object3D,
  x: number,
  y: number,
  z: number,
  w: number,
  d: number,
  h: number,
  color: string,
  shadow = true,
): Mesh {
  const mesh = new Mesh(UNIT_BOX, paint(color));
  mesh.position.set(x, y, z);
  mesh.scale.set(w, d, h);
  mesh.castShadow = shadow;
  mesh.receiveShadow = shadow;
  parent.add(mesh);
  return mesh;
}

/** The matt paint that all things of one colour share. */
export function paint(color: string): MeshStandardMaterial {
  let material = paints.get(color);
  if (!material) {
    material = new MeshStandardMaterial({ color, ...MATT });
    paints.set(color, material);
  }
  return material;
}

/** Forgets the paints. Whoever releases the things that wear them releases them too. */
export function clearCache(): void {
  paints.clear();
}

/** The same paint for shapes whose corners carry the colours. */
export const MIXED_PAINT = new MeshStandardMaterial({ vertexColors: true, ...MATT });

/** A box to join with others into one shape, for `MIXED_PAINT`. */
export function paintedBox([x, y, z, w, d, h, color]: BoxRow): BufferGeometry {
  return painted(UNIT_BOX.clone().scale(w, d, h).translate(x, y, z), color);
}

/** Gives all corners of a shape one colour. */
export function painted(shape: BufferGeometry, color: string): BufferGeometry {
  const { r, g, b } = new Color(color);
  const colors = new Float32Array(3 * shape.attributes.position.count);
  for (let i = 0; i < colors.length; i += 3) colors.set([r, g, b], i);
  return shape.setAttribute('color', new BufferAttribute(colors, 3));
}
