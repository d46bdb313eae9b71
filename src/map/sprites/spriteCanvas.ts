/** Sprites hold two canvas pixels for each world unit. */
export const SPRITE_SCALE = 2;

/** Paints a sprite once; the origin lies in its middle, and one unit is `scale` pixels. */
export function paintSprite(
  width: number,
  height: number,
  scale: number,
  paint: (context: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (context) {
    context.translate(width / 2, height / 2);
    context.scale(scale, scale);
    paint(context);
  }
  return canvas;
}

/** Paints a round spot, full up to `inner` of its radius. `stops` are the colours from there to its edge. */
export function paintSpot(
  size: number,
  inner: number,
  stops: readonly (readonly [at: number, color: string])[],
): HTMLCanvasElement {
  const radius = size / 2;
  return paintSprite(size, size, 1, (context) => {
    const edge = context.createRadialGradient(0, 0, inner * radius, 0, 0, radius);
    for (const [at, color] of stops) edge.addColorStop(at, color);
    context.fillStyle = edge;
    context.fillRect(-radius, -radius, size, size);
  });
}

/** A closed shape through x, y, x, y, … */
function tracePolygon(context: CanvasRenderingContext2D, corners: readonly number[]): void {
  context.beginPath();
  for (let i = 0; i < corners.length; i += 2) context.lineTo(corners[i], corners[i + 1]);
  context.closePath();
}

export function fillPolygon(
  context: CanvasRenderingContext2D,
  color: string | CanvasGradient,
  corners: readonly number[],
): void {
  context.fillStyle = color;
  tracePolygon(context, corners);
  context.fill();
}

export function fillOval(
  context: CanvasRenderingContext2D,
  color: string | CanvasGradient,
  x: number,
  y: number,
  rx: number,
  ry = rx,
): void {
  context.fillStyle = color;
  context.beginPath();
  context.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  context.fill();
}

export function strokeLine(
  context: CanvasRenderingContext2D,
  color: string,
  width: number,
  points: readonly number[],
): void {
  context.strokeStyle = color;
  context.lineWidth = width;
  context.beginPath();
  for (let i = 0; i < points.length; i += 2) context.lineTo(points[i], points[i + 1]);
  context.stroke();
}
