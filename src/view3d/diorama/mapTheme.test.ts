import { Group, MeshStandardMaterial, Scene as SceneGraph, Texture } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { props } from '../../rules/battlefield/themeProps';
import { createLights } from '../scene/lights';
import type { Scene } from '../scene/scene';
import { heldBy } from '../testing/releases';
import { setMap } from './mapTheme';

let scene: Scene;

beforeEach(() => {
  scene = {
    T,
    scene: new SceneGraph(),
    ground: { material: new MeshStandardMaterial() },
    section: { material: new MeshStandardMaterial() },
    cloudMesh: null,
    groundMist: null,
    themedDecorations: null,
    mapId: null,
    renderer: null,
    fogUniform: { value: null },
    reflectiveEnvironment: new Texture(),
    projectCloudShadows: vi.fn(),
    ...createLights(T),
  } as unknown as Scene;
});

test('another map takes the props of the last one away and frees them', () => {
  setMap(scene, 'crystal', props('crystal'));
  const crystals = scene.themedDecorations ?? new Group();
  // Taken before the change, because setMap then drops its reference to this group.
  const held = heldBy(crystals);
  expect(held()).toBeGreaterThan(0);
  expect(scene.ground.material.envMap).toBe(scene.reflectiveEnvironment);

  setMap(scene, 'dunes', []);
  expect(held()).toBe(0);
  expect(scene.scene.children).toEqual([]);
  expect(scene.themedDecorations).toBeNull();
  expect(scene.ground.material.envMap).toBeNull();
});

test('the same map again changes nothing, and an unknown one is the first', () => {
  // The unknown name settles on oasis, so the later call with 'oasis' counts as the same map.
  setMap(scene, 'nowhere', props('oasis'));
  const { themedDecorations } = scene;
  // Serves as a marker: a full run of setMap would reset it to null.
  scene.shadowMapId = 'oasis';
  setMap(scene, 'oasis', []);
  expect(scene.themedDecorations).toBe(themedDecorations);
  expect(scene.shadowMapId).toBe('oasis');
});
