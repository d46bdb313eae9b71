import type { WebGLRenderer } from 'three';
import type { DeviceProfile } from '../../page/handles/deviceProfile';
import { renderOptions } from '../../page/renderOptions';
import type { ViewRect } from '../../view/camera/cameraTypes';
import type { Scene } from './scene';

/**
 * Fits the drawing to the canvas, and answers whether there is anything to draw on. The page has just written styles,
 * so each look at the canvas makes the browser lay it out again: it is measured only when the view has another size.
 */
export function fitDrawing(scene: Scene, renderer: WebGLRenderer): boolean {
  const { canvas, camera, fittedRect } = scene;
  if (canvas.hidden) return false;
  let { w, h } = scene;
  if (!fittedRect || !isSame(fittedRect, camera.rect)) {
    w = canvas.clientWidth;
    h = canvas.clientHeight;
    if (w === 0 || h === 0) return false;
    scene.fittedRect = { ...camera.rect };
  }
  const highResolution = renderOptions().highResolution === true;
  const ratio =
    pixelRatio(w, h, highResolution, globalThis.devicePixelRatio || 1, globalThis.OrvaneRiVoMobile) *
    scene.resolutionScale;
  if (w !== scene.w || h !== scene.h || Math.abs(ratio - renderer.getPixelRatio()) > 0.01) {
    scene.w = w;
    scene.h = h;
    renderer.setDrawingBufferSize(w, h, ratio);
    const width = Math.round(w * ratio);
    const height = Math.round(h * ratio);
    scene.target?.setSize(width, height);
    scene.postMaterial.uniforms.size.value.set(width, height);
  }
  return true;
}

/** Pixels drawn for a page pixel. A desktop never draws more than one, a phone not more than it can bear. */
export function pixelRatio(
  w: number,
  h: number,
  highResolution: boolean,
  deviceRatio: number,
  phone: Pick<DeviceProfile, 'enabled' | 'pixelRatio'> | undefined,
): number {
  if (!phone?.enabled) return Math.min(deviceRatio, 1);
  const limit = highResolution
    ? Math.min(2, 1920 / Math.max(w, h), 1080 / Math.min(w, h))
    : Math.min(1, 1280 / w, 720 / h);
  return Math.min(deviceRatio, limit, phone.pixelRatio);
}

function isSame(a: ViewRect, b: ViewRect): boolean {
  return a.x === b.x && a.y === b.y && a.w === b.w && a.h === b.h;
}
