/*
 * Paints a square of grey felt pixel by pixel, a soft weave with fine grain, and returns it as a
 * texture that repeats 20 times one way and 10 times the other. Without a 2d context nothing is
 * painted, but a texture is still returned.
 */
import { CanvasTexture, RepeatWrapping } from 'three';
import { sineNoise } from '../../rules/battlefield/sineNoise';

const SIZE = 512;
/** The pattern closes one pixel before the edge, so that the first column follows the last. */
const PERIOD = SIZE - 1;

/** Grey felt to lay under things. */
export function felt(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = SIZE;
  canvas.height = SIZE;
  const context = canvas.getContext('2d');
  const image = context?.createImageData(SIZE, SIZE);
  if (image) {
    paintFelt(image.data);
    context?.putImageData(image, 0, 0);
  }
  const texture = new CanvasTexture(canvas);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.repeat.set(20, 10);
  texture.anisotropy = 4;
  return texture;
}

function paintFelt(pixels: Uint8ClampedArray): void {
  // Whole waves, 3 and 5 to a period, make the ends meet: i = 511 gives turn 0 again, like i = 0.
  const weave = Array.from({ length: SIZE }, (_, i) => {
    const turn = (2 * Math.PI * (i % PERIOD)) / PERIOD;
    return 4 * Math.sin(3 * turn) + 3 * Math.cos(5 * turn);
  });
  for (let y = 0, at = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++, at += 4) {
      const grain = 14 * sineNoise((y % PERIOD) * PERIOD + (x % PERIOD) + 1) - 7;
      const grey = Math.round(141 + weave[x] + weave[y] + grain);
      pixels.fill(grey, at, at + 3);
      pixels[at + 3] = 255;
    }
  }
}
