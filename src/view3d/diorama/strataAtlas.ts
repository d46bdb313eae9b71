import { paintFeatures } from './strataFeatures';
import { HEIGHT, layStrata, WIDTH } from './strataPixels';

/** The ground cut open, as a picture and as a map of heights in grey. Its left edge follows its right one. */
export interface StrataAtlas {
  color: HTMLCanvasElement;
  relief: HTMLCanvasElement;
}

let atlas: StrataAtlas | null = null;

export function bake(): StrataAtlas {
  atlas ??= paintAtlas();
  return atlas;
}

function paintAtlas(): StrataAtlas {
  const color = createCanvas();
  const relief = createCanvas();
  // Its pixels are read once more below, so they stay out of the graphics card.
  const context = color.getContext('2d', { willReadFrequently: true });
  if (!context) return { color, relief };
  const ground = context.createImageData(WIDTH, HEIGHT);
  layStrata(ground.data);
  context.putImageData(ground, 0, 0);
  paintFeatures(context);
  const image = context.getImageData(0, 0, WIDTH, HEIGHT);
  raiseRelief(image.data);
  relief.getContext('2d')?.putImageData(image, 0, 0);
  return { color, relief };
}

function createCanvas(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  return canvas;
}

/** What is light stands out. */
function raiseRelief(pixels: Uint8ClampedArray): void {
  for (let at = 0; at < pixels.length; at += 4) {
    const light = 0.3 * pixels[at] + 0.5 * pixels[at + 1] + 0.2 * pixels[at + 2];
    const grey = Math.min(235, Math.max(20, 1.5 * (light - 90) + 110));
    pixels[at] = grey;
    pixels[at + 1] = grey;
    pixels[at + 2] = grey;
  }
}
