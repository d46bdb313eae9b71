import type { Terrain } from '../../rules/battlefield/terrainModule';

/** Samples across the battlefield; the shading is smooth, so a coarse one is enough. */
const COLUMNS = 384;
/** How steep the model looks: the ground itself is nearly flat. */
const EXAGGERATION = 2.6;
/** Toward the light, which falls in from the upper left. */
const LIGHT = { x: -0.5, y: -0.55, z: 0.67 };

let relief: { light: HTMLCanvasElement; shade: HTMLCanvasElement } | null = null;

/**
 * Lays light and shade over the picture of the ground, so that the flat map too looks like a model. The 3D view has a
 * sun of its own and takes the picture without.
 */
export function shadeRelief(
  context: CanvasRenderingContext2D,
  ground: CanvasImageSource,
  terrain: Terrain,
): void {
  relief ??= paintRelief(terrain);
  const { width, height } = context.canvas;
  context.save();
  context.imageSmoothingQuality = 'high';
  // Both ways of mixing keep the colours of the theme: a plain veil would look like fog.
  context.globalCompositeOperation = 'multiply';
  context.drawImage(relief.shade, 0, 0, width, height);
  context.globalCompositeOperation = 'soft-light';
  context.drawImage(relief.light, 0, 0, width, height);
  // Nothing may be left outside the battlefield.
  context.globalCompositeOperation = 'destination-in';
  context.drawImage(ground, 0, 0);
  context.restore();
}

function paintRelief({ WIDTH, HEIGHT, heightAt }: Terrain): NonNullable<typeof relief> {
  const rows = Math.round((COLUMNS * HEIGHT) / WIDTH);
  const light = new ImageData(COLUMNS, rows);
  const shade = new ImageData(COLUMNS, rows);
  const step = WIDTH / COLUMNS;
  const slope = EXAGGERATION / (2 * step);
  for (let row = 0, at = 0; row < rows; row++) {
    for (let column = 0; column < COLUMNS; column++, at += 4) {
      const x = (column + 0.5) * step;
      const y = (row + 0.5) * step;
      const dx = (heightAt(x + step, y) - heightAt(x - step, y)) * slope;
      const dy = (heightAt(x, y + step) - heightAt(x, y - step)) * slope;
      const turned = (LIGHT.z - LIGHT.x * dx - LIGHT.y * dy) / Math.sqrt(1 + dx * dx + dy * dy) - LIGHT.z;
      light.data.set([255, 251, 232, Math.max(0, turned * 420)], at);
      shade.data.set([112, 112, 156, Math.max(0, turned * -340)], at);
    }
  }
  return { light: canvasOf(light), shade: canvasOf(shade) };
}

function canvasOf(image: ImageData): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = image.width;
  canvas.height = image.height;
  canvas.getContext('2d')?.putImageData(image, 0, 0);
  return canvas;
}
