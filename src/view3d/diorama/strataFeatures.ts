import { seededRandom } from '../../rules/seededRandom';
import { grain, HEIGHT, rockWave, WIDTH } from './strataPixels';

type Chance = () => number;

/** Paints what lies in the ground over its layers: pebbles, roots, cracks and thin beds. */
export function paintFeatures(context: CanvasRenderingContext2D): void {
  const chance = seededRandom(40179);
  // One after the other: each kind draws on from where the last one stopped.
  paintPebbles(context, chance);
  paintRoots(context, chance);
  paintJoints(context, chance);
  paintBeds(context);
}

/** No feature reaches farther to a side. */
const REACH = 40;

/** What crosses an edge comes in again at the other: it is painted a second time, one picture further. */
function around(context: CanvasRenderingContext2D, x: number, paint: () => void): void {
  for (const shift of [-WIDTH, 0, WIDTH]) {
    if (x + shift < -REACH || x + shift > WIDTH + REACH) continue;
    context.save();
    context.translate(shift, 0);
    paint();
    context.restore();
  }
}

function paintPebbles(context: CanvasRenderingContext2D, chance: Chance): void {
  for (let i = 0; i < 620; i++) {
    const x = WIDTH * chance();
    const y = 110 + 130 * chance();
    const rx = 1.5 + 6 * chance();
    const ry = 1 + 3.5 * chance();
    const angle = Math.PI * chance();
    const stone = context.createLinearGradient(x - rx, y - ry, x + rx, y + ry);
    stone.addColorStop(0, '#c7c1a8');
    stone.addColorStop(0.5, '#939b8a');
    stone.addColorStop(1, '#646f67');
    around(context, x, () => {
      fillEllipse(context, x + 0.8, y + 1, rx + 1, ry + 0.8, angle, '#525b5370');
      fillEllipse(context, x, y, rx, ry, angle, stone);
    });
  }
}

function fillEllipse(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  rx: number,
  ry: number,
  angle: number,
  fill: string | CanvasGradient,
): void {
  context.fillStyle = fill;
  context.beginPath();
  context.ellipse(x, y, rx, ry, angle, 0, 2 * Math.PI);
  context.fill();
}

function paintRoots(context: CanvasRenderingContext2D, chance: Chance): void {
  context.strokeStyle = '#3b3c2dd0';
  for (let i = 0; i < 90; i++) {
    const x = WIDTH * chance();
    const top = 12 + 15 * chance();
    const length = 18 + 59 * chance();
    const drift = 24 * (chance() - 0.5);
    const depth = (part: number) => top + part * length;
    around(context, x, () => {
      context.lineWidth = 0.5 + 1.1 * grain(i, 7);
      context.beginPath();
      context.moveTo(x, top);
      context.bezierCurveTo(x + drift, depth(0.3), x - 0.6 * drift, depth(0.7), x + 0.4 * drift, depth(1));
      context.stroke();
      context.lineWidth = 0.55;
      context.beginPath();
      context.moveTo(x + 0.2 * drift, depth(0.45));
      context.quadraticCurveTo(x + 14, depth(0.6), x + 18, depth(0.8));
      context.stroke();
    });
  }
}

/** Cracks in the rock: a dark line with light on one side. */
function paintJoints(context: CanvasRenderingContext2D, chance: Chance): void {
  for (let i = 0; i < 115; i++) {
    const x = WIDTH * chance();
    const y = 215 + 265 * chance();
    const length = 14 + 50 * chance();
    const strokeJoint = (shift: number, color: string, width: number) => {
      context.strokeStyle = color;
      context.lineWidth = width;
      context.beginPath();
      for (let j = 0; j <= 5; j++) {
        context.lineTo(x + shift + 10 * (grain(i, j) - 0.5) + 1.7 * j, y + (j * length) / 5);
      }
      context.stroke();
    };
    around(context, x, () => {
      strokeJoint(1, '#e2dfc15c', 1.8);
      strokeJoint(0, '#424f4caa', 0.8);
    });
  }
}

/** Thin beds along the waves of the rock, light and dark in turn. */
function paintBeds(context: CanvasRenderingContext2D): void {
  context.lineWidth = 0.65;
  for (let bed = 208; bed < HEIGHT; bed += 18) {
    context.strokeStyle = bed % 36 === 28 ? '#d9d4b871' : '#4e605560';
    context.beginPath();
    for (let x = 0; x <= WIDTH; x += 4) context.lineTo(x, bed + rockWave(x));
    context.stroke();
  }
}
