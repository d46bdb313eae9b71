/** Old engines refuse a canvas colour with alpha digits; they take its functional form. */
export function canvasColor<Value>(value: Value): Value | string {
  if (typeof value !== 'string' || !/^#(?:[\da-f]{4}|[\da-f]{8})$/i.test(value)) return value;
  const digits = value.length === 5 ? value.replace(/[\da-f]/gi, '$&$&') : value;
  const channel = (at: number): number => Number.parseInt(digits.slice(at, at + 2), 16);
  return `rgba(${channel(1)},${channel(3)},${channel(5)},${channel(7) / 255})`;
}

/** Adds a rounded rectangle to the path. Old engines have no operation for it. */
export function roundRect(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
): void {
  if (typeof context.roundRect === 'function') {
    context.roundRect(x, y, width, height, radius);
    return;
  }
  const right = x + width;
  const bottom = y + height;
  const r = Math.min(Math.max(0, radius), Math.abs(width) / 2, Math.abs(height) / 2);
  context.moveTo(x + r, y);
  context.lineTo(right - r, y);
  context.arcTo(right, y, right, y + r, r);
  context.lineTo(right, bottom - r);
  context.arcTo(right, bottom, right - r, bottom, r);
  context.lineTo(x + r, bottom);
  context.arcTo(x, bottom, x, bottom - r, r);
  context.lineTo(x, y + r);
  context.arcTo(x, y, x + r, y, r);
  context.closePath();
}
