/*
 * Turns shots and rays into flat ribbons in one shared tracer batch, with smoke puffs added behind
 * some shells. Both ways in set the shared `part` and the direction `ahead`, then `writeRibbon`
 * works out the other two axes and writes the instance. Since these vectors are shared and changed
 * on the way, one ribbon must be written before the next is begun.
 */
import { Matrix4, Vector3 } from 'three';
import { type RenderOptions, renderOptions } from '../../page/renderOptions';
import type { Point3, Projectile, WeaponKind } from '../../records/battleTypes';
import { type FlightPose, pose } from '../../rules/weapons/shotFlight';
import { smoky } from '../../rules/weapons/shotStyles';
import type { Camera } from '../../view/camera/camera';
import { add } from './addPart';
import { isWanted } from './renderSwitches';
import type { Units } from './units';
import { movePart, paintPart, part, writeAxes } from './writePart';

/** Whose face ribbons turn to; without one they are seen from above. */
export type Eye = Pick<Camera, 'lens'> | null | undefined;

/** A shot may fly through a film scene, large, until a battle time. */
export type DrawnShot = Projectile & { cinematicFlyby?: number };

/**
 * The identity: its third axis points straight up, which makes ribbons lie flat when there is no
 * camera.
 */
const FROM_ABOVE = new Matrix4();
const PUFFS = 4;
/** Between the puffs behind a shell, in seconds of flight. */
const PUFF_SPACING = 0.025;

/**
 * Input of `writeRibbon`, which normalizes and then stretches it: set it afresh before each call.
 */
const ahead = new Vector3();
const aside = new Vector3();
const normal = new Vector3();
const eyeRight = new Vector3();
const eyeUp = new Vector3();
const eyeBack = new Vector3();
const tailEnd = { x: 0, y: 0, z: 0 };

/** A flat ribbon between two points that turns its face to the camera. */
export function streak(
  units: Units,
  from: Point3,
  to: Point3,
  width: number,
  color: string,
  eye: Eye,
  alpha = 1,
): void {
  // The scene's y axis runs against the map's, hence the swapped y difference.
  ahead.set(to.x - from.x, from.y - to.y, to.z - from.z);
  const length = ahead.length();
  // Points that all but coincide give no direction to lie along.
  if (length < 0.01 || alpha <= 0.01 || !isWanted('tracer', color)) return;
  movePart((from.x + to.x) / 2, (from.y + to.y) / 2, (from.z + to.z) / 2);
  paintPart(color);
  part.alpha = alpha;
  writeRibbon(units, length, width, eye);
}

/** A shot in flight, with the tail and the smoke that it trails. */
export function projectile(units: Units, p: DrawnShot, time: number, eye: Eye): void {
  const options = renderOptions();
  // Two switches count here, the one for all effects and the one for this kind of shot; an option
  // that is not set leaves the shot visible.
  if (options.effects === false || options[switchOf(p.kind)] === false) return;
  const flown = (time - p.start) / p.duration;
  const at = pose(p, flown, units.T);
  const filmed = time < (p.cinematicFlyby ?? 0);
  movePart(at.x, at.y, at.z);
  paintPart(at.style.color);
  part.alpha = 1;
  ahead.set(at.dx, -at.dy, at.dz);
  writeRibbon(units, filmed ? 144 : at.style.length, filmed ? 4 : at.style.width, eye);
  // Comes after the shot's own ribbon is written, because `streak` overwrites `ahead` and `part`.
  if (at.style.tail > 0) drawTail(units, at, eye);
  if (smoky(p)) drawSmokeTrail(units, p, flown);
}

function switchOf(kind: WeaponKind): keyof RenderOptions {
  switch (kind) {
    case 'rocket':
      return 'rockets';
    case 'artillery':
      return 'artillery';
    case 'cannon':
    case 'antitank':
    case 'defense_cannon':
      return 'shells';
    default:
      return 'bullets';
  }
}

function drawTail(units: Units, at: FlightPose, eye: Eye): void {
  const { length, tail, width, color } = at.style;
  const speed = Math.sqrt(at.dx * at.dx + at.dy * at.dy + at.dz * at.dz);
  // Turns a length into a multiple of the velocity: length 20, tail 2 and speed 400 give 0.1, so
  // the tail ends 40 units behind. The lower bound of 1 prevents a division by zero.
  const back = (length * tail) / Math.max(1, speed);
  tailEnd.x = at.x - back * at.dx;
  tailEnd.y = at.y - back * at.dy;
  tailEnd.z = at.z - back * at.dz;
  streak(units, tailEnd, at, width, color, eye, 0.35);
}

function drawSmokeTrail(units: Units, p: DrawnShot, flown: number): void {
  for (let j = 1; j <= PUFFS; j++) {
    // `flown` is a share of the flight, so the spacing in seconds is divided by the duration.
    const earlier = flown - (PUFF_SPACING * j) / p.duration;
    // Later puffs lie even further back, before the shot was fired, so the loop can end.
    if (earlier < 0) return;
    const { x, y, z, style } = pose(p, earlier, units.T);
    // Puffs swell and thin out with age: from 1.28 to 2.12 times the size, and from 0.288 to 0.072
    // in alpha.
    const size = style.smokeSize * (1 + 0.28 * j);
    const alpha = 0.36 * (1 - j / 5);
    add(units, 'smoke', x, y, z + 0.3 * j, size, size, 0.8 * size, 0, style.smokeColor, alpha);
  }
}

/** Lies along `ahead`, and is turned about it towards the eye. */
function writeRibbon(units: Units, length: number, width: number, eye: Eye): void {
  (eye?.lens.matrixWorld ?? FROM_ABOVE).extractBasis(eyeRight, eyeUp, eyeBack);
  ahead.normalize();
  aside.crossVectors(eyeBack, ahead);
  // Seen almost end on, within about two degrees, the cross product is too short to give a
  // direction; the eye's up axis stands in.
  if (aside.lengthSq() < 0.001) aside.copy(eyeUp);
  else aside.normalize();
  normal.crossVectors(ahead, aside).normalize();
  // The stretching changes `ahead` and `aside` in place, so the normal has to be worked out before
  // it.
  writeAxes(units.fixed.tracer, ahead.multiplyScalar(length), aside.multiplyScalar(width), normal);
}
