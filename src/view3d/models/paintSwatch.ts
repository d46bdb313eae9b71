/*
 * Paints a 64 pixel square with the first colour and scatters up to 24 marks of the look's pattern
 * over it; `solid` gets none.
 */
import { blotchColor, paintBar, snapped, squareCanvas } from './atlasPainter';
import type { Appearance } from './modelTypes';

/** The small tile that covers a painted figure of plain boxes. */
export function paintSwatch({ paint, pattern }: Appearance): HTMLCanvasElement {
  const size = 64;
  const context = squareCanvas(size);
  context.fillStyle = paint[0];
  context.fillRect(0, 0, size, size);
  for (let mark = 0; mark < 24 && pattern !== 'solid'; mark++) {
    context.fillStyle = blotchColor(paint, mark);
    // Both factors are odd, so neither coordinate repeats within the 24 marks: mark 3 lands at
    // (23, 1).
    const x = (29 * mark) % size;
    const y = (43 * mark) % size;
    if (pattern === 'digital') context.fillRect(snapped(x, 8), snapped(y, 8), 16, 8);
    else if (pattern === 'stripe') paintBar(context, x, y, 128, 4);
    else {
      context.beginPath();
      context.ellipse(x, y, 10, 4, mark, 0, 2 * Math.PI);
      context.fill();
    }
  }
  return context.canvas;
}
