/*
 * Paints the barracks of both teams, standing and in ruins, as canvases of 200 by 200 pixels. The
 * standing one is built from back to front: shadow, roof and walls, the details of the front, the
 * flag, and then the sandbags, each covering part of what came before. The two teams differ just
 * in the colour passed down to the stripe and the flag. Each call paints anew; mapArt holds on to
 * the results.
 */
import type { PerTeam } from '../../records/battleTypes';
import { paintBarracksRuin } from './barracksRuinSprites';
import { fillOval, fillPolygon, paintSprite, strokeLine } from './spriteCanvas';

const SIZE = 200;
const TEAM_COLORS: PerTeam<string> = ['#628b99', '#ad6254'];
const WALL = '#cfcdbd';
const SIDE = '#8f9287';
const ROOF = '#b5b8aa';
const CORNICE = '#5b655e';
const GLASS = '#9fc0c4';
const SAND = '#c2b48c';

/** The barracks of both teams. They are drawn 180 high: the picture is squeezed a little. */
export function paintBaseBuildings(): PerTeam<HTMLCanvasElement> {
  return [paintBarracks(TEAM_COLORS[0]), paintBarracks(TEAM_COLORS[1])];
}

export function paintBaseRuins(): PerTeam<HTMLCanvasElement> {
  return [paintBarracksRuin(TEAM_COLORS[0]), paintBarracksRuin(TEAM_COLORS[1])];
}

function paintBarracks(teamColor: string): HTMLCanvasElement {
  return paintSprite(SIZE, SIZE, 1, (context) => {
    // paintSprite puts the origin in the middle. Moving it back lets all coordinates below count
    // from the upper left corner.
    context.translate(-SIZE / 2, -SIZE / 2);
    groundShadow(context);
    block(context, teamColor);
    front(context, teamColor);
    flag(context, teamColor);
    // Five bags, 21 wide and 27 apart, reach from x 26 to 155.
    for (let i = 0; i < 5; i++) sandbag(context, 26 + 27 * i, 140);
  });
}

function groundShadow(context: CanvasRenderingContext2D): void {
  // A radial gradient is round, so it is made for a circle of radius 1 and stretched by the scale
  // into an oval of 160 by 52 around 112, 144.
  const shade = context.createRadialGradient(0, 0, 0, 0, 0, 1);
  shade.addColorStop(0, 'rgba(20, 28, 24, 0.5)');
  shade.addColorStop(0.7, 'rgba(20, 28, 24, 0.32)');
  shade.addColorStop(1, 'rgba(20, 28, 24, 0)');
  context.save();
  context.translate(112, 144);
  context.scale(80, 26);
  fillOval(context, shade, 0, 0, 1);
  context.restore();
}

function block(context: CanvasRenderingContext2D, teamColor: string): void {
  // Roof and side share the same slant, 14 to the right and 10 up, so their edges meet at the
  // corners of the front wall.
  fillPolygon(context, ROOF, [25, 65, 39, 55, 159, 55, 145, 65]);
  fillPolygon(context, SIDE, [145, 65, 159, 55, 159, 117, 145, 127]);
  // Two lines of light along the roof's edge, and the team's stripe around the corner.
  strokeLine(context, '#dfe1d3', 1.4, [26, 64.4, 39.6, 55.6, 158, 55.6]);
  // Carries on the stripe of the front, which lies between y 89 and 95, and climbs along the
  // slanted side.
  fillPolygon(context, shaded(teamColor), [145, 89, 159, 79, 159, 85, 145, 95]);
  const wall = context.createLinearGradient(0, 65, 0, 127);
  wall.addColorStop(0, '#dcdacb');
  wall.addColorStop(1, WALL);
  context.fillStyle = wall;
  context.fillRect(25, 65, 120, 62);
  strokeLine(context, '#f3f1e4', 1.2, [145, 65, 145, 127]);
}

function front(context: CanvasRenderingContext2D, teamColor: string): void {
  context.fillStyle = CORNICE;
  context.fillRect(25, 65, 120, 14);
  context.fillStyle = '#77827a';
  context.fillRect(25, 65, 120, 2.5);
  context.fillStyle = teamColor;
  context.fillRect(27, 89, 116, 6);
  // The panes start at x 33, 51, 69, 87, 105 and 123. The door has to come after them, since it
  // covers the lower half of the fourth.
  for (let i = 0; i < 6; i++) pane(context, 33 + 18 * i, 99);
  context.fillStyle = '#384943';
  context.fillRect(78, 105, 22, 22);
  context.fillStyle = '#54675f';
  context.fillRect(80, 107, 8.5, 20);
  context.fillRect(89.5, 107, 8.5, 20);
}

function pane(context: CanvasRenderingContext2D, x: number, y: number): void {
  context.fillStyle = '#46534e';
  context.fillRect(x, y, 10, 12);
  context.fillStyle = GLASS;
  context.fillRect(x + 1.2, y + 1.2, 7.6, 9.6);
  fillPolygon(context, '#d4e6e6', [x + 1.2, y + 8, x + 6.5, y + 1.2, x + 8.8, y + 1.2, x + 1.2, y + 10.8]);
}

function flag(context: CanvasRenderingContext2D, teamColor: string): void {
  strokeLine(context, '#3f4a45', 4, [151, 98, 151, 28]);
  strokeLine(context, '#e8ebe2', 1.6, [150.4, 98, 150.4, 28]);
  context.fillStyle = teamColor;
  context.fillRect(152, 29, 26, 17);
  // Two folds of the cloth.
  context.fillStyle = 'rgba(255, 255, 255, 0.28)';
  context.fillRect(156, 29, 5, 17);
  context.fillStyle = 'rgba(0, 0, 0, 0.16)';
  context.fillRect(167, 29, 5, 17);
}

function sandbag(context: CanvasRenderingContext2D, x: number, y: number): void {
  fillOval(context, '#7f7454', x + 10.5, y + 5.4, 10.5, 4.6);
  fillOval(context, SAND, x + 10.5, y + 4.2, 10.5, 4.2);
  strokeLine(context, '#e0d5b2', 1, [x + 4, y + 2.6, x + 15, y + 2.2]);
}

/**
 * Needs the long form "#rrggbb", as it reads two digits for each channel. "#628b99" is 98, 139,
 * 153 and becomes rgb(71, 100, 110).
 */
function shaded(color: string): string {
  const channel = (at: number): number => Math.round(Number.parseInt(color.slice(at, at + 2), 16) * 0.72);
  return `rgb(${channel(1)}, ${channel(3)}, ${channel(5)})`;
}
