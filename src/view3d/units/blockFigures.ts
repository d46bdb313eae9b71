/*
 * Builds an actor from simple blocks around the shared pose in figure, which renderActor sets just
 * before. One branch by role and type lays out the shape, and the weapon comes last. Facing is
 * shared state too: faceBody, faceAim and turnPart act on the blocks placed after them, so the
 * order of calls within a shape matters.
 */
import { isMotor } from '../../battle/motion/movementKinds';
import type { Actor, BattleState } from '../../records/battleTypes';
import { noise } from '../../rules/formations/stableNoise';
import type { DrawnActor } from '../models/modelTypes';
import { faceAim, faceBody, figure, isWalking, shieldHeading, shieldStands, squat } from './figure';
import { beginBlocks, placeBlock } from './placeBlock';
import type { Units } from './units';
import { drawWeapon } from './weapons';
import { paintPart, part, sizePart, tiltPart, turnPart, writeToppledPart } from './writePart';

/** Radians a second. */
const ROTOR_SPEED = 30;

/** Draws an actor as a handful of plain boxes and balls. */
export function drawBlockFigure(units: Units, a: Actor, s: BattleState, near: boolean): void {
  const color = beginBlocks(units, a, s.elapsed, !near);
  faceBody();
  // The order matters: drawMachine has no case for a helicopter and would give it the legs of a
  // walker. The same holds for motors and robots, which must be caught before the soldier at the
  // end.
  if (a.modernRole && a.flying) drawRotorcraft(units, a, s.elapsed, color);
  else if (a.modernRole) drawMachine(units, a, color);
  else if (isMotor(a)) drawMotor(units, a, color);
  else if (a.type === 'robot') drawRobot(units, color);
  else if (a.flying || a.type === 'drone') drawDrone(units, color);
  else drawSoldier(units, a, s.elapsed, color);
  // The weapon adds parts of its own: a tank shows four details in the test, two of them tracks
  // and two from here.
  drawWeapon(units, a, s, near);
}

function drawMachine(units: Units, a: Actor, color: string): void {
  // Scales lifts as well as heights, so that a squatting machine sinks towards the ground instead
  // of floating above it.
  const flat = squat(a);
  switch (a.modernRole) {
    case 'ball':
      placeBlock(units, 'head', 0, 0, 6 * flat, 7, 7, 7 * flat, color);
      placeBlock(units, 'detail', 0, 0, 6 * flat, 3, 15, 5 * flat, '#313b3d');
      return;
    case 'shield':
      placeBlock(units, 'body', 0, 0, 4, 18, 16, 7, color);
      if (shieldStands(a)) drawShieldPlate(units, a);
      return;
    case 'crawler':
      placeBlock(units, 'body', 0, 0, 2.5, 16, 11, 4, color);
      placeBlock(units, 'detail', 0, -6, 2, 18, 3, 4, '#293632');
      placeBlock(units, 'detail', 0, 6, 2, 18, 3, 4, '#293632');
      return;
    case 'moto':
      placeBlock(units, 'body', 0, 0, 5, 16, 5, 5, color);
      placeBlock(units, 'head', -6, 0, 3, 3, 2, 3, '#24302a');
      placeBlock(units, 'head', 6, 0, 3, 3, 2, 3, '#24302a');
      placeBlock(units, 'head', 0, 0, 11, 3, 3, 3, '#b6bca4');
      return;
    default:
      drawWalker(units, a, flat, color);
  }
}

function drawRotorcraft(units: Units, a: Actor, time: number, color: string): void {
  const helicopter = a.modernRole === 'helicopter';
  placeBlock(units, 'body', 0, 0, 3, helicopter ? 16 : 9, 8, 4, color);
  // Turns the blades but not the body, which is already placed. The angle comes from the battle
  // time alone, at nearly five turns a second, so the rotor stands still when the battle does.
  turnPart(figure.heading + ROTOR_SPEED * time);
  placeBlock(units, 'detail', 0, 0, 5, 26, 1.2, 1, '#434a4d');
  // Other rotorcraft get a second blade across the first.
  if (!helicopter) placeBlock(units, 'detail', 0, 0, 5, 1.2, 26, 1, '#434a4d');
}

/** Folded down while it is inactive. */
function drawShieldPlate(units: Units, a: Actor): void {
  const heading = shieldHeading(a);
  // Must come before the place is worked out, since it sets the cosine and sine that are read
  // below. The plate follows the shield's heading, which need not be that of the body.
  turnPart(heading);
  tiltPart(a.shieldActive ? 0.22 : 0);
  part.x = figure.x + 11 * part.cos;
  part.y = figure.y + 11 * part.sin;
  part.z = figure.z + 10;
  // Standing it is 12 high and leans by 0.22; folded it is a flat strip 2 high.
  sizePart(3, 45, a.shieldActive ? 12 : 2);
  paintPart('#778c8a');
  writeToppledPart(units.fixed.body);
}

/** Dogs and frogs. */
function drawWalker(units: Units, a: Actor, flat: number, color: string): void {
  const frog = a.modernRole === 'frog';
  // Added to the body and the legs alike, so the whole animal leaves the ground.
  const jump = a.jumpHeight ?? 0;
  placeBlock(units, 'body', 0, 0, jump + 6 * flat, frog ? 9 : 12, 7, 4 * flat, color);
  for (let forward = -4; forward <= 4; forward += 8) {
    for (let side = -5; side <= 5; side += 10) {
      // A leg's lift is half its height, so its foot stays on the ground: 3 and 6 when standing,
      // 1.5 and 3 at half height.
      placeBlock(units, 'detail', forward, side, jump + 3 * flat, frog ? 6 : 2, 2, 6 * flat, '#435552');
    }
  }
}

function drawMotor(units: Units, a: Actor, color: string): void {
  placeBlock(units, 'body', 0, 0, 5, 24, 15, 9, color, true);
  placeBlock(units, 'detail', 0, -8, 3, 28, 4, 6, '#344047');
  placeBlock(units, 'detail', 0, 8, 3, 28, 4, 6, '#344047');
  // The load of a rocket launcher keeps the heading of the hull; only the other motors have a
  // turret that follows the aim.
  if (a.type === 'rocket') {
    placeBlock(units, 'body', -4, 0, 13, 19, 13, 9, color);
    for (let side = -4; side <= 4; side += 4) {
      placeBlock(units, 'detail', 3, side, 16, 22, 2, 2, '#d0d9cc');
    }
  } else {
    // Only after the hull and the tracks, or they would swing round with the turret.
    faceAim();
    placeBlock(units, 'body', -1, 0, 12, a.type === 'artillery' ? 9 : 13, 11, 7, color);
  }
}

function drawRobot(units: Units, color: string): void {
  placeBlock(units, 'body', 0, 0, 6, 10, 5, 4, color);
  for (let forward = -3; forward <= 3; forward += 6) {
    for (let side = -3; side <= 3; side += 6) {
      placeBlock(units, 'detail', forward, side, 3, 2, 1.2, 6, '#48545c');
    }
  }
  // The legs keep the heading of the body, and only the head looks where the robot aims.
  faceAim();
  placeBlock(units, 'head', 6, 0, 7, 2, 2, 2, '#d9e4e5');
}

function drawDrone(units: Units, color: string): void {
  placeBlock(units, 'body', 0, 0, 3, 9, 9, 3, color);
  // Two bars, an eighth of a turn to either side of the heading, cross in an X.
  for (let turn = -1; turn <= 1; turn += 2) {
    turnPart(figure.heading + (turn * Math.PI) / 4);
    placeBlock(units, 'detail', 0, 0, 5, 22, 2, 2, '#303d47');
  }
}

function drawSoldier(units: Units, a: Actor & Pick<DrawnActor, 'cinematic'>, time: number, color: string) {
  const prone = a.posture === 'prone';
  const crouched = a.posture === 'crouched';
  const gait = isWalking(a) ? gaitOf(a.id, time) : 0;
  // The body bobs by up to 0.21 and is highest when the legs are farthest apart, whichever leads;
  // that is why the sign is dropped.
  const lift = (prone ? 2 : crouched ? 4.5 : 6) + 0.15 * Math.abs(gait);
  // A prone soldier shows no legs. The others move by opposite amounts, and at a gait of 0 they
  // stand side by side.
  if (!prone) {
    placeBlock(units, 'detail', -gait, -1.5, 2.5, 2, 1.8, 5, '#38443e');
    placeBlock(units, 'detail', gait, 1.5, 2.5, 2, 1.8, 5, '#38443e');
  }
  // From here on the parts follow the aim, so a soldier can walk one way and point his weapon
  // another.
  faceAim();
  placeBlock(units, 'body', 0, 0, lift, prone ? 9 : 4.3, 4.4, prone ? 3 : crouched ? 5 : 7, color);
  const headColor = a.cinematic ? '#262e37' : a.era === '2030' ? '#e6ece7' : '#aeb496';
  placeBlock(units, 'head', prone ? 5 : 0.5, 0, prone ? 3 : crouched ? 8 : 11, 2.7, 2.7, 2.7, headColor);
}

/** How far the left leg is ahead. Everybody steps at his own pace. */
function gaitOf(id: string, time: number): number {
  // The same id gives the same number, which sets both pace and starting phase. With 0.5 he steps
  // at 9.5 radians a second and starts 10 radians in, so a squad does not march in unison.
  const own = noise(id, 813);
  return 1.4 * Math.sin(time * (8 + 3 * own) + 20 * own);
}
