/*
 * Checks the limit on jets, the release of their resources, their attitude in a climb and the
 * place and darkness of their shadows. Adding a jet only builds it and puts it on the scene;
 * posing it afterwards sets position, rotation and shadow, so the tests pose before they measure.
 */
import { Scene as SceneGraph, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { FlyoverPlane } from '../../ai/flyovers/flightCourse';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { createLights } from '../scene/lights';
import type { Scene } from '../scene/scene';
import { heldBy } from '../testing/releases';
import { addFlyover, poseFlyover, removeFlyover } from './flyoverJets';

let scene: Scene;

beforeEach(() => {
  scene = { T, ready: true, scene: new SceneGraph(), flyovers: [], ...createLights(T) } as unknown as Scene;
});

function jet(changes: Partial<FlyoverPlane> = {}): FlyoverPlane {
  // Level flight, fully opaque: the state in which a shadow shows. `changes` come last and win.
  const level = { x: 2000, y: 1000, z: 150, climb: 0, opacity: 1, roll: 0 };
  const plane = { id: 'a', era: '1970', shape: 'delta', direction: 1, ...level, ...changes };
  return plane as FlyoverPlane;
}

test('twelve jets fly at once, and a jet that is gone leaves nothing behind', () => {
  // The thirteenth call finds the list full and does nothing.
  for (let i = 0; i < 13; i++) addFlyover(scene, jet({ id: `${i}` }));
  expect(scene.flyovers).toHaveLength(12);
  // Must come before the removal, because it counts down by listening for dispose events.
  const held = heldBy(scene.scene);
  for (const flyover of scene.flyovers) removeFlyover(scene, flyover);
  expect([scene.flyovers.length, scene.scene.children.length, held()]).toEqual([0, 0, 0]);
});

test.each([1, -1] as const)(
  'a jet that flies towards %i climbs with its nose up and without a shadow',
  (direction) => {
    addFlyover(scene, jet());
    const [flyover] = scene.flyovers;
    poseFlyover(scene, flyover, jet({ direction }));
    expect(flyover.shadow.visible).toBe(true);
    poseFlyover(scene, flyover, jet({ direction, climb: 0.5, opacity: 0.75 }));
    // The model's nose is at +x. Climb 0.5 raises it by 0.24 π, about 43 degrees, whose sine of
    // 0.68 passes the limit below.
    const nose = new Vector3(1, 0, 0).applyQuaternion(flyover.mesh.quaternion);
    expect(Math.sign(nose.x)).toBe(direction);
    expect(nose.z).toBeGreaterThan(0.6);
    expect(flyover.shadow.visible).toBe(false);
  },
);

// The shadow fades between 0.72 and 0.9 of the crossing, so 0.81 is halfway and halves 0.22.
// Towards -1 the crossing is counted from the other edge: 0.19 of the width is 0.81 crossed.
test.each([
  [1, 0.7, 0.22],
  [1, 0.81, 0.11],
  [-1, 0.3, 0.22],
  [-1, 0.19, 0.11],
] as const)(
  'the shadow of a jet towards %i has at %f of the width the opacity %f',
  (direction, part, opacity) => {
    addFlyover(scene, jet());
    const [flyover] = scene.flyovers;
    poseFlyover(scene, flyover, jet({ direction, x: part * T.WIDTH }));
    expect(flyover.shadow.material.opacity).toBeCloseTo(opacity);
    // The sun stands in the west: the shadow runs ahead to the east.
    expect(flyover.shadow.position.x - flyover.x).toBeCloseTo(150 * Math.sqrt(3));
  },
);
