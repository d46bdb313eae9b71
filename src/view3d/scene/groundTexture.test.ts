/*
 * Drives `refreshTexture` with a map markup and image loads that the tests control. Creating an
 * `Image` merely records it in `loads`; a test then calls `onload` or `onerror` itself and so
 * decides which picture ends first. The painting follows in promise callbacks, so a test waits for
 * `settled` before it looks at the scene.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoTerrain as T } from '../../rules/battlefield/terrainModule';
import { createGround } from './groundMesh';
import { refreshTexture } from './groundTexture';
import type { Scene } from './scene';

/** What the drawn map holds at the moment. */
let markup = 'meadow';
let loads: { src: string; onload(): void; onerror(): void }[] = [];
// Reads `markup` at the time of the call, so a test can change the map between two refreshes.
vi.mock('../../view/terrainMarkup', () => ({ terrainMarkup: () => markup }));

beforeEach(() => {
  markup = 'meadow';
  loads = [];
  vi.stubGlobal(
    'Image',
    class {
      constructor() {
        loads.push(this as unknown as (typeof loads)[number]);
      }
    },
  );
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:');
});

/**
 * With `lastTexture` at minus infinity the pause between attempts has long passed, and `own`
 * overrides whatever a test needs different.
 */
function groundOf(own: Partial<Scene> = {}): Scene {
  return {
    ready: true,
    suspended: false,
    ground: createGround(T),
    lastTexture: Number.NEGATIVE_INFINITY,
    textureRevision: 0,
    programsPrepared: true,
    ...own,
  } as unknown as Scene;
}

/**
 * A timer fires after the promise callbacks that are already due, so `decode` has run to its end
 * by then.
 */
const settled = () => new Promise((done) => setTimeout(done));

test('of two pictures only the newer one is painted, whichever comes last', async () => {
  const scene = groundOf();
  refreshTexture(scene, true);
  markup = 'desert';
  refreshTexture(scene, true);
  const [older, newer] = loads;
  // The newer picture carries revision 2 and is painted; the older one then comes with revision 1
  // and is dropped.
  newer.onload();
  older.onload();
  await settled();
  expect(scene.ground.material.map?.image).toBe(newer);
  expect(scene.loading).toBe(false);

  refreshTexture(scene, true);
  expect(loads, 'an unchanged map is not painted again').toHaveLength(2);
});

test('a picture that fails leaves the ground as it is, and is tried again', async () => {
  const scene = groundOf();
  refreshTexture(scene, true);
  loads[0].onerror();
  await settled();
  expect(scene.textureError).toBe('Map texture could not be decoded');
  expect(scene.ground.material.map).toBeNull();
  // The map is still the same, yet a second load starts, because the failure made the scene forget
  // its last markup.
  refreshTexture(scene, true);
  expect(loads).toHaveLength(2);
});

test('while the flat map is shown a new picture waits, and only one that was forced', () => {
  const scene = groundOf({ suspended: true, pendingTextureForce: false });
  refreshTexture(scene, false);
  expect(scene.pendingTextureForce).toBe(false);
  refreshTexture(scene, true);
  // An unforced call does not take back the force that is already waiting.
  refreshTexture(scene, false);
  expect(scene.pendingTextureForce).toBe(true);
  expect(loads).toHaveLength(0);
});
