/*
 * Builds real decorations without a renderer and measures them against the terrain. One test runs
 * per map theme and checks each prop alone, so a fault can be named; the other checks what an
 * unknown kind turns into.
 */
import { InstancedMesh, Matrix4, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { BASES, MINES } from '../../battle/state/battleTables';
import { definitions } from '../../rules/battlefield/mapThemes';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { props, type ThemeProp } from '../../rules/battlefield/themeProps';
import { makeDecorations } from './propDecorations';

/** Every corner of a prop as it stands in the scene. */
function corners(prop: ThemeProp): Vector3[] {
  const matrix = new Matrix4();
  return makeDecorations(T, [prop]).children.flatMap((mesh) => {
    if (!(mesh instanceof InstancedMesh)) return [];
    const { position } = mesh.geometry.attributes;
    // Walks all vertices of all instances with one counter: with 24 vertices per shape, i = 50 is
    // vertex 2 of instance 2.
    return Array.from({ length: mesh.count * position.count }, (_, i) => {
      mesh.getMatrixAt(Math.floor(i / position.count), matrix);
      return new Vector3().fromBufferAttribute(position, i % position.count).applyMatrix4(matrix);
    });
  });
}

test.each(definitions.map(({ id }) => id))('the props of "%s" stand on the ground', (id) => {
  const faults: string[] = [];
  for (const prop of props(id, [...BASES, ...MINES])) {
    const points = corners(prop);
    // The scene's y is the map's negated, hence `-y`. Dividing by the scale lets the limits 1 and
    // 20 hold for props of any size.
    const heights = points.map(({ x, y, z }) => (z - T.heightAt(x, -y)) / prop.scale);
    const name = `${prop.kind} at ${Math.round(prop.x)}, ${Math.round(prop.y)}`;
    if (Math.min(...heights) > 1) faults.push(`${name} floats: ${Math.min(...heights)}`);
    if (Math.max(...heights) < 20) faults.push(`${name} is buried: ${Math.max(...heights)}`);
  }
  expect(faults).toEqual([]);
});

test('a prop that nobody knows stands there as dry stalks', () => {
  const [prop] = props('oasis');
  // `toString` is inherited by plain objects, so a lookup that ignored ownership would find a
  // function here.
  const unknown = makeDecorations(T, [{ ...prop, kind: 'toString' as ThemeProp['kind'] }]);
  const stalks = makeDecorations(T, [{ ...prop, kind: 'dryplant' }]);
  expect(unknown.userData).toEqual({ propCount: 1, kinds: ['toString'] });
  expect(unknown.children.map((mesh) => (mesh as InstancedMesh).count)).toEqual(
    stalks.children.map((mesh) => (mesh as InstancedMesh).count),
  );
});
