import { canvasColor } from '../../page/canvasTools';

/** Where an engine refuses colours with alpha digits, it gets each in the form that it takes. */
export function mendCanvasColors(): void {
  if (!window.CanvasRenderingContext2D || !window.CanvasGradient || takesAlphaDigits()) return;
  const { addColorStop } = CanvasGradient.prototype;
  CanvasGradient.prototype.addColorStop = function (offset, color) {
    addColorStop.call(this, offset, canvasColor(color));
  };
  ['fillStyle', 'strokeStyle', 'shadowColor'].forEach(translateWrites);
}

function takesAlphaDigits(): boolean {
  try {
    document
      .createElement('canvas')
      .getContext('2d')
      ?.createLinearGradient(0, 0, 1, 1)
      .addColorStop(0, '#00000000');
    return true;
  } catch {
    return false;
  }
}

function translateWrites(name: string): void {
  const { prototype } = CanvasRenderingContext2D;
  const property = Object.getOwnPropertyDescriptor(prototype, name);
  // The oldest engines keep these where no script can change them.
  if (!property?.set || !property.configurable) return;
  const { set } = property;
  Object.defineProperty(prototype, name, {
    ...property,
    set(value) {
      set.call(this, canvasColor(value));
    },
  });
}
