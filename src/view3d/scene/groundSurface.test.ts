/*
 * Checks the ground mesh and the marks laid on it against the terrain's own outline and heights.
 * Both tests share one ground, built when the module loads. The scene holds little more than that
 * ground: the first call of `drapeMarker` sorts its faces into `markerSurface`, and the second
 * call uses them again.
 */
import { Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { createGround } from './groundMesh';
import { drapeMarker } from './markerDraping';
import type { Scene } from './scene';

const ground = createGround(T);
const scene = { ground, markerSurface: null } as unknown as Scene;

test('the ground reaches the outline of the battlefield on all sides and follows its hills', () => {
  const { position, normal } = ground.geometry.attributes;
  for (let row = 0; row <= 64; row++) {
    // A row of 128 quads has 129 vertices, so row 1 runs from vertex 129 to vertex 257.
    const [west, east] = [row * 129, row * 129 + 128];
    expect(position.getX(west)).toBeCloseTo(T.boundsAt(-position.getY(west)).left, 1);
    expect(position.getX(east)).toBeCloseTo(T.boundsAt(-position.getY(east)).right, 1);
  }
  // Vertex 4000 is row 31, column 1, since 31 * 129 = 3999. The scene's y is the map's y with its
  // sign turned, hence the minus.
  const [x, y] = [position.getX(4000), -position.getY(4000)];
  expect(position.getZ(4000)).toBeCloseTo(T.heightAt(x, y), 2);
  expect(normal.getZ(4000)).toBeGreaterThan(0.5);
});

test('a mark lies on the drawn faces without a gap, and nothing of it hangs beside the ground', () => {
  const [x, y] = [T.WIDTH / 2, -T.HEIGHT / 2];
  const corners = Float32Array.from([x, y, 0, x + 110, y + 15, 0, x + 20, y + 95, 0]);
  const draped = drapeMarker(scene, corners);
  // The corners span (110, 15) and (20, 95), which makes (110 * 95 - 15 * 20) / 2 = 5075. A gap or
  // an overlap between the pieces would change the sum.
  expect(area(draped)).toBeCloseTo(area(corners), 0);
  expect(draped.length / 9).toBeGreaterThan(4);

  ground.updateMatrixWorld();
  const ray = new Raycaster();
  for (let i = 0; i < draped.length; i += 9) {
    const middle = [0, 1, 2].map(
      (axis) => (draped[i + axis] + draped[i + 3 + axis] + draped[i + 6 + axis]) / 3,
    );
    // Straight down from far above, so the nearest hit is the drawn face under the middle of the
    // piece.
    ray.set(new Vector3(middle[0], middle[1], 5000), new Vector3(0, 0, -1));
    expect(ray.intersectObject(ground)[0].point.z).toBeCloseTo(middle[2], 1);
  }
  expect(drapeMarker(scene, Float32Array.from([-900, 0, 0, -800, 0, 0, -850, 50, 0]))).toEqual([]);
});

/** As seen from above. */
function area(triangles: ArrayLike<number>): number {
  let sum = 0;
  for (let i = 0; i < triangles.length; i += 9) {
    const [ax, ay] = [triangles[i + 3] - triangles[i], triangles[i + 4] - triangles[i + 1]];
    const [bx, by] = [triangles[i + 6] - triangles[i], triangles[i + 7] - triangles[i + 1]];
    sum += Math.abs(ax * by - ay * bx) / 2;
  }
  return sum;
}
