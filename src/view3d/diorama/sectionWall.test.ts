/*
 * Checks the wall that makeSection hangs under the real ground mesh, without drawing anything. The
 * first test compares open edges: those of the ground must all return in the wall, and the wall
 * may add only as many again. The second sends rays at the wall from outside and from within, to
 * prove which side its faces show.
 */
import { type BufferGeometry, Raycaster, Scene as SceneGraph, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { COLUMNS, createGround, ROWS } from '../scene/groundMesh';
import type { Scene } from '../scene/scene';
import { makeSection } from './sectionWall';

const ground = createGround(T).geometry;

function hangWall(): NonNullable<Scene['section']> {
  // With no 2D context the atlas stays blank, which is enough for a test of geometry.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  const scene = { T, scene: new SceneGraph(), renderer: null, section: null } as unknown as Scene;
  makeSection(scene, ground.attributes.position.array, COLUMNS, ROWS);
  if (!scene.section) throw new Error('There is no wall');
  return scene.section;
}

/** The edges that only one triangle has, named by the places of their ends. */
function openEdges({ index, attributes: { position } }: BufferGeometry): Set<string> {
  // Compares places, not indices, because the wall repeats its corners for every face. At depth 0
  // wallPoint leaves the coordinates as they are, so the texts match exactly.
  const place = (corner: number) => {
    const i = index ? index.getX(corner) : corner;
    return `${position.getX(i)},${position.getY(i)},${position.getZ(i)}`;
  };
  const open = new Set<string>();
  const corners = index?.count ?? position.count;
  for (let corner = 0; corner < corners; corner++) {
    // The third corner of a triangle leads back to its first: 5 to 3.
    const next = corner % 3 === 2 ? corner - 2 : corner + 1;
    const edge = [place(corner), place(next)].sort().join(' to ');
    // A second triangle with the same edge strikes it out again.
    if (!open.delete(edge)) open.add(edge);
  }
  return open;
}

test('the cut edge hangs all around from the border of the ground, without a gap', () => {
  const border = openEdges(ground);
  const wall = openEdges(hangWall().geometry);
  expect(border.size).toBe(2 * (COLUMNS + ROWS));
  expect([...border].filter((edge) => !wall.has(edge))).toEqual([]);
  // The others are its foot.
  expect(wall.size).toBe(2 * border.size);
});

test('the cut edge is seen from outside, and not from within', () => {
  const wall = hangWall();
  const middle = new Vector3(T.WIDTH / 2, -T.HEIGHT / 2, -150);
  const north = new Vector3(0, 1, 0);
  const before = middle.clone().setY(-2 * T.HEIGHT);
  const [near] = new Raycaster(before, north).intersectObject(wall);
  expect(near.point.y).toBeLessThan(middle.y);
  // A Raycaster heeds the side of a material, so faces turned away give no hit.
  expect(new Raycaster(middle, north).intersectObject(wall)).toEqual([]);
});
