// Runs in the browser: the 3D view over a war, frame by frame.
import { OrvaneRiVoDesignModel as M } from '../../src/battle/battleModel';
import { livingActors } from '../../src/battle/state/forces';
import { visibilityQuery } from '../../src/page/presentation/fogViews';
import { createRenderOptions } from '../../src/page/renderOptions';
import type { BattleState } from '../../src/records/battleTypes';
import { OrvaneRiVoTerrain as T } from '../../src/rules/battlefield/terrainModule';
import { props } from '../../src/rules/battlefield/themeProps';
import { Camera } from '../../src/view/camera/camera';
import { Scene } from '../../src/view3d/scene/scene';
import { openedWar } from '../war';

const SIZE = { w: 1600, h: 900 };
/** Until they fight. */
const MARCH_SECONDS = 35;
/** The page refreshes the buildings so often. */
const FACILITY_FRAMES = 6;

export interface SceneFrames {
  living: number;
  /** Milliseconds of one frame each. */
  still: number[];
  /**
   * The camera turns before each of these frames; for the still ones it turns by 0.
   */
  moving: number[];
  /** Of one frame in which everything is drawn. */
  draws: number;
  triangles: number;
}

declare global {
  var measureScene: (regiments: number, frames: number) => SceneFrames;
}

// Lets the war march up, counts what one complete frame draws, then times frames with the drawing
// itself taken out. The battle goes on through all rounds, so the moving frames show a later
// moment than the still ones.
globalThis.measureScene = (regiments, frames) => {
  const s = openedWar(regiments, false, 5);
  for (let t = 0; t < MARCH_SECONDS; t += 0.05) M.step(s, 0.05);
  const scene = openScene(s);
  const { renderer, camera } = scene;
  // Without a renderer there would be nothing to count or replace, so the scene's own error is
  // passed on.
  if (!renderer) throw new Error(`There is no 3D view: ${scene.error}`);
  const result: SceneFrames = {
    living: livingActors(s).length,
    still: [],
    moving: [],
    draws: 0,
    triangles: 0,
  };

  const { render } = renderer;
  // Otherwise the counters would start again at every call of render, and a frame drawn in several
  // passes would show only its last.
  renderer.info.autoReset = false;
  frame(scene, s, 0);
  // Has to be read before render is replaced, as nothing is counted after that.
  Object.assign(result, { draws: renderer.info.render.calls, triangles: renderer.info.render.triangles });

  // What the graphics card and its driver do with a frame is not this program's work.
  renderer.render = () => {};
  const measure = (times: number[], turn: number) => {
    for (let i = 0; i < frames; i++) {
      // In every frame, so that all units are written anew in each.
      M.step(s, 0.05);
      // The step and the turn come before the clock starts: only the view's work on them is timed.
      camera.rotate(turn);
      const start = performance.now();
      frame(scene, s, i);
      times.push(performance.now() - start);
    }
  };
  // A round to warm up. Its times go into a list that nobody keeps.
  measure([], 0.2);
  measure(result.still, 0);
  measure(result.moving, 0.2);
  // The real render is put back before the scene is disposed of.
  renderer.render = render;
  scene.dispose();
  return result;
};

/**
 * Units and buildings share one answer about what is seen. Buildings are refreshed in frames 0, 6,
 * 12 and so on, so about one sample in six carries their cost as well.
 */
function frame(scene: Scene, s: BattleState, number: number): void {
  const observed = visibilityQuery(s, M);
  scene.updateEffects(s, false);
  scene.units?.update(s, observed, scene.camera);
  if (number % FACILITY_FRAMES === 0) scene.updateFacilities(s, observed);
  scene.render(s.elapsed);
}

function openScene(s: BattleState): Scene {
  // Replaces the body, so the query for a canvas below finds this one.
  document.body.innerHTML = `<canvas id="sceneCanvas" style="width: ${SIZE.w}px; height: ${SIZE.h}px"></canvas>`;
  const storage = { getItem: () => null, setItem() {} };
  globalThis.OrvaneRiVoRenderOptions = createRenderOptions(
    {},
    { detail: 'low', material: 'efficient' },
    storage,
  );
  const camera = new Camera(M.WIDTH, M.HEIGHT);
  const scene = new Scene({
    terrain: T,
    camera,
    canvas: document.querySelector('canvas') as HTMLCanvasElement,
    actors: document.createElement('canvas'),
    fog: document.createElement('canvas'),
    svg: document.createElementNS('http://www.w3.org/2000/svg', 'svg'),
    onUnavailable() {},
  });
  scene.setShadowMode('none');
  scene.setMap('oasis', props('oasis', [...M.BASES, ...M.MINES]));
  camera.layout({ x: 0, y: 0, ...SIZE });
  // Looks at the middle of the map, at an angle of 40.
  camera.focus({ x: M.WIDTH / 2, y: M.HEIGHT / 2, yaw: 0, pitch: 40, projection: 'perspective' }, 1.5);
  // Here every building counts as seen, whereas later frames ask what is visible.
  scene.updateFacilities(s, () => true);
  return scene;
}
