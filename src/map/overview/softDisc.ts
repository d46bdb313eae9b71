import { canvasColor } from '../../page/canvasTools';
import type { BattlePage } from '../../page/pageState';
import { paintSpot } from '../sprites/spriteCanvas';

const SIZE = 64;

const painted = new Map<string, HTMLCanvasElement>();

/** A ball of fire or smoke seen from above: full in the middle, without a hard edge. `color` as in "#ffaa33". */
export function softDisc({ ctx }: BattlePage, color: string, x: number, y: number, radius: number): void {
  let disc = painted.get(color);
  if (!disc) {
    disc = paint(color, canvasColor);
    painted.set(color, disc);
  }
  ctx.drawImage(disc, x - radius, y - radius, 2 * radius, 2 * radius);
}

function paint(color: string, written: (color: string) => string): HTMLCanvasElement {
  return paintSpot(SIZE, 0, [
    [0, color],
    [0.6, written(`${color}f0`)],
    [0.85, written(`${color}90`)],
    [1, written(`${color}00`)],
  ]);
}
