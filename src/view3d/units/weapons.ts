/*
 * Writes the weapon of an actor, and the arms that hold it, as instances into batches. The pose
 * comes from `heldWeapon`; its place, heading and pitch go into the shared `part` record, which
 * `writePart` then appends to a batch. With the detail 'low' the gun is a model, otherwise a plain
 * box. The pose of the first weapon is the answer, in the form that `drawArms` takes.
 */
import { isMotor } from '../../battle/motion/movementKinds';
import { renderOptions } from '../../page/renderOptions';
import type { Actor, BattleState } from '../../records/battleTypes';
import { isTankRole } from '../../rules/combat/vehicleRoles';
import type { GunModel } from '../../rules/weapons/weaponMounts';
import { type ArmPose, personnelArmPose } from '../../rules/weapons/weaponPose';
import { OrvaneRiVoMiniatures } from '../models/miniatures';
import type { Appearance } from '../models/modelTypes';
import { figure } from './figure';
import { type HeldWeapon, heldWeapon } from './heldWeapon';
import { batchesOf, modelBatch, type PartBatches } from './lookBatches';
import type { Units } from './units';
import { movePart, paintPart, part, sizePart, tiltPart, turnPart, writePart } from './writePart';

const KICK_SECONDS = 0.3;
const ARM_SCALE = 0.5;

/**
 * Shared by all soldiers and both arms, so its values hold only until the next pose is computed.
 */
const arm: ArmPose = { x: 0, y: 0, z: 0, heading: 0, tilt: 0 };

/** Draws the weapon that an actor holds or carries, where it shows one. `secondary`: the machine gun of a tank. */
export function drawWeapon(
  units: Units,
  a: Actor,
  s: BattleState,
  detail: boolean,
  secondary = false,
  style: string | undefined = renderOptions().detail,
  look: Appearance = OrvaneRiVoMiniatures.appearance(a),
): HeldWeapon | null {
  const weapon = heldWeapon(units, a, s.elapsed, secondary, style, look);
  if (!weapon) return null;
  const { geometry } = weapon.pose.mount;
  if (geometry) {
    const recoil = secondary ? 0 : recoilOf(a, s.elapsed - figure.firedAt);
    part.cos = weapon.cos;
    part.sin = weapon.sin;
    part.tiltCos = weapon.pitchCos;
    // A positive pitch raises the muzzle, but a positive tilt of a part lowers its front, hence
    // the minus.
    part.tiltSin = -weapon.pitchSin;
    part.alpha = 1;
    if (style === 'low') {
      const batches = batchesOf(units, look);
      placeModel(weapon, recoil);
      writePart(modelBatch(units, detail ? batches.near : batches.far, geometry));
    } else {
      placeBarrel(weapon, recoil, a);
      writePart(units.fixed.detail);
    }
  }
  // The second pass sets `secondary`, which ends the recursion after one step. A tank without a
  // first weapon has returned above and shows no second one either.
  if (!secondary && isTank(a)) drawWeapon(units, a, s, detail, true, style, look);
  return weapon;
}

/** The hands of a standing soldier hold his weapon. */
export function drawArms(units: Units, parts: PartBatches, { pose }: HeldWeapon): void {
  // Colour and alpha are not set here: the arms take what `part` held last.
  for (let side = -1; side <= 1; side += 2) {
    personnelArmPose(pose, side, arm);
    movePart(arm.x, arm.y, arm.z);
    turnPart(arm.heading);
    tiltPart(arm.tilt);
    sizePart(ARM_SCALE, ARM_SCALE, ARM_SCALE);
    writePart(modelBatch(units, parts, side > 0 ? 'armL' : 'armR'));
  }
}

function isTank({ type, role }: Actor): boolean {
  return type === 'vehicle' && isTankRole(role);
}

/** How far the barrel has slid back, so long after the shot. */
function recoilOf(a: Actor, age: number): number {
  // Written as a negation so that an age of NaN gives no recoil either.
  if (!(age >= 0 && age < KICK_SECONDS)) return 0;
  // Half a sine wave: after 0.15 of the 0.3 seconds a motor's barrel is 2 units back, any other
  // 0.3, and at the end it is home again.
  return Math.sin((age / KICK_SECONDS) * Math.PI) * (isMotor(a) ? 2 : 0.3);
}

/** The pivot inside the model comes to lie on the pivot of the mount. */
function placeModel({ pose, cos, sin, pitchCos, pitchSin }: HeldWeapon, recoil: number): void {
  const { gx, gy, gz, scale } = pose.mount;
  // Turns the pivot's offset by the pitch before it is subtracted from the mount. A level gun with
  // `gx` 10 and scale 0.5 lies 5 units behind the mount, and 7 at a recoil of 2.
  const forward = (pitchCos * gx - pitchSin * gz) * scale + recoil;
  const across = gy * scale;
  const lift = (pitchSin * gx + pitchCos * gz) * scale;
  part.x = pose.origin.x - cos * forward + sin * across;
  part.y = pose.origin.y - sin * forward - cos * across;
  part.z = pose.origin.z - lift - pitchSin * recoil;
  sizePart(scale, scale, scale);
  paintPart('#ffffff');
}

function placeBarrel({ pose, cos, sin, pitchCos, pitchSin }: HeldWeapon, recoil: number, a: Actor): void {
  const length = pose.mount.length * pose.mount.scale;
  // A box is placed by its centre. With a length of 20 and a recoil of 2 the centre lies 8 ahead
  // of the mount, so the barrel reaches from -2 to 18.
  const middle = length / 2 - recoil;
  part.x = pose.origin.x + cos * pitchCos * middle;
  part.y = pose.origin.y + sin * pitchCos * middle;
  part.z = pose.origin.z + pitchSin * middle;
  const width = barrelWidth(a, pose.mount.geometry);
  sizePart(length, width, width);
  paintPart('#778984');
}

/**
 * The geometry 'weapon' is tested first and keeps its thin barrel even on artillery.
 */
function barrelWidth(a: Actor, geometry: GunModel | null): number {
  if (geometry === 'weapon') return 0.88;
  if (a.type === 'artillery') return 2.8;
  return geometry === 'barrel' && isTank(a) ? 1.372 : 1.3;
}
