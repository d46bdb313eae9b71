import type { CanvasTexture, Texture } from 'three';
import { roundRect } from '../../page/canvasTools';
import { paintedTexture } from '../scene/paintedTexture';

/** Without an edge: a hard one would be a black plate. */
export function shadowTexture(): Texture {
  return paintedTexture(32, 32, (context) => {
    context.translate(16, 16);
    context.scale(1, 0.8);
    const shade = context.createRadialGradient(0, 0, 0, 0, 0, 15);
    shade.addColorStop(0.5, 'rgba(24, 24, 24, 0.6)');
    shade.addColorStop(1, 'rgba(24, 24, 24, 0)');
    context.fillStyle = shade;
    context.fillRect(-16, -20, 32, 40);
  });
}

/** A round that glows in the middle and thins out at both ends. */
export function tracerTexture(): Texture {
  return paintedTexture(128, 32, (context) => {
    const glow = context.createLinearGradient(0, 0, 128, 0);
    glow.addColorStop(0, 'rgba(255, 255, 255, 0.6)');
    glow.addColorStop(0.22, '#ffffff');
    glow.addColorStop(0.78, '#ffffff');
    glow.addColorStop(1, 'rgba(255, 255, 255, 0.6)');
    context.fillStyle = glow;
    context.beginPath();
    roundRect(context, 1, 5.5, 126, 21, 10.5);
    context.fill();
  });
}

/** A ragged tongue of fire. */
export function muzzleTexture(): Texture {
  return paintedTexture(128, 64, (context) => {
    context.translate(64, 32);
    context.scale(1.8, 1);
    context.beginPath();
    for (let i = 0; i < 32; i++) {
      const angle = (i * Math.PI) / 16;
      const reach = 27 + 3 * Math.sin(2.3 * i);
      context.lineTo(Math.cos(angle) * reach, Math.sin(angle) * reach);
    }
    context.closePath();
    context.clip();
    const glow = context.createRadialGradient(0, 0, 0, 0, 0, 30);
    glow.addColorStop(0, '#ffffff');
    glow.addColorStop(0.25, 'rgba(255, 255, 255, 0.937)');
    glow.addColorStop(0.62, 'rgba(255, 255, 255, 0.376)');
    glow.addColorStop(1, 'rgba(255, 255, 255, 0)');
    context.fillStyle = glow;
    context.fillRect(-36, -32, 72, 64);
  });
}

/** How full the disc of a plate is: from near a full one would outshine the miniature on it, from afar it is all one sees. */
const PLATES = [
  { size: 64, fill: 0 },
  { size: 32, fill: 0.2 },
  { size: 16, fill: 0.5 },
  { size: 8, fill: 0.9 },
  { size: 4, fill: 1 },
  { size: 2, fill: 1 },
  { size: 1, fill: 1 },
];

/** A disc with a strong rim that gets full where it is drawn small. */
export function plateTexture(): Texture {
  const plates = PLATES.map(({ size, fill }) => plate(size, fill));
  const [texture] = plates;
  texture.mipmaps = plates.map(({ image }) => image);
  return texture;
}

function plate(size: number, fill: number): CanvasTexture<HTMLCanvasElement> {
  return paintedTexture(size, size, (context) => {
    const middle = size / 2;
    const disc = context.createRadialGradient(middle, middle, 0, middle, middle, middle);
    const white = (share: number) => `rgba(255, 255, 255, ${share + (0.95 - share) * fill})`;
    disc.addColorStop(0, white(0.22));
    disc.addColorStop(0.76, white(0.34));
    disc.addColorStop(0.82, white(0.8));
    disc.addColorStop(0.92, white(0.8));
    disc.addColorStop(1, size > 2 ? 'rgba(255, 255, 255, 0)' : white(0.8));
    context.fillStyle = disc;
    context.fillRect(0, 0, size, size);
  });
}
