import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DodecahedronGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';

/** What props are put together from: each around its own middle, with its axis upright and a size of 1. */
const SHAPES = {
  box: () => new BoxGeometry(),
  sphere: () => upright(new SphereGeometry(1, 10, 6)),
  cone: () => upright(new ConeGeometry(1, 1, 9)),
  cylinder: () => upright(new CylinderGeometry(1, 1, 1, 12)),
  rock: () => new DodecahedronGeometry(1),
  /** Half a ring that stands on its two ends. */
  arch: () => upright(new TorusGeometry(1, 0.055, 6, 24, Math.PI)),
  ring: () => new TorusGeometry(1, 0.18, 6, 16),
  crystal: () => faceted(upright(new CylinderGeometry(0.72, 1, 1, 6))),
  crystalTip: () => faceted(upright(new ConeGeometry(0.72, 1, 6))),
} as const satisfies Record<string, () => BufferGeometry>;

export type PropShape = keyof typeof SHAPES;

export function createShape(shape: PropShape): BufferGeometry {
  return SHAPES[shape]();
}

/** Round shapes come lying along y; up is z here. */
function upright(geometry: BufferGeometry): BufferGeometry {
  return geometry.rotateX(Math.PI / 2);
}

/** With hard edges, so that each face catches the light by itself. */
function faceted(geometry: BufferGeometry): BufferGeometry {
  const faces = geometry.toNonIndexed();
  faces.computeVertexNormals();
  geometry.dispose();
  return faces;
}
