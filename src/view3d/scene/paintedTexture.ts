/*
 * Lets a callback draw on a new canvas of the given pixel size and wraps it as an sRGB texture,
 * which stays blank without a 2D context.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';

export function paintedTexture(
  width: number,
  height: number,
  paint: (context: CanvasRenderingContext2D) => void,
): CanvasTexture<HTMLCanvasElement> {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (context) paint(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
