/*
 * Builds a scene with clouds and checks which opacity a cloud fades to, and that the fading stops.
 * The canvas stub gives no 2D context, so the shadow layer is made but never painted. A test first
 * poses the lens beside cloud 0, then runs frames through the updater and reads that cloud's first
 * puff.
 */
import { PerspectiveCamera, Scene as SceneGraph } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { createGround } from '../scene/groundMesh';
import { createLights } from '../scene/lights';
import type { Scene } from '../scene/scene';
import { makeClouds, updateCloudOpacity } from './clouds';

const ground = createGround(T);
const lens = new PerspectiveCamera(40, 1.5, 10, 100_000);
let scene: Scene;

beforeEach(() => {
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  const camera = { x: T.WIDTH / 2, y: T.HEIGHT / 2 };
  scene = { T, ground, camera, scene: new SceneGraph(), shadowMode: 'ground', ...createLights(T) } as Scene;
  // Null makes the first update count no elapsed time.
  scene.cloudFadeAt = null;
  makeClouds(scene);
});

/** Beside the first cloud, which it looks past or away from. */
function place(distance: number, look: 'past' | 'away' | 'at'): void {
  const { x, y, z } = scene.clouds[0];
  lens.up.set(0, 0, 1);
  lens.position.set(x - distance, y, z);
  lens.lookAt(look === 'at' ? x : x - distance - (look === 'away' ? 1 : 0), look === 'past' ? y + 9 : y, z);
  lens.updateMatrixWorld();
}

function settle(): number {
  // Each step of 100 ms closes about half the gap, so 100 frames are ample to arrive.
  for (let frame = 0; frame < 100; frame++) updateCloudOpacity(scene, lens, 100 * frame);
  return scene.cloudOpacity?.getX(0) ?? Number.NaN;
}

test.each([
  ['near the lens', 649, 'past', 0.2],
  ['a little further away', 651, 'past', 1],
  ['behind the lens', 800, 'away', 1],
  ['in the middle of the picture', 800, 'at', 0.05],
] as const)('a cloud %s settles at its opacity', (_, distance, look, opacity) => {
  place(distance, look);
  expect(settle()).toBeCloseTo(opacity, 2);
});

test('clouds come to rest, and cost nothing then', () => {
  place(800, 'at');
  updateCloudOpacity(scene, lens, 0);
  // No time has passed yet, but the gap from 1 to 0.05 already counts as movement.
  expect(scene.cloudAnimating).toBe(true);
  settle();
  expect(scene.cloudAnimating).toBe(false);
  // Three.js raises the version with each upload request, so an equal number means no upload.
  const before = scene.cloudOpacity?.version;
  updateCloudOpacity(scene, lens, 1e6);
  expect(scene.cloudOpacity?.version).toBe(before);
});
