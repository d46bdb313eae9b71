import { refreshReadouts } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { LayerSize } from '../../page/state/viewState';
import { setAttr, setStyle } from '../../page/writeChanges';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import type { ViewRect } from '../../view/camera/cameraTypes';
import { cameraReadouts } from './cameraReadouts';
import { COMPACT_SCALE, fitMapTexts } from './mapTexts';
import { fogChanged } from './pictureChanges';

/** Buffer pixels across the whole battlefield, for the layers that the 3D view lays over the ground. */
const GROUND_PIXELS = 2048;
const FOG_PIXELS = 900;
const OVERVIEW_DPR = 1.25;
/** How much of the map the command panel covers, for the styles. */
const OBSTRUCTION = '--control-obstruction';

/** Fits camera and ground layers to the map shell. In 3D with a scene, a moving camera costs next to nothing. */
export function layoutView(page: BattlePage): void {
  const { camera } = page;
  const phone = globalThis.OrvaneRiVoMobile;
  const narrow = isNarrow(page);
  const sceneReady = page.scene?.ready === true;
  const { w, h } = measureShell(page, narrow);
  page.size = { w, h, dpr: Math.min(globalThis.devicePixelRatio || 1, phone?.pixelRatio || 2) };
  camera.layout(viewport(w, h, phone?.enabled === true, narrow && !sceneReady, page.commandPanelWidth));
  const overlay = element('map', SVGSVGElement);
  setAttr(overlay, 'viewBox', `0 0 ${w} ${h}`);
  setAttr(overlay, 'preserveAspectRatio', 'none');

  const key = [w, h, camera.is3D, narrow, sceneReady].join('|');
  const scale = camera.fit * camera.zoom;
  const newLayout = key !== page.viewLayoutKey;
  // The readouts then have more to show, or less.
  const crossed = scale < COMPACT_SCALE !== page.projection.scale < COMPACT_SCALE;
  page.projection.scale = scale;
  if (camera.is3D && sceneReady && !newLayout) {
    camera.matrix();
  } else {
    page.viewLayoutKey = key;
    layOutGround(page, sceneReady);
    if (newLayout || crossed) refreshReadouts(page);
  }
  cameraReadouts(page);
}

/** A browser window too small for the desktop's arrangement; phones have their own. */
export function isNarrow(page: BattlePage): boolean {
  return page.mobileQuery.matches && !globalThis.OrvaneRiVoMobile?.enabled;
}

/** The part of the shell that the camera fills. `besidePanels`: the flat map stays clear of the floating panels. */
export function viewport(
  w: number,
  h: number,
  phone: boolean,
  besidePanels: boolean,
  panelWidth: number,
): ViewRect {
  if (phone) return { x: 0, y: 0, w: Math.max(80, w), h: Math.max(80, h) };
  return besidePanels
    ? { x: 8, y: 106, w: Math.max(80, w - panelWidth - 28), h: Math.max(80, h - 182) }
    : { x: 8, y: 8, w: Math.max(80, w - 16), h: Math.max(80, h - 16) };
}

function measureShell(page: BattlePage, narrow: boolean): { w: number; h: number } {
  const shell = element('mapShell');
  const box = shell.getBoundingClientRect();
  const panel = narrow ? element('commandPanel').getBoundingClientRect() : null;
  // A replay hides the panel: then it has no place from which to measure. And in a drawer it takes no room.
  const covers = panel !== null && panel.width > 0 && !document.body.classList.contains('immersive');
  page.commandPanelWidth = covers ? panel.width : 0;
  const covered = covers ? box.right - panel.left : 0;
  setStyle(shell, OBSTRUCTION, `${Math.max(0, covered)}px`);
  return { w: box.width, h: box.height };
}

function layOutGround(page: BattlePage, sceneReady: boolean): void {
  const { camera, size } = page;
  const { is3D } = camera;
  const { a, b, c, d, e, f } = is3D ? { a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 } : camera.matrix();
  page.projection = { scale: page.projection.scale, a, b, c, d, x: e, y: f };
  page.renderSize = is3D
    ? { w: WIDTH, h: HEIGHT, dpr: GROUND_PIXELS / WIDTH }
    : { w: size.w, h: size.h, dpr: Math.min(size.dpr, OVERVIEW_DPR) };
  const { w, h, dpr } = page.renderSize;
  page.fogSize = { w, h, dpr: Math.min(dpr, FOG_PIXELS / w) };

  const showsScene = sceneReady && is3D;
  element('mapShell').classList.toggle('three-terrain', showsScene);
  const scene = element('sceneCanvas');
  scene.hidden = !showsScene;
  // The 3D view fills the camera's part of its canvas. The rest would stand around it like a pale frame.
  const { x, y } = camera.rect;
  setStyle(scene, 'clip-path', x > 0 ? `inset(${y}px ${x}px round 6px)` : 'none');

  // Without a scene a 3D camera still shows the flat layers, laid into its perspective.
  const ground = element('groundScene').style;
  ground.width = `${w}px`;
  ground.height = `${h}px`;
  ground.transformOrigin = '0 0';
  ground.transform = is3D ? camera.cssMatrix() : 'none';
  setAttr(element('terrainMap', SVGSVGElement), 'viewBox', `0 0 ${w} ${h}`);
  const world = element('worldScene', SVGGElement);
  setAttr(world, 'transform', `matrix(${a} ${b} ${c} ${d} ${e} ${f})`);
  fitMapTexts(world, page.projection.scale);

  const actorsResized = resizeCanvas('actorsCanvas', page.renderSize);
  const fogResized = resizeCanvas('fogCanvas', page.fogSize);
  if (actorsResized || fogResized) fogChanged(page);
}

/** A canvas loses its picture when its size is set, even to the same one. */
function resizeCanvas(id: string, { w, h, dpr }: LayerSize): boolean {
  const canvas = element(id, HTMLCanvasElement);
  const width = Math.round(w * dpr);
  const height = Math.round(h * dpr);
  if (canvas.width === width && canvas.height === height) return false;
  canvas.width = width;
  canvas.height = height;
  return true;
}
