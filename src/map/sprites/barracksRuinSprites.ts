import { fillOval, fillPolygon, paintSpot, paintSprite, strokeLine } from './spriteCanvas';

const SIZE = 200;
/** x, y, width, height and tilt of the pieces of wall and roof, from the back to the front. */
const SLABS: readonly (readonly number[])[] = [
  [52, 92, 34, 9, -0.3],
  [118, 88, 30, 8, 0.25],
  [84, 97, 40, 10, 0.12],
  [134, 104, 24, 9, -0.45],
  [44, 109, 26, 9, 0.4],
  [104, 112, 32, 9, -0.16],
  [72, 117, 22, 8, 0.3],
];
const STONE = ['#b9b5a4', '#8f8c7f', '#a5a192'];
const CHAR = '#3b3b36';

/** What is left of a barracks that was shot to pieces, in the frame of the standing one. */
export function paintBarracksRuin(teamColor: string): HTMLCanvasElement {
  return paintSprite(SIZE, SIZE, 1, (context) => {
    context.translate(-SIZE / 2, -SIZE / 2);
    const soot = paintSpot(SIZE, 0.3, [
      [0, 'rgba(20, 19, 17, 0.82)'],
      [0.6, 'rgba(20, 19, 17, 0.4)'],
      [1, 'rgba(20, 19, 17, 0)'],
    ]);
    context.drawImage(soot, 0, 42, 184, 122);
    // The floor, and the stumps of the walls around it.
    fillPolygon(context, CHAR, [25, 127, 39, 84, 159, 84, 145, 127]);
    fillPolygon(context, '#77766b', [39, 84, 39, 70, 52, 66, 60, 78, 78, 74, 92, 84]);
    fillPolygon(context, '#77766b', [118, 84, 128, 72, 146, 76, 159, 62, 159, 117, 145, 127, 152, 92]);
    SLABS.forEach((slab, i) => {
      layDown(context, slab, STONE[i % STONE.length]);
    });
    fillPolygon(context, '#cfcdbd', [25, 127, 25, 98, 36, 104, 44, 116, 60, 112, 70, 127]);
    fillPolygon(context, '#cfcdbd', [98, 127, 108, 117, 124, 120, 133, 106, 145, 101, 145, 127]);
    fillPolygon(context, teamColor, [25, 106, 25, 100, 35, 106, 38, 110]);
    // The flag lies before the door.
    strokeLine(context, '#d5d8ce', 1.8, [92, 141, 160, 128]);
    fillPolygon(context, teamColor, [136, 133, 160, 128, 166, 140, 143, 146]);
    for (const [x, y] of [
      [64, 103],
      [97, 107],
      [122, 98],
    ]) {
      fillOval(context, 'rgba(236, 130, 52, 0.55)', x, y, 7, 4);
      fillOval(context, '#ffd27a', x, y + 0.5, 3, 1.7);
    }
  });
}

function layDown(context: CanvasRenderingContext2D, slab: readonly number[], color: string): void {
  const [x, y, width, height, tilt] = slab;
  context.save();
  context.translate(x, y);
  context.rotate(tilt);
  context.fillStyle = 'rgba(15, 15, 13, 0.5)';
  context.fillRect(-width / 2 + 2, -height / 2 + 3, width, height);
  context.fillStyle = color;
  context.fillRect(-width / 2, -height / 2, width, height);
  context.restore();
}
