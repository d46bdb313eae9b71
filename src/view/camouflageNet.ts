/*
 * Paints a square of coloured scraps under a diagonal mesh on the first request and keeps it.
 * Later requests get the same canvas, so whatever one user draws on it shows for all.
 */
import { sineNoise } from '../rules/battlefield/sineNoise';

const SIZE = 96;
const CLOTH = ['#596957', '#76816a', '#424f48', '#92977c'];

let net: HTMLCanvasElement | null = null;

/** The one net that hangs over all barracks and laboratories; where it is transparent it has holes. */
export function camouflageCanvas(): HTMLCanvasElement {
  net ??= paintNet();
  return net;
}

function paintNet(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = SIZE;
  canvas.height = SIZE;
  const context = canvas.getContext('2d');
  // The blank canvas is kept as well, so painting is not tried again.
  if (!context) return canvas;
  for (let i = 0; i < 84; i++) {
    const x = SIZE * sineNoise(3 * i);
    const y = SIZE * sineNoise(3 * i + 1);
    context.fillStyle = CLOTH[i % CLOTH.length];
    context.beginPath();
    context.moveTo(x, y);
    context.lineTo(x + 8 + 14 * sineNoise(i + 53), y + 3);
    context.lineTo(x + 15, y + 11);
    context.lineTo(x - 3, y + 8);
    context.fill();
  }
  context.strokeStyle = '#a0ab8d';
  context.lineWidth = 0.8;
  context.beginPath();
  // Starting a full width to the left brings falling lines into the lower left corner: the one
  // from x = -84 ends at (12, 96).
  for (let x = -SIZE; x <= 180; x += 12) {
    context.moveTo(x, 0);
    context.lineTo(x + SIZE, SIZE);
    context.moveTo(x + SIZE, 0);
    context.lineTo(x, SIZE);
  }
  context.stroke();
  return canvas;
}
