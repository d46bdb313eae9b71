import { BufferAttribute, type BufferGeometry, SphereGeometry } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';

/** A lumpy ball, brighter on top: smoke and fire are made of it. */
export function puffGeometry(): BufferGeometry {
  const puff = seamlessBall();
  const { position } = puff.attributes;
  const shades = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i++) {
    const x = position.getX(i);
    const y = position.getY(i);
    const z = position.getZ(i);
    const lump = Math.sin(5 * x + 4 * z) * Math.cos(4 * y - 3 * z);
    const reach = 1 + 0.06 * lump;
    position.setXYZ(i, x * reach, y * reach, z * reach);
    shades.fill(0.82 + 0.1 * z + 0.07 * lump, 3 * i, 3 * i + 3);
  }
  puff.setAttribute('color', new BufferAttribute(shades, 3));
  puff.computeVertexNormals();
  return puff;
}

/** Where a ball's texture would close, its normals differ from side to side, and smoke shows a line. */
function seamlessBall(): BufferGeometry {
  const ball = new SphereGeometry(1.12, 14, 10).rotateX(Math.PI / 2);
  ball.deleteAttribute('uv');
  ball.deleteAttribute('normal');
  return mergeVertices(ball);
}
