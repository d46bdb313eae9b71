// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.

export function color(text: string): string {
  return text;
}

export function roundRect(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
): void {
  context.roundRect(x, y, width, height, radius);
}
