/*
 * Paints a burnt-out vehicle seen from above and keeps one canvas for each kind, so later calls
 * get the same canvas and must not draw on it. The picture is laid down from the ground up: soot,
 * tracks, hull, a loose plate, then a turret for a tank or a dark opening for the rest, and cracks
 * over it all.
 */
import type { WreckKind } from '../../view/wreckKind';
import { fillOval, fillPolygon, paintSprite, strokeLine } from './spriteCanvas';
import { WRECK_SIZE } from './wreckSprites';

/**
 * Not among the caches that clearSprites empties.
 */
const painted = new Map<WreckKind, HTMLCanvasElement>();

/** A burnt-out vehicle from above, as the detailed models show it; painted when the first of its class lies there. */
export function detailedWreckSprite(kind: WreckKind): HTMLCanvasElement {
  let sprite = painted.get(kind);
  if (!sprite) {
    sprite = paintSprite(WRECK_SIZE.width, WRECK_SIZE.height, 2, (context) => paint(context, kind));
    painted.set(kind, sprite);
  }
  return sprite;
}

function paint(context: CanvasRenderingContext2D, kind: WreckKind): void {
  const ground = context.createRadialGradient(0, 0, 8, 0, 0, 27);
  ground.addColorStop(0, 'rgba(12, 12, 11, 0.62)');
  ground.addColorStop(1, 'rgba(12, 12, 11, 0)');
  fillOval(context, ground, 0, 1, 30, 21);

  for (const y of [-10, 10]) {
    context.fillStyle = '#171817';
    context.fillRect(-17, y - 2.6, 33, 5.2);
    for (let x = -16; x < 16; x += 2.4) strokeLine(context, '#45433e', 0.7, [x, y - 2.2, x, y + 2.2]);
  }
  const burnt = context.createLinearGradient(-16, -9, 16, 9);
  burnt.addColorStop(0, '#5a5449');
  burnt.addColorStop(0.5, '#39362f');
  burnt.addColorStop(1, '#211f1c');
  fillPolygon(context, burnt, [-17, -8, 10, -8.5, 17, -5, 17, 5, 10, 8.5, -17, 8]);
  context.strokeStyle = '#0d0d0c';
  context.lineWidth = 0.8;
  // Outlines the hull: its path is still the current one after the fill. Any other shape drawn in
  // between would be outlined instead.
  context.stroke();
  // A loose plate behind the hull.
  fillPolygon(context, '#4d473e', [-27, -6, -21, -8, -19, -2, -25, 0]);
  strokeLine(context, '#7b7263', 0.7, [-27, -6, -21, -8]);

  if (kind === 'tank') turret(context, burnt);
  else fillPolygon(context, '#2a2723', [-12, -6, 7, -6, 9, 0, 7, 6, -12, 6]);
  for (const x of [-11, -6, -1, 4, 9]) {
    strokeLine(context, '#060606', 1.5, [x, -7, x + 1.6, -3, x - 1.2, 1, x + 1.4, 6.5]);
  }
}

function turret(context: CanvasRenderingContext2D, burnt: CanvasGradient): void {
  context.fillStyle = '#191817';
  context.fillRect(4, -1.4, 16, 2.8);
  strokeLine(context, '#6b6558', 0.7, [5, -1, 20, -1]);
  fillPolygon(context, burnt, [-8, -5.5, 3, -5.5, 7, -2.5, 7, 2.5, 3, 5.5, -8, 5.5]);
  // Takes the colour and width that the barrel's line of light left behind, so the turret's edge
  // is lighter than the hull's.
  context.stroke();
  fillOval(context, '#0a0a09', -2, -1, 2.7, 2.4);
}
