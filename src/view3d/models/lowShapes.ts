import { BoxGeometry, type BufferGeometry, CylinderGeometry, SphereGeometry } from 'three';
import { facetedGeometry, loftedGeometry } from './loftedShapes';
import type { Shape } from './modelTypes';

/** A new unit shape of the textured miniatures. */
export function lowShape(shape: Shape): BufferGeometry {
  switch (shape) {
    case 'brick':
      return facetedGeometry([-0.5, 0.5].map((z) => ({ z, outline: CHAMFERED })));
    case 'box':
      return new BoxGeometry();
    case 'dome':
      return upright(new SphereGeometry(1, 8, 3, 0, 2 * Math.PI, 0, Math.PI / 2));
    case 'sphere':
      return upright(new SphereGeometry(1, 8, 4));
    case 'joint':
      return upright(new SphereGeometry(1, 6, 3));
    default:
      return loftedGeometry(shape) ?? upright(new CylinderGeometry(1, 1, 1, 6));
  }
}

// biome-ignore format: one outline a row
const CHAMFERED = [
  [-0.42, -0.5], [0.42, -0.5], [0.5, -0.42], [0.5, 0.42], [0.42, 0.5], [-0.42, 0.5], [-0.5, 0.42], [-0.5, -0.42],
] as const;

/** Round shapes are made along y; models stand along z. */
function upright(geometry: BufferGeometry): BufferGeometry {
  return geometry.rotateX(Math.PI / 2);
}
