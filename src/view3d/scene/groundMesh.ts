import { BufferAttribute, BufferGeometry, Mesh, MeshStandardMaterial } from 'three';
import type { Terrain } from '../../rules/battlefield/terrainModule';
import { terrainNormals } from './terrainNormals';

export const COLUMNS = 128;
export const ROWS = 64;

/** The ground before it has its picture. */
const BARE = '#a0aa90';

/** A grid of quads that follows the ground, and at its border the outline of the battlefield. */
export function createGround(terrain: Terrain): Mesh<BufferGeometry, MeshStandardMaterial> {
  const { positions, places } = groundVertices(terrain);
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new BufferAttribute(places, 2));
  geometry.setAttribute('normal', new BufferAttribute(terrainNormals(positions, terrain), 3));
  geometry.setIndex(groundTriangles());
  // From above one sees its upper side alone; the lower one would show as dark dots along the ridges.
  const material = new MeshStandardMaterial({ color: BARE, roughness: 0.98, metalness: 0 });
  const ground = new Mesh(geometry, material);
  ground.receiveShadow = true;
  return ground;
}

/** Row by row from the north-west. `places`: where each vertex lies in a picture of the whole battlefield. */
function groundVertices(terrain: Terrain): { positions: Float32Array; places: Float32Array } {
  const { WIDTH, HEIGHT } = terrain;
  const count = (COLUMNS + 1) * (ROWS + 1);
  const positions = new Float32Array(3 * count);
  const places = new Float32Array(2 * count);
  for (let row = 0, vertex = 0; row <= ROWS; row++) {
    for (let column = 0; column <= COLUMNS; column++, vertex++) {
      const across = column / COLUMNS;
      const { top, bottom } = terrain.verticalBoundsAt(WIDTH * across);
      const y = top + ((bottom - top) * row) / ROWS;
      const { left, right } = terrain.boundsAt(y);
      const x = left + (right - left) * across;
      positions.set([x, -y, terrain.heightAt(x, y)], 3 * vertex);
      places.set([x / WIDTH, 1 - y / HEIGHT], 2 * vertex);
    }
  }
  return { positions, places };
}

function groundTriangles(): number[] {
  const below = COLUMNS + 1;
  const corners: number[] = [];
  for (let row = 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      const n = row * below + column;
      corners.push(n, n + below, n + 1, n + 1, n + below, n + below + 1);
    }
  }
  return corners;
}
