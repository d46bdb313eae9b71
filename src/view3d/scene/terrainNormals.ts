import type { HeightMap } from '../../rules/battlefield/groundHeight';

/** Half the distance over which a slope is measured. */
const REACH = 8;

/** The directions in which the ground looks. `positions`: x, −y and height of each vertex; the heights are not read. */
export function terrainNormals(positions: ArrayLike<number>, { heightAt }: HeightMap): Float32Array {
  const normals = new Float32Array(positions.length);
  for (let i = 0; i < positions.length; i += 3) {
    const x = positions[i];
    const y = -positions[i + 1];
    const dx = (heightAt(x + REACH, y) - heightAt(x - REACH, y)) / (2 * REACH);
    const dy = (heightAt(x, y + REACH) - heightAt(x, y - REACH)) / (2 * REACH);
    const length = Math.hypot(dx, dy, 1);
    normals[i] = -dx / length;
    // The scene's y runs up the map.
    normals[i + 1] = dy / length;
    normals[i + 2] = 1 / length;
  }
  return normals;
}
