import type { BattlePage } from '../../page/pageState';

const SIZE = 64;

const painted = new Map<string, HTMLCanvasElement>();

/** A ball of fire or smoke seen from above: full in the middle, without a hard edge. `color` as in "#ffaa33". */
export function softDisc(
  { ctx, sceneArt }: BattlePage,
  color: string,
  x: number,
  y: number,
  radius: number,
): void {
  let disc = painted.get(color);
  if (!disc) {
    disc = paint(color, sceneArt.color);
    painted.set(color, disc);
  }
  ctx.drawImage(disc, x - radius, y - radius, 2 * radius, 2 * radius);
}

function paint(color: string, written: (color: string) => string): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = SIZE;
  canvas.height = SIZE;
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  const middle = SIZE / 2;
  const edge = context.createRadialGradient(middle, middle, 0, middle, middle, middle);
  edge.addColorStop(0, color);
  edge.addColorStop(0.6, written(`${color}f0`));
  edge.addColorStop(0.85, written(`${color}90`));
  edge.addColorStop(1, written(`${color}00`));
  context.fillStyle = edge;
  context.fillRect(0, 0, SIZE, SIZE);
  return canvas;
}
