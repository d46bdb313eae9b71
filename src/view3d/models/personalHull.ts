/*
 * Makes geometries that carry their colours in the corners, and keeps them until `releaseHulls`. A
 * personal hull is assembled from these primitives in model units, squeezed to about unit size,
 * and then given texture places worked out from its final corners and normals. Hulls and
 * primitives share one store, told apart by the prefix of the key.
 */
import {
  type BufferGeometry,
  Color,
  CylinderGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  Shape as Outline,
  SphereGeometry,
  Vector3,
} from 'three';
import { buildAccessory } from './accessories';
import { assemble, type CornerMark } from './assembly';
import { loftedGeometry } from './loftedShapes';
import { type ModelStore, releaseAll, shared } from './modelStore';
import type { Appearance, Shape } from './modelTypes';

const geometries: ModelStore<BufferGeometry> = new Map();

/** Length, width and height of a plain vehicle's hull, and the height of its middle. */
const HULL = [24, 15, 9] as const;
const HULL_HEIGHT = 5;

/** The painted hull of a vehicle of plain boxes: a block of about size 1, and above it what the vehicle wears. */
export function personalHull(look: Appearance): BufferGeometry {
  return shared(geometries, `personal-hull-${look.key}`, () => {
    const hull = assemble(primitive, COLORED_CORNER, (part) => {
      part('brick', 0, 0, HULL_HEIGHT, ...HULL, '#ffffff');
      buildAccessory('vehicle', look, part);
    });
    // Moves the middle of the hull to the origin before scaling, so its top at 9.5 ends at 0.5.
    // What the vehicle wears is squeezed with it and keeps its place on the hull.
    hull.translate(0, 0, -HULL_HEIGHT).scale(1 / HULL[0], 1 / HULL[1], 1 / HULL[2]);
    // Has to follow the scaling: the places are read from corners between about -0.5 and 0.5.
    hull.setAttribute('uv', new Float32BufferAttribute(surfacePlaces(hull), 2));
    hull.computeBoundingSphere();
    return hull;
  });
}

/** A unit shape of models that carry their colours with them. */
export function primitive(shape: string): BufferGeometry {
  // Lofted names are tried first, because `newPrimitive` turns any name it doesn't know into a
  // cylinder.
  return shared(geometries, `primitive-${shape}`, () => loftedGeometry(shape) ?? newPrimitive(shape));
}

export function releaseHulls(): void {
  releaseAll(geometries);
}

const COLORED_CORNER: CornerMark = {
  attribute: 'color',
  size: 3,
  write(into, _shape, tint) {
    // A whole paint is reduced to its first colour.
    const { r, g, b } = new Color(typeof tint === 'object' ? tint[0] : tint);
    into.push(r, g, b);
  },
};

/** Stretches the paint over each side. */
function surfacePlaces(hull: BufferGeometry): number[] {
  const { position, normal } = hull.attributes;
  const place = new Vector3();
  const facing = new Vector3();
  const places: number[] = [];
  for (let corner = 0; corner < position.count; corner++) {
    place.fromBufferAttribute(position, corner);
    facing.fromBufferAttribute(normal, corner).normalize();
    // A side facing x is mapped by y and z, one facing z by x and y, and the rest by x and z. The
    // 0.8 leaves slanted bevels to the last case.
    const along = Math.abs(facing.x) > 0.8 ? place.y : place.x;
    const up = Math.abs(facing.z) > 0.8 ? place.y : place.z;
    places.push(along + 0.5, up + 0.5);
  }
  return places;
}

function newPrimitive(shape: string): BufferGeometry {
  switch (shape as Shape) {
    case 'brick':
      return bevelledBlock();
    case 'sphere':
      return new SphereGeometry(1, 8, 4);
    case 'dome':
      return new SphereGeometry(1, 8, 3, 0, 2 * Math.PI, 0, Math.PI / 2).rotateX(Math.PI / 2);
    default:
      return new CylinderGeometry(1, 1, 1, 8).rotateX(Math.PI / 2);
  }
}

function bevelledBlock(): BufferGeometry {
  const edge = 0.5;
  const radius = 0.12;
  // The arcs are centred 0.38 from the middle, so the outline itself measures exactly 1 across.
  const corner = edge - radius;
  const outline = new Outline()
    .moveTo(-corner, -edge)
    .lineTo(corner, -edge)
    .absarc(corner, -corner, radius, -Math.PI / 2, 0)
    .lineTo(edge, corner)
    .absarc(corner, corner, radius, 0, Math.PI / 2)
    .lineTo(-corner, edge)
    .absarc(-corner, corner, radius, Math.PI / 2, Math.PI)
    .lineTo(-edge, -corner)
    .absarc(-corner, -corner, radius, Math.PI, 1.5 * Math.PI);
  // The depth of 0.76 and two bevels of 0.12 add up to a height of 1, while the bevel widens the
  // outline to 1.12. Extrusion starts at z = 0, so the block is centred afterwards.
  return new ExtrudeGeometry(outline, {
    depth: 0.76,
    curveSegments: 3,
    bevelThickness: 0.12,
    bevelSize: 0.06,
    bevelSegments: 3,
  }).center();
}
