/*
 * Runs updateFacilities on a real battle state and a real scene graph, with plain objects in place
 * of the renderer and the page. The tests change fields of the state, update, and then read the
 * models kept in scene.facilities. That map lives as long as the scene, so a second update within
 * a test meets the models of the first.
 */
import { Scene as SceneGraph } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import type { BattleState, Lab } from '../../records/battleTypes';
import type { Scene } from '../scene/scene';
import { heldBy } from '../testing/releases';
import { updateFacilities } from './facilities';

let state: BattleState;
let scene: Scene;

beforeEach(() => {
  // The net over a building wants a canvas; this one has no context to draw with.
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  state = M.create();
  // An update returns at once unless ready is true and suspended is false, so both are set.
  scene = {
    T: M.terrain,
    scene: new SceneGraph(),
    ready: true,
    suspended: false,
    renderer: { shadowMap: { needsUpdate: false } },
    fogUniform: { value: null },
    reflectiveEnvironment: null,
    facilities: new Map(),
    shadowMode: 'ground',
    groundShadows: null,
    shadowMapId: null,
    shadowFootprints: [],
    mapObjects: [],
  } as unknown as Scene;
});

function labOf(team: 0 | 1): Lab {
  const lab = state.research.find((one) => one.team === team);
  if (!lab) throw new Error('There is no such laboratory');
  return lab;
}

function shown(key: string): { visible: boolean; height: number } | null {
  const model = scene.facilities.get(key);
  return model ? { visible: model.visible, height: model.scale.z } : null;
}

test('buildings stand up and fall down with the battle, and the fog hides those of the enemy', () => {
  const own = labOf(0);
  const enemy = labOf(1);
  own.status = 'researching';
  updateFacilities(scene, state, () => false);
  expect(scene.facilities.size).toBe(8);
  expect(shown(`lab-${own.id}`)).toEqual({ visible: true, height: 1 });
  expect(shown(`lab-${enemy.id}`)).toEqual({ visible: false, height: 0.22 });
  expect(scene.groundShadows?.count).toBe(4);

  own.status = 'destroyed';
  state.finale = { baseId: state.bases[1].id, reason: 'barracks_destroyed', age: 0 } as BattleState['finale'];
  // Buildings are handed to this function as the state's own objects, so the enemy barracks can be
  // picked out by identity.
  updateFacilities(scene, state, (thing) => thing === state.bases[1]);
  expect(shown(`lab-${own.id}`)).toEqual({ visible: true, height: 0.22 });
  expect(shown('base-0')).toEqual({ visible: true, height: 1 });
  expect(shown('base-1')).toEqual({ visible: true, height: 0.22 });
  expect(scene.groundShadows?.count).toBe(5);
});

test('a barracks that is shot down lies in rubble without its net, and stands there like new in the next battle', () => {
  // The body of a building has no name, so the filter drops it and keeps the named parts that
  // show.
  const seen = () =>
    scene.facilities
      .get('base-1')
      ?.children.filter(({ name, visible }) => name && visible)
      .map(({ name }) => name);
  state.finale = { baseId: state.bases[1].id, reason: 'barracks_destroyed', age: 0 } as BattleState['finale'];
  updateFacilities(scene, state, () => true);
  expect(seen()).toEqual(['rubble']);
  updateFacilities(scene, M.create(), () => true);
  // The net is two meshes of the same name, roof and skirt; the set counts them as one.
  expect(new Set(seen())).toEqual(new Set(['camouflage-net']));
});

test('the sun draws its shadows anew only when a building has changed', () => {
  const { shadowMap } = scene.renderer as NonNullable<Scene['renderer']>;
  // The first update moves new models to their places, which counts as a change. The second finds
  // position, height and visibility as they were.
  updateFacilities(scene, state, () => false);
  expect(shadowMap.needsUpdate).toBe(true);
  // No renderer draws here and clears the flag, so the test does it.
  shadowMap.needsUpdate = false;
  updateFacilities(scene, state, () => false);
  expect(shadowMap.needsUpdate).toBe(false);
});

test('the gun of a laboratory looks to the enemy, and then where it aims', () => {
  const lab = labOf(1);
  // So sees it a player who has the right end of the map.
  lab.team = 0;
  updateFacilities(scene, state, () => true);
  const [turret] = scene.facilities.get(`lab-${lab.id}`)?.batteries ?? [];
  // The cosine is compared because half a turn may come out as pi or as -pi.
  expect(Math.cos(turret.rotation.z)).toBeCloseTo(-1);
  expect(turret.position.x).toBeLessThan(0);
  lab.batteries = [
    { x: lab.x - 23, y: lab.y, aimHeading: 1, aimPoint: { x: lab.x - 300, y: lab.y, z: 900 } },
  ] as Lab['batteries'];
  updateFacilities(scene, state, () => true);
  // Scene y is map y negated, so angles turn the other way: heading 1 becomes -1.
  expect(turret.rotation.z).toBe(-1);
  // Turned about y, a negative angle lifts the muzzle.
  expect(turret.gun.rotation.y).toBeLessThan(-0.5);
});

test('a site that belongs to the other side in the next battle gets a new building, and the old one is freed', () => {
  const lab = labOf(0);
  updateFacilities(scene, state, () => true);
  const before = scene.facilities.get(`lab-${lab.id}`);
  if (!before) throw new Error('There is no building');
  // Has to be taken while the old building is still in use, since the next update releases it.
  const held = heldBy(before);
  lab.team = 1;
  updateFacilities(scene, state, () => true);
  const after = scene.facilities.get(`lab-${lab.id}`);
  expect(after).not.toBe(before);
  expect(before.parent).toBeNull();
  expect(held()).toBe(0);
  expect(scene.scene.children.filter((child) => child === after)).toHaveLength(1);
});
