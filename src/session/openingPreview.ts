/*
 * Draws dots and numbers for the regiments on a canvas over the map while an opening has targets.
 * A frame passes two gates: `previewKey` tells whether the regiments' places must be worked out
 * anew, `viewStamp` whether the canvas must be drawn again. Both strings are kept beside the
 * canvas in `page.openingPreview`, which goes when there are no targets or the player only
 * watches.
 */
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { openingRegiments } from '../page/presentation/openingTour';
import type { OpeningPreview } from '../page/state/matchState';
import type { BattleState, Point } from '../records/battleTypes';
import type { ScreenPoint } from '../view/camera/cameraTypes';

const RADIUS = 1.2;
/** Pixels between a number and the dots to its right. */
const GAP = 8;

/** Runs in every frame: outside an opening it only looks. */
export function drawOpeningPreview(page: BattlePage): void {
  const targets = openingTargets(page.state);
  if (!targets || page.state.network?.spectator) {
    page.openingPreview?.canvas.remove();
    page.openingPreview = null;
    return;
  }
  page.openingPreview ??= { canvas: makeCanvas(), key: '', regiments: [], stamp: '' };
  const preview = page.openingPreview;
  const key = previewKey(page.state, targets);
  // A moving camera leaves the key alone, so it costs a drawing but no new places.
  if (key !== preview.key) {
    preview.key = key;
    preview.regiments = openingRegiments(page.state, OrvaneRiVoDesignModel);
  }
  const stamp = viewStamp(page, key);
  if (stamp === preview.stamp) return;
  preview.stamp = stamp;
  drawDots(page, preview);
}

function openingTargets({ networkOpening, inputMode }: BattleState): readonly Point[] | null {
  // A shared opening without `target` shows nothing, even if `targets` is filled; a lone `target`
  // counts as a list of one.
  if (networkOpening)
    return networkOpening.target ? (networkOpening.targets ?? [networkOpening.target]) : null;
  return inputMode.kind === 'deployment' && inputMode.points?.length ? inputMode.points : null;
}

function previewKey(state: BattleState, targets: readonly Point[]): string {
  const places = targets.map(({ x, y }) => `${x}:${y}`);
  return [state.network?.room, ...places, ...state.formations.map(({ id }) => id)].join('|');
}

/**
 * Whatever changes the picture must be in here: a camera value left out would leave the dots at
 * their old spots when only that value changes. The era is in it for the colour.
 */
function viewStamp({ camera, size, state }: BattlePage, key: string): string {
  const { x, y, zoom, yaw, pitch, is3D, fit, focalLength, lens, surface, rect } = camera;
  const view = [x, y, zoom, yaw, pitch, is3D, fit, focalLength, lens.filmGauge, surface !== null];
  const place = [rect.x, rect.y, rect.w, rect.h, Math.round(size.w), Math.round(size.h)];
  return [key, state.activeEra, ...view, ...place].join('|');
}

function makeCanvas(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.id = 'openingPreview';
  canvas.ariaHidden = 'true';
  element('mapShell').append(canvas);
  return canvas;
}

function drawDots(page: BattlePage, { canvas, regiments }: OpeningPreview): void {
  const { size, state } = page;
  const context = canvas.getContext('2d');
  if (!context) return;
  // Setting the size also clears the canvas.
  canvas.width = Math.round(size.w);
  canvas.height = Math.round(size.h);
  // The new size has also reset the context's drawing state, so the colours are set again after
  // it.
  context.fillStyle = state.activeEra === '2030' ? '#b4eaff' : '#ffe17c';
  context.strokeStyle = '#293c45';
  for (const { number, places } of regiments) {
    const dots = places.map(({ x, y }) => page.camera.screen(x, y)).filter(isOnScreen);
    // Without a dot on the screen `drawNumber` would divide by 0 and take the least of nothing,
    // which is infinity.
    if (dots.length === 0) continue;
    drawBlock(context, dots);
    if (number !== null) drawNumber(context, number, dots);
  }
}

function isOnScreen({ x, y, visible }: ScreenPoint): boolean {
  // The sum is not finite as soon as one of the two is NaN or infinite.
  return visible && Number.isFinite(x + y);
}

function drawBlock(context: CanvasRenderingContext2D, dots: readonly Point[]): void {
  context.lineWidth = 0.5;
  context.beginPath();
  for (const { x, y } of dots) {
    // Moves to where the arc starts; otherwise a line would join each dot to the one before.
    context.moveTo(x + RADIUS, y);
    context.arc(x, y, RADIUS, 0, 2 * Math.PI);
  }
  context.fill();
  context.stroke();
}

function drawNumber(context: CanvasRenderingContext2D, number: number, dots: readonly Point[]): void {
  // Dots at x 100 and 130 put the right edge of the number at 92; with y 40 and 60 it is centred
  // on 50.
  const left = Math.min(...dots.map(({ x }) => x)) - GAP;
  const middle = dots.reduce((sum, { y }) => sum + y, 0) / dots.length;
  context.font = 'bold 18px sans-serif';
  context.textAlign = 'right';
  context.textBaseline = 'middle';
  context.lineJoin = 'round';
  context.lineWidth = 4;
  // The outline comes first, so that the fill covers its inner half and the digits keep their full
  // width.
  context.strokeText(String(number), left, middle);
  context.fillText(String(number), left, middle);
}
