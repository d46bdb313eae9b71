import { BufferGeometry, Euler, Float32BufferAttribute, Matrix3, Matrix4, Quaternion, Vector3 } from 'three';
import type { AddPart, Shape, Tint } from './modelTypes';

/** What a model's corners carry besides place and normal. */
export interface CornerMark {
  attribute: 'uv' | 'color';
  /** Numbers for one corner. */
  size: number;
  /** Adds them to `into`, from the corner's place and normal in the unit shape. */
  write(into: number[], shape: Shape, tint: Tint | undefined, place: Vector3, normal: Vector3): void;
}

/** Joins all parts that `build` places to one geometry: a plain list of triangles. */
export function assemble(
  primitive: (shape: Shape) => BufferGeometry,
  mark: CornerMark,
  build: (part: AddPart) => void,
): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const marks: number[] = [];
  const turn = new Quaternion();
  const transform = new Matrix4();
  const normalTransform = new Matrix3();
  const place = new Vector3();
  const normal = new Vector3();

  build((shape, x, y, z, sx, sy, sz, tint, rx = 0, ry = 0, rz = 0) => {
    turn.setFromEuler(new Euler(rx, ry, rz, 'XYZ'));
    transform.compose(new Vector3(x, y, z), turn, new Vector3(sx, sy, sz));
    normalTransform.getNormalMatrix(transform);
    const { index, attributes } = primitive(shape);
    const corners = index ? index.count : attributes.position.count;
    for (let corner = 0; corner < corners; corner++) {
      const vertex = index ? index.getX(corner) : corner;
      place.fromBufferAttribute(attributes.position, vertex);
      normal.fromBufferAttribute(attributes.normal, vertex);
      mark.write(marks, shape, tint, place, normal);
      positions.push(...place.applyMatrix4(transform));
      normals.push(...normal.applyMatrix3(normalTransform).normalize());
    }
  });

  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('normal', new Float32BufferAttribute(normals, 3));
  geometry.setAttribute(mark.attribute, new Float32BufferAttribute(marks, mark.size));
  geometry.computeBoundingSphere();
  return geometry;
}
