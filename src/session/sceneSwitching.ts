import { terrain } from '../map/ground/battlefieldGround';
import { cameraInput } from '../map/view/cameraOwnership';
import { fogChanged } from '../map/view/pictureChanges';
import { fullMap } from '../map/view/viewControls';
import type { ThreeMode } from '../page/handles/panelHandles';
import { redrawView, wake } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { whenLoggedIn } from '../profile/platform/pageAccount';
import { OrvaneRiVoTerrain } from '../rules/battlefield/terrainModule';
import { Scene } from '../view3d/scene/scene';

/** What a player sees who switches the 3D view on again. Degrees. */
const ENTRY = { zoom: 3, pitch: 30, yaw: 330 };

/** What the player chose in the performance panel. `focus`: he wants to see it at once. */
export function select3DMode(page: BattlePage, mode: ThreeMode, focus = true): void {
  const before = page.threeDisplayMode;
  page.threeDisplayMode = mode;
  page.threeDisabled = mode === 'off';
  if (mode === 'off') {
    fullMap(page);
    setSceneEnabled(page, false);
  } else {
    if (before === 'off' && focus) enter3D(page);
    setSceneEnabled(page, true);
  }
  showView(page);
}

/** Makes the 3D view, in the place of one that lost its context, or frees it. */
function setSceneEnabled(page: BattlePage, enabled: boolean): void {
  const { scene } = page;
  if (enabled ? scene?.ready : !scene) return;
  if (scene) closeScene(page);
  if (enabled) {
    if (!openScene(page)) return;
    terrain(page);
  }
  fogChanged(page);
  showView(page);
}

/** Answers false on a device without WebGL, which keeps to the flat map. */
export function openScene(page: BattlePage): boolean {
  const { state, renderOptions } = page;
  const canvas = element('sceneCanvas', HTMLCanvasElement);
  canvas.hidden = false;
  const scene = new Scene({
    terrain: OrvaneRiVoTerrain,
    camera: page.camera,
    canvas,
    actors: element('actorsCanvas', HTMLCanvasElement),
    fog: element('fogCanvas', HTMLCanvasElement),
    svg: element('terrainMap', SVGSVGElement),
    whenNeeded: whenLoggedIn(),
    onUnavailable: () => showFlatMap(page),
    flash: () => page.flashFormation,
  });
  page.scene = scene;
  if (!scene.ready) {
    page.threeDisabled = true;
    page.threeDisplayMode = 'off';
    fullMap(page);
    return false;
  }
  scene.setShadowMode(renderOptions.shadows);
  scene.setSurface(renderOptions.material);
  scene.setRendering(renderOptions);
  // What has happened already makes no effects.
  if (scene.units) scene.units.eventCursor = state.eventSequence;
  scene.effectCursor = state.eventSequence;
  return true;
}

function closeScene(page: BattlePage): void {
  page.telemetry.disposeGPU();
  page.scene?.dispose();
  page.scene = null;
  const canvas = element('sceneCanvas', HTMLCanvasElement);
  // A canvas that had a context never gets another one.
  const fresh = canvas.cloneNode(false) as HTMLCanvasElement;
  fresh.hidden = true;
  fresh.classList.remove('ready');
  canvas.replaceWith(fresh);
  element('mapShell').classList.remove('three-terrain');
}

function enter3D(page: BattlePage): void {
  const { camera } = page;
  cameraInput(page, 'zoom');
  camera.focus({ x: camera.x, y: camera.y, pitch: ENTRY.pitch, yaw: ENTRY.yaw }, ENTRY.zoom);
}

/** After a lost context the layers of the flat map go on alone. */
function showFlatMap(page: BattlePage): void {
  fogChanged(page);
  showView(page);
}

function showView(page: BattlePage): void {
  redrawView(page);
  wake(page);
}
