/*
 * Paints the fog over the battlefield and cuts out what the observers see. At each call it first
 * decides whether the observers must be sampled again, whether only the view has moved, or whether
 * nothing is to be done. A stamp of all that shapes the picture then stops a repaint that would
 * look the same. The sample, its shadows and the spare canvas live in the module and outlast a
 * call, while the stamp belongs to the page.
 */
import { canvasColor } from '../../page/canvasTools';
import { fullyVisible } from '../../page/fullView';
import type { BattlePage } from '../../page/pageState';
import { type FogObserver, fogMask } from '../../page/presentation/fogViews';
import { boundary } from '../../rules/battlefield/battlefieldOutline';
import { type FogSample, sampleObservers } from './fogObservers';
import { blockedVisionBrush, type VisionShadows, visionBrush } from './visionBrushes';

/** Page time in ms between two samplings of the observers; a moving camera repaints what was sampled. */
const SAMPLING = 125;
/** Alpha of the fog, of 255. In 3D it lies over shaded ground. */
const DENSITY = { flat: 204, detailed: 147 };

let sample: FogSample | null = null;
let projectionStamp = '';
/**
 * The keys are the observer objects of the current sample. A new sample brings new objects, so the
 * map is replaced along with it.
 */
let shadows = new Map<FogObserver, VisionShadows>();
let teamLayer: HTMLCanvasElement | null = null;

/** Brings the fog up to date. Runs at each render tick and mostly finds nothing to do. */
export function drawFog(page: BattlePage): void {
  if (document.hidden) return;
  if (fullyVisible(page)) {
    liftFog(page);
    return;
  }
  const view = viewStamp(page);
  const mask = fogMask(page.state);
  if (isDue(page, mask)) {
    sample = sampleObservers(page, mask);
    // The old shadows belong to places where the observers may no longer stand.
    shadows = new Map();
  } else if (view === projectionStamp) {
    return;
  }
  projectionStamp = view;

  const { fog, renderOptions, state } = page;
  // The sample's stamp is part of this one, so a sampling in which nobody moved ends here without
  // painting.
  const stamp = `${mask}|${state.sightBlocking}|${renderOptions.fogColor}|${view}|${sample?.stamp}`;
  if (stamp === page.fogStamp) return;
  repaint(page, stamp);
  const layers = sample?.layers ?? [];
  if (layers.length < 2) drawFogLayer(page, fog, layers[0] ?? []);
  else for (const observers of layers) addTeamLayer(page, observers);
}

/** One team's fog: the battlefield without what its observers see. */
function drawFogLayer(
  page: BattlePage,
  context: CanvasRenderingContext2D,
  observers: readonly FogObserver[],
): void {
  const { fogSize, projection: p, state } = page;
  const { dpr } = fogSize;
  context.setTransform(dpr, 0, 0, dpr, 0, 0);
  context.globalCompositeOperation = 'source-over';
  context.fillStyle = fogColor(page);
  context.transform(p.a, p.b, p.c, p.d, p.x, p.y);
  context.beginPath();
  // The first lineTo of an empty path only sets its start, and fill closes the outline by itself.
  for (const { x, y } of boundary) context.lineTo(x, y);
  context.fill();

  // From here on drawing takes fog away, by as much as the brush is opaque at that place.
  context.globalCompositeOperation = 'destination-out';
  // An observer outside the view changes nothing on the canvas. Passing him over only saves work,
  // above all the brush that is painted anew for each one with shadows.
  const skipsUnseen = state.sightBlocking && !globalThis.OrvaneRiVoMobile?.enabled;
  for (const observer of observers) {
    const { x, y, visionRange: r } = observer;
    // Fetched before the test, so that a moving camera finds them.
    const hidden = shadowsOf(page, observer);
    if (skipsUnseen && isOutside(page, x, y, r)) continue;
    const brush = hidden.length > 0 ? blockedVisionBrush(observer, r, hidden) : visionBrush();
    context.drawImage(brush, x - r, y - r, 2 * r, 2 * r);
  }
  context.globalCompositeOperation = 'source-over';
}

function liftFog(page: BattlePage): void {
  // No longer matches the mask of a fog that returns, which is then sampled afresh instead of
  // being drawn from old places.
  if (sample) sample.mask = -1;
  const { width, height } = page.fog.canvas;
  const stamp = `lit|${width}|${height}`;
  if (stamp !== page.fogStamp) repaint(page, stamp);
}

/**
 * Another battle, another mask, an emptied page stamp or the age of the sample each suffice. With
 * no sample yet the first comparison already differs.
 */
function isDue(page: BattlePage, mask: number): boolean {
  return (
    sample?.state !== page.state ||
    sample.mask !== mask ||
    page.fogStamp === '' ||
    performance.now() - sample.at >= SAMPLING
  );
}

/** Empties the canvas for what `stamp` describes. */
function repaint(page: BattlePage, stamp: string): void {
  const { fog, scene } = page;
  page.fogStamp = stamp;
  if (scene) scene.fogDirty = true;
  // The last drawing left the map's projection on the context. Without the reset, clearRect would
  // empty a shifted and scaled area instead of the whole canvas.
  fog.setTransform(1, 0, 0, 1, 0, 0);
  fog.clearRect(0, 0, fog.canvas.width, fog.canvas.height);
}

/** Where both teams have fog, a place is clear only if both see it. */
function addTeamLayer(page: BattlePage, observers: readonly FogObserver[]): void {
  const { width, height } = page.fog.canvas;
  teamLayer ??= document.createElement('canvas');
  // Setting the size empties the canvas.
  teamLayer.width = width;
  // Both sizes are set even if they stay the same, or the first team's fog would remain beneath
  // the second's.
  teamLayer.height = height;
  const context = teamLayer.getContext('2d');
  if (!context) return;
  drawFogLayer(page, context, observers);
  // The layer already holds device pixels and must not be projected again. Laid over each other,
  // two layers of alpha 0.8 make 1 - 0.2 * 0.2 = 0.96.
  page.fog.setTransform(1, 0, 0, 1, 0, 0);
  page.fog.drawImage(teamLayer, 0, 0);
}

function viewStamp({ camera, fogSize, projection: p }: BattlePage): string {
  const { w, h, dpr } = fogSize;
  return `${p.a}|${p.b}|${p.c}|${p.d}|${p.x}|${p.y}|${w}|${h}|${dpr}|${camera.is3D}`;
}

function fogColor({ camera, renderOptions }: BattlePage): string {
  const color = renderOptions.fogColor.toLowerCase();
  const thin =
    color === '#ffffff' ? 0.7 : color === '#889ba5' && globalThis.OrvaneRiVoMobile?.enabled ? 0.6 : 1;
  // On a phone '#889ba5' over the flat map gives 0.6 * 204 = 122.4, rounded to 122, which is 7a in
  // hex and makes '#889ba57a'.
  const alpha = Math.round(thin * (camera.is3D ? DENSITY.detailed : DENSITY.flat));
  return canvasColor(`${color}${alpha.toString(16).padStart(2, '0')}`);
}

function shadowsOf({ state }: BattlePage, observer: FogObserver): VisionShadows {
  let hidden = shadows.get(observer);
  if (!hidden) {
    // Without a physics runtime there are no shadows. The empty list is kept too, so an observer
    // is asked about once per sample.
    hidden = state.physicsRuntime?.visionShadows(state, observer) ?? [];
    shadows.set(observer, hidden);
  }
  return hidden;
}

/**
 * Tests the box around the projected square of the brush, with two device pixels to spare. At a
 * scale of 0.5 without rotation a range of 300 becomes 150 pixels, so with a dpr of 1 an observer
 * left of -152 is outside.
 */
function isOutside({ fogSize, projection: p }: BattlePage, x: number, y: number, r: number): boolean {
  const { w, h, dpr } = fogSize;
  const px = p.a * x + p.c * y + p.x;
  const py = p.b * x + p.d * y + p.y;
  const rx = (Math.abs(p.a) + Math.abs(p.c)) * r;
  const ry = (Math.abs(p.b) + Math.abs(p.d)) * r;
  const margin = 2 / dpr;
  return px + rx < -margin || py + ry < -margin || px - rx > w + margin || py - ry > h + margin;
}
