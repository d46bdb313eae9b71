import type { PersonalPaint } from '../../records/battleTypes';
import { patternIndex } from '../../rules/loadout/paintPattern';
import { channelsOf } from './paintColors';

/** What a canvas shows of the pattern, whatever its size. */
const WINDOW_WIDTH = 80;
const WINDOW_HEIGHT = 40;

type PaintSurface = Pick<HTMLCanvasElement, 'width' | 'height'> & {
  getContext(kind: '2d'): Pick<CanvasRenderingContext2D, 'createImageData' | 'putImageData'> | null;
};

/** Covers the whole canvas with a paint's pattern. */
export function drawPaint(
  canvas: PaintSurface,
  { colors, pattern }: Pick<PersonalPaint, 'colors' | 'pattern'>,
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const { width, height } = canvas;
  const image = context.createImageData(width, height);
  const pixels = new Uint32Array(image.data.buffer);
  const packed = colors.map(pack);
  for (let y = 0, i = 0; y < height; y += 1) {
    const patternY = (y * WINDOW_HEIGHT) / height;
    for (let x = 0; x < width; x += 1, i += 1) {
      pixels[i] = packed[patternIndex(pattern, (x * WINDOW_WIDTH) / width, patternY)];
    }
  }
  context.putImageData(image, 0, 0);
}

/** A whole pixel at once, opaque, in the byte order of this device. */
function pack(color: string): number {
  return new Uint32Array(new Uint8Array([...channelsOf(color), 255]).buffer)[0];
}
