import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import type { MarchStroke } from '../../page/state/orderState';
import type { Point } from '../../records/battleTypes';
import { distance } from '../../rules/distances';
import type { Camera } from '../../view/camera/camera';
import { smoothMarch } from '../placement/marchSmoothing';

const OPACITY = 0.6;
/** ms between two paths of a stroke that is being drawn. */
const PATH_PERIOD = 24;
/** The last ms of a trail, in which it fades. */
const FADE = 1000;
/** Width of the line in world units, and in pixels where that would be too thin. */
const WIDTH = 28.8;
const THINNEST_STROKE = 5;
const THINNEST_TRAIL = 2;

/** There only while there is something to see. */
interface Preview {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
  path: readonly Point[] | null;
  view: string;
}

let preview: Preview | null = null;

/** Shows the route that is being drawn, and for a while the one that was accepted. */
export function drawMarch(page: BattlePage, now: number): void {
  if (page.trail && now >= page.trail.until) page.trail = null;
  const stroke = page.stroke?.active ? page.stroke : null;
  if (!stroke && !page.trail) {
    preview?.canvas.remove();
    preview = null;
    return;
  }
  if (stroke) refreshPath(stroke, now);
  preview ??= openPreview();
  const fade = stroke || !page.trail ? 1 : Math.min(1, (page.trail.until - now) / FADE);
  preview.canvas.style.opacity = String(OPACITY * fade);

  const path = stroke?.path ?? page.trail?.path ?? [];
  const { camera, size } = page;
  const view = [size.w, size.h, camera.x, camera.y, camera.zoom, camera.pitch, camera.yaw, !stroke].join();
  if (preview.path === path && preview.view === view) return;
  preview.path = path;
  preview.view = view;
  // A new size also wipes the surface.
  preview.canvas.width = Math.round(size.w);
  preview.canvas.height = Math.round(size.h);
  if (path.length > 1) drawRoute(preview.context, camera, path, stroke);
}

function openPreview(): Preview {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser can not draw a march');
  canvas.className = 'march-preview';
  element('mapShell').append(canvas);
  return { canvas, context, path: null, view: '' };
}

function refreshPath(stroke: MarchStroke, now: number): void {
  if (!stroke.dirty || now < stroke.nextDraw) return;
  stroke.path = smoothMarch(stroke.samples, false);
  stroke.dirty = false;
  stroke.nextDraw = now + PATH_PERIOD;
}

function drawRoute(
  context: CanvasRenderingContext2D,
  camera: Camera,
  path: readonly Point[],
  stroke: MarchStroke | null,
): void {
  const line = path.map(({ x, y }) => camera.screen(x, y));
  const width = lineWidth(camera, path[path.length - 1], stroke);
  if (!Number.isFinite(width)) return;
  context.strokeStyle = '#fff';
  context.fillStyle = '#fff';
  context.lineWidth = width;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  const tip = line[line.length - 1];
  context.beginPath();
  context.moveTo(line[0].x, line[0].y);
  for (let i = 1; i < line.length - 1; i++) {
    const next = line[i + 1];
    context.quadraticCurveTo(line[i].x, line[i].y, (line[i].x + next.x) / 2, (line[i].y + next.y) / 2);
  }
  if (!stroke || line.length === 2) context.lineTo(tip.x, tip.y);
  context.stroke();
  if (!stroke) drawHead(context, line, width);
}

/** A stroke keeps the width with which it began, or it would swell under the finger. */
function lineWidth(camera: Camera, end: Point, stroke: MarchStroke | null): number {
  if (stroke?.width) return stroke.width;
  const from = camera.screen(end.x, end.y);
  const to = camera.screen(end.x + WIDTH, end.y);
  const width = distance(to, from);
  if (!stroke) return Math.max(THINNEST_TRAIL, width);
  stroke.width = Math.max(THINNEST_STROKE, width);
  return stroke.width;
}

function drawHead(context: CanvasRenderingContext2D, line: readonly Point[], width: number): void {
  const tip = line[line.length - 1];
  let i = line.length - 2;
  // Points right behind the tip would turn it at random.
  while (i > 0 && Math.hypot(tip.x - line[i].x, tip.y - line[i].y) < width) i--;
  const heading = Math.atan2(tip.y - line[i].y, tip.x - line[i].x);
  const along = { x: Math.cos(heading) * width, y: Math.sin(heading) * width };
  const corner = (forward: number, aside: number) =>
    [tip.x + forward * along.x - aside * along.y, tip.y + forward * along.y + aside * along.x] as const;
  context.beginPath();
  context.moveTo(...corner(0.5, 0));
  context.lineTo(...corner(-1.27, 1.25));
  context.lineTo(...corner(-1.27, -1.25));
  context.closePath();
  context.fill();
}
