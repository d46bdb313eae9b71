/*
 * Checks how the page moves between the flat map and the 3D view: when a scene is built, freed,
 * suspended and prepared. A fake Scene class stands in for WebGL and records its instances, and
 * animation frames are queued until a test runs them. Each test starts from a running battle whose
 * 3D view exists while the camera is still over the flat map.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../battle/battleModel';
import { syncActiveView } from '../map/view/activeView';
import { resetBattleView } from '../map/view/battleViewReset';
import type { BattlePage } from '../page/pageState';
import { prepareOpeningView, scheduleOpeningView } from './openingPreparation';
import { select3DMode } from './sceneSwitching';
import { FakeElement, fakeDocument, testPage } from './testing/testPage';

/** Whether this device has WebGL. */
let webgl = true;
/**
 * Each fake scene adds itself here, so a test can count the scenes built and reach one that the
 * page has let go.
 */
const made: { dispose(): void }[] = [];

vi.mock('../map/ground/battlefieldGround', () => ({ terrain() {} }));
vi.mock('../view3d/scene/scene', () => ({
  Scene: class {
    /**
     * Read when a scene is built, so a test has to change webgl before it selects the mode.
     */
    ready = webgl;
    units = null;
    suspended = false;
    modelsDirty = false;
    pendingTextureForce = false;
    entryState = null;
    constructor() {
      made.push(this);
    }
    dispose = vi.fn();
    setShadowMode() {}
    setSurface() {}
    setRendering() {}
    resetEffects() {}
    rebuildModels = vi.fn();
    refreshTexture = vi.fn();
    preloadEntry = vi.fn();
  },
}));

let page: BattlePage;
let frames: (() => void)[];

beforeEach(() => {
  webgl = true;
  made.length = 0;
  frames = [];
  fakeDocument();
  Object.assign(FakeElement.prototype, { cloneNode: () => new FakeElement(), replaceWith() {} });
  // push returns the new length, so the first frame gets the id 1, as its place plus one.
  vi.stubGlobal('requestAnimationFrame', (work: () => void) => frames.push(work));
  vi.stubGlobal('cancelAnimationFrame', (id: number) => {
    // A cancelled frame is replaced and not removed, so the ids of the frames behind it stay
    // right.
    frames[id - 1] = () => {};
  });
  const state = M.create();
  state.phase = 'running';
  page = testPage(state, {
    threeDisplayMode: 'normal',
    renderOptions: {} as BattlePage['renderOptions'],
    telemetry: { disposeGPU() {} } as BattlePage['telemetry'],
  });
  select3DMode(page, 'normal', false);
});

test('the 3D view is freed when it is switched off, and seen at once when it is switched on again', () => {
  expect(page.camera.is3D).toBe(false);
  select3DMode(page, 'off');
  expect(page.scene).toBeNull();
  expect(made[0].dispose).toHaveBeenCalledTimes(1);
  // Moved while there is no scene: the new 3D view has to open at this place, not at an old one.
  page.camera.x = 1000;
  select3DMode(page, 'normal');
  expect(made).toHaveLength(2);
  expect(page.camera.snapshot()).toMatchObject({
    x: 1000,
    zoom: 3,
    pitch: 30,
    yaw: 330,
    projection: 'perspective',
  });
});

test('a device without WebGL stays with the whole flat map, however often it is asked', () => {
  select3DMode(page, 'off');
  webgl = false;
  // The second round shows that a refusal leaves nothing behind that would let the next request
  // through.
  for (let i = 0; i < 2; i++) {
    select3DMode(page, 'normal');
    expect(page).toMatchObject({ threeDisabled: true, threeDisplayMode: 'off' });
    expect(page.camera.snapshot()).toMatchObject({ zoom: 1, projection: 'orthographic' });
  }
});

test('what was put off over the flat map is done once, on the way into 3D', () => {
  const scene = page.scene;
  if (!scene) throw new Error('There is no 3D view');
  // The camera is over the flat map, so this puts the scene to sleep.
  syncActiveView(page);
  expect(scene.suspended).toBe(true);
  // Stands for changes that came while the scene slept.
  Object.assign(scene, { modelsDirty: true, pendingTextureForce: true });
  // Leaving the overview leads into 3D. The first sync does the waiting work, and the second must
  // find none left.
  page.camera.overview = false;
  for (let i = 0; i < 2; i++) syncActiveView(page);
  expect(scene.suspended).toBe(false);
  expect(scene.rebuildModels).toHaveBeenCalledTimes(1);
  expect(scene.refreshTexture).toHaveBeenCalledTimes(1);
});

test('the first 3D view of a battle is prepared once, and not at all when another battle comes first', () => {
  const pass = () => {
    // splice empties the queue before the work runs, so a frame requested meanwhile waits for the
    // next pass.
    for (const work of frames.splice(0)) work();
  };
  page.openingCamera = { elapsed: 0, from: page.camera.snapshot() };
  scheduleOpeningView(page);
  pass();
  // The reset falls between two frames, while the preparation is under way; the pass after it must
  // not finish that preparation.
  resetBattleView(page);
  pass();
  expect(page.scene?.preloadEntry).not.toHaveBeenCalled();

  page.openingCamera = { elapsed: 0, from: page.camera.snapshot() };
  scheduleOpeningView(page);
  pass();
  pass();
  // The frames have prepared the view by now, so this direct call must not load it a second time.
  prepareOpeningView(page);
  expect(page.scene?.preloadEntry).toHaveBeenCalledTimes(1);
});
