/*
 * Turns the markup of the flat map into a picture and puts it on the ground's material.
 * `refreshTexture` decides whether an attempt is due and numbers it, `decode` waits for the image,
 * and `paint` swaps the texture. The number in `textureRevision` ties them together: raising it
 * makes a decode that is still running worthless.
 */
import { SRGBColorSpace, Texture } from 'three';
import { terrainMarkup } from '../../view/terrainMarkup';
import type { Scene } from './scene';
import { preparePrograms } from './warmUp';

/** Page ms between two attempts that nobody forces. */
const RETRY = 900;

/** Paints the drawn map on the ground. Unforced, it only sees to a ground that has no picture yet. */
export function refreshTexture(scene: Scene, force: boolean): void {
  if (scene.suspended) {
    // Keeps a force for later; an unforced call leaves no trace.
    scene.pendingTextureForce ||= force;
    return;
  }
  if (!scene.ready || (scene.loading && !force)) return;
  const now = performance.now();
  // After an attempt at 1000 ms, an unforced call at 1500 returns here and one at 1900 goes on.
  if (!force && (scene.ground.material.map || now - scene.lastTexture < RETRY)) return;
  scene.lastTexture = now;
  const markup = terrainMarkup(scene.svg, scene.T, true);
  if (markup === scene.lastMarkup) return;
  scene.lastMarkup = markup;
  scene.textureRevision++;
  scene.loading = true;
  void decode(scene, markup, scene.textureRevision);
}

/** Of several attempts only the newest one counts. */
async function decode(scene: Scene, markup: string, revision: number): Promise<void> {
  const image = await decodeImage(markup);
  // Leaves `loading` alone as well, for the flag now belongs to the newer attempt.
  if (revision !== scene.textureRevision) return;
  scene.loading = false;
  if (image) {
    scene.textureError = null;
    paint(scene, image);
    preparePrograms(scene);
  } else {
    scene.textureError = 'Map texture could not be decoded';
    // Otherwise the same map would count as already painted and would not be tried again.
    scene.lastMarkup = '';
  }
}

function decodeImage(markup: string): Promise<HTMLImageElement | null> {
  const url = URL.createObjectURL(new Blob([markup], { type: 'image/svg+xml' }));
  return new Promise((done) => {
    const image = new Image();
    const end = (result: HTMLImageElement | null) => {
      // The URL keeps the blob in memory until it is revoked, whether the image loads or fails.
      URL.revokeObjectURL(url);
      done(result);
    };
    image.onload = () => end(image);
    image.onerror = () => end(null);
    image.src = url;
  });
}

function paint({ ground: { material } }: Scene, image: HTMLImageElement): void {
  const texture = new Texture(image);
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  // The garbage collector does not free a texture on the graphics card; `dispose` does.
  material.map?.dispose();
  material.map = texture;
  // The material's colour multiplies the picture, so the bare ground's colour would tint it.
  material.color.set('#ffffff');
  material.needsUpdate = true;
}
