import { iconButton } from '../../page/iconButton';
import { iconify, iconPlace } from '../../page/icons';
import { newElement } from '../../page/newElement';
import type { Point } from '../../records/battleTypes';

const SIDE = 256;
const CLOSEST = 4;

export interface CropSquare extends Point {
  size: number;
}

/** The part of a picture that is cut out around a point; it never leaves the picture. */
export function cropRect(width: number, height: number, zoom: number, x: number, y: number): CropSquare {
  const size = Math.min(width, height) / clamp(zoom, 1, CLOSEST);
  return {
    x: clamp(x - size / 2, 0, width - size),
    y: clamp(y - size / 2, 0, height - size),
    size,
  };
}

/** Lets the player choose the part of the picture. `apply` gets it drawn; no canvas means that he gave up. */
export function cropPanel(
  picture: HTMLImageElement,
  apply: (canvas: HTMLCanvasElement | null) => void,
): HTMLElement {
  const { naturalWidth: width, naturalHeight: height } = picture;
  const canvas = newElement('canvas', { width: SIDE, height: SIDE });
  canvas.setAttribute('aria-label', '裁切区域');
  // Where pointer events are made up from touches, the style is not looked at.
  canvas.setAttribute('touch-action', 'none');
  const zoom = newElement('input', { type: 'range', min: '1', max: String(CLOSEST), step: '0.01' });
  zoom.setAttribute('aria-label', '图片缩放');
  const center: Point = { x: 0, y: 0 };

  const draw = () => {
    const { x, y, size } = cropRect(width, height, zoom.valueAsNumber, center.x, center.y);
    center.x = x + size / 2;
    center.y = y + size / 2;
    drawOnWhite(canvas, picture, x, y, size);
  };
  const reset = () => {
    Object.assign(center, { x: width / 2, y: height / 2 });
    zoom.value = '1';
    draw();
  };
  zoom.addEventListener('input', draw);
  followDrag(canvas, (dx, dy) => {
    const { size } = cropRect(width, height, zoom.valueAsNumber, center.x, center.y);
    center.x -= dx * size;
    center.y -= dy * size;
    draw();
  });
  reset();

  const panel = newElement(
    'div',
    { className: 'icon-crop' },
    canvas,
    newElement('div', {}, iconPlace('zoom-out'), zoom, iconPlace('zoom-in')),
    newElement(
      'div',
      {},
      iconButton({ icon: 'rotate-ccw', title: '重置裁切', press: reset }),
      iconButton({ icon: 'x', title: '取消裁切', press: () => apply(null) }),
      iconButton({ icon: 'check', title: '应用裁切', press: () => apply(canvas) }),
    ),
  );
  iconify(panel);
  return panel;
}

/** Fills the canvas with a square of the picture. What is transparent becomes white. */
export function drawOnWhite(
  canvas: HTMLCanvasElement,
  picture: CanvasImageSource,
  x: number,
  y: number,
  size: number,
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, x, y, size, size, 0, 0, canvas.width, canvas.height);
}

/** One pointer at a time. `move` gets shares of the canvas's width on the screen. */
function followDrag(canvas: HTMLCanvasElement, move: (dx: number, dy: number) => void): void {
  let drag: { pointer: number; width: number; at: Point } | null = null;
  canvas.addEventListener('pointerdown', ({ pointerId, button, clientX, clientY }) => {
    if (drag || button !== 0) return;
    drag = {
      pointer: pointerId,
      width: canvas.getBoundingClientRect().width,
      at: { x: clientX, y: clientY },
    };
    canvas.setPointerCapture(pointerId);
  });
  canvas.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
    if (drag?.pointer !== pointerId) return;
    const { width, at } = drag;
    move((clientX - at.x) / width, (clientY - at.y) / width);
    drag.at = { x: clientX, y: clientY };
  });
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    canvas.addEventListener(type, ({ pointerId }) => {
      if (drag?.pointer !== pointerId) return;
      drag = null;
      if (canvas.hasPointerCapture(pointerId)) canvas.releasePointerCapture(pointerId);
    });
  }
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}
