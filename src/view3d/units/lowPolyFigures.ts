/*
 * Draws an actor by writing instances of textured parts into the batches of his look.
 * `drawLowActor` reads the shared `figure`, which must already be posed for this same actor, then
 * chooses the batches, sets the gait and hands over to the branch for his kind. The branches end
 * in `placeModel`, which joins `figure`, the gait and the present turn of `part`. That turn stays
 * until it is changed, so the order of facing and placing matters.
 */
import { isMotor } from '../../battle/motion/movementKinds';
import type { Actor, BattleState } from '../../records/battleTypes';
import { SOLDIER_SCALE } from '../../rules/weapons/weaponMounts';
import { OrvaneRiVoLowModels } from '../models/lowModels';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import { faceAim, faceBody, figure, isHidden, shieldHeading, shieldStands, squat } from './figure';
import { gradeUnder } from './grades';
import { batchesOf, modelBatch, type PartBatches } from './lookBatches';
import type { Units } from './units';
import { drawArms, drawWeapon } from './weapons';
import { paintPart, part, sizePart, tiltPart, turnPart, writePart } from './writePart';

/** How the present actor moves. From afar nothing of him does. */
const gait = { walking: false, phase: 0, recoil: 0 };

/** World units a second. */
const WALKING_SPEED = 1;

/** Draws an actor as a textured miniature, with his weapon. */
export function drawLowActor(units: Units, a: Actor, s: BattleState, near: boolean): void {
  const look = OrvaneRiVoMiniatures.appearance(a, true);
  const models = batchesOf(units, look);
  const ghost = isHidden(a, s.elapsed);
  const parts = near ? (ghost ? models.ghost : models.near) : ghost ? models.farGhost : models.far;
  startGait(a, s.elapsed, near);
  paintPart('#ffffff');
  // Goes with the choice of batches above: of these models, only the ghost ones hold an opacity
  // for each instance.
  part.alpha = ghost ? 0.65 : 1;
  faceBody();
  // Tested before the other roles, since helicopters and combat drones have a `modernRole` too and
  // would end up among the machines.
  if (a.flying || a.type === 'drone' || a.modernRole === 'combat_drone') drawAircraft(units, parts, a);
  else if (a.modernRole) drawMachine(units, parts, a);
  else if (isMotor(a)) drawMotor(units, parts, a, near);
  else if (a.type === 'robot') placeModel(units, parts, 'dog', 0, 0, 0);
  else drawSoldier(units, parts, a, near);

  const weapon = drawWeapon(units, a, s, near, false, 'low', look);
  // The scale tells that `drawSoldier` ran, as posing resets it to 1. Prone and crouched soldiers
  // get no separate arms.
  if (weapon && near && figure.scale === SOLDIER_SCALE && isStanding(a)) drawArms(units, models.near, weapon);
}

/**
 * From afar the phase keeps the last actor's value; that does no harm, because `swing` ignores it
 * unless walking is set.
 */
function startGait(a: Actor, time: number, near: boolean): void {
  gait.walking = false;
  gait.recoil = 0;
  if (!near) return;
  const { speed, phase, recoil } = OrvaneRiVoLowModels.motion(a, time, figure.firedAt);
  gait.walking = speed > WALKING_SPEED;
  gait.phase = phase;
  gait.recoil = recoil;
}

/** The sine of the gait's phase; 0 for who stands. */
function swing(pace = 1, ahead = 0): number {
  return gait.walking ? Math.sin(pace * gait.phase + ahead) : 0;
}

/** Places a part of the figure: forward, to the side and up, as `part` is turned. */
function placeModel(
  units: Units,
  parts: PartBatches,
  name: string,
  forward: number,
  side: number,
  lift: number,
  height = 1,
  pitch = 0,
): void {
  const { scale } = figure;
  // Turns the offset by the facing: with cos 0 and sin 1, 4 forward adds 4 to y, and 4 to the side
  // takes 4 from x, both times the scale.
  part.x = figure.x + (part.cos * forward - part.sin * side) * scale;
  part.y = figure.y + (part.sin * forward + part.cos * side) * scale;
  part.z = figure.z + lift * scale;
  // `height` squeezes the part but not its lift, so callers lower the lift themselves.
  sizePart(scale, scale, height * scale);
  tiltPart(figure.tilt + pitch);
  writePart(modelBatch(units, parts, name));
}

function drawAircraft(units: Units, parts: PartBatches, { modernRole }: Actor): void {
  const name =
    modernRole === 'helicopter' ? 'helicopter' : modernRole === 'combat_drone' ? 'drone' : 'scoutDrone';
  placeModel(units, parts, name, -0.25 * gait.recoil, 0, 0, 1, 0.035 * swing());
  placeModel(units, parts, 'rotor', 0, 0, 0);
}

function drawMachine(units: Units, parts: PartBatches, a: Actor): void {
  const low = a.posture === 'prone';
  switch (a.modernRole) {
    case 'shield':
      placeModel(units, parts, 'shield', 0, 0, 0);
      if (!shieldStands(a)) return;
      // Only after the body is placed, since the plate has a heading of its own.
      turnPart(shieldHeading(a));
      placeModel(units, parts, 'shieldPlate', 0, 0, a.shieldActive ? 0 : 8, a.shieldActive ? 1 : 0.2);
      return;
    case 'crawler':
      placeModel(units, parts, 'crawler', 0, 0, 0, low ? 0.5 : 1);
      return;
    case 'dog':
    case 'frog':
      drawWalker(units, parts, a);
      return;
    default:
      placeModel(
        units,
        parts,
        a.modernRole ?? 'ball',
        0,
        0,
        a.jumpHeight ?? 0,
        low ? 0.33 : 1,
        0.03 * swing(),
      );
  }
}

function drawWalker(units: Units, parts: PartBatches, a: Actor): void {
  const frog = a.modernRole === 'frog';
  const jump = a.jumpHeight ?? 0;
  const flat = squat(a);
  placeModel(units, parts, frog ? 'frogBody' : 'dogBody', -0.2 * gait.recoil, 0, jump, flat);
  // In the air a frog folds its legs; on the ground those of one diagonal step together.
  const folded = frog && jump > 0 ? Math.sin((Math.min(1, jump / 80) * Math.PI) / 2) : 0;
  for (let forward = -4; forward <= 4; forward += 8) {
    for (let side = -4; side <= 4; side += 8) {
      // Legs with equal signs, (-4, -4) and (4, 4), swing together; the other two are half a cycle
      // behind.
      const step = 0.5 * swing(1, forward === side ? 0 : Math.PI);
      // At a jump of 40 `folded` is about 0.71: front legs pitch by -0.42, hind legs by 0.64. From
      // 80 up they stay fully folded.
      const pitch = folded > 0 ? (forward > 0 ? -0.6 : 0.9) * folded : step;
      // The legs' lift shrinks with the body: 5 becomes 2.5 for a frog squatting at 0.5.
      placeModel(units, parts, frog ? 'frogLeg' : 'dogLeg', forward, side, jump + 5 * flat, flat, pitch);
    }
  }
}

function drawMotor(units: Units, parts: PartBatches, a: Actor, near: boolean): void {
  // Ground that rises by 2 over the 20 measured gives a grade of 0.1 and a pitch of about -0.1.
  // From afar the heights are not looked up.
  const slope = near ? -Math.atan(gradeUnder(units, a)) : 0;
  const pitch = slope + 0.008 * swing(0.7);
  const hull = a.type === 'vehicle' ? 'hull' : a.type;
  placeModel(units, parts, hull, 0, 0, 0, 1, pitch + 0.016 * gait.recoil);
  if (a.type === 'rocket') return;
  // The hull had to be placed first, while `part` still faced the heading.
  faceAim();
  placeModel(units, parts, a.type === 'artillery' ? 'artilleryTurret' : 'turret', 0, 0, 0, 1, pitch);
}

function isStanding({ posture }: Actor): boolean {
  return posture !== 'prone' && posture !== 'crouched';
}

function drawSoldier(units: Units, parts: PartBatches, a: Actor, near: boolean): void {
  // Must precede the first part, as `placeModel` scales offsets and sizes by it.
  figure.scale = SOLDIER_SCALE;
  const step = swing();
  faceAim();
  if (a.posture === 'prone') {
    placeModel(units, parts, 'prone', 0, 0, 0.15 * step);
    placeModel(units, parts, 'helmet', 4, 0, 3);
  } else if (a.posture === 'crouched') {
    placeModel(units, parts, 'crouched', 0, 0, 0);
    placeModel(units, parts, 'helmet', 1, 0, 8);
  } else if (near) {
    // Without its sign the swing lifts the body twice a cycle, whenever the legs are furthest
    // apart.
    const bob = 0.2 * Math.abs(step);
    placeModel(units, parts, 'torso', 0, 0, 7 + bob, 1, gait.walking ? -0.05 : 0.035 * gait.recoil);
    placeModel(units, parts, 'helmet', 0, 0, 11 + bob);
    // Torso and helmet follow the aim, but the legs follow the way he is heading.
    faceBody();
    placeModel(units, parts, 'leg', 0, -1.3, 5, 1, -0.55 * step);
    placeModel(units, parts, 'leg', 0, 1.3, 5, 1, 0.55 * step);
  } else {
    placeModel(units, parts, 'personFar', 0, 0, 0);
  }
}
