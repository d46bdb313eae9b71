import type { GroundPoint, Point3 } from '../../records/battleTypes';
import type { HeightMap } from '../battlefield/groundHeight';
import type { WeaponLook } from './drawnLook';
import { shotStyle } from './shotStyles';
import { type Shooter, SOLDIER_SCALE, type WeaponMount, weaponMount } from './weaponMounts';

/** A gun as it stands in the world; a positive pitch points upward. */
export interface WeaponPose {
  mount: WeaponMount;
  origin: Point3;
  muzzle: Point3;
  heading: number;
  pitch: number;
}

/** The actor's gun, pointed at `point`. */
export function weaponPose(
  a: Shooter,
  point: GroundPoint | null | undefined,
  terrain: HeightMap,
  kind = a.aimKind || 'direct',
  style?: string,
  look?: WeaponLook | null,
  raised = true,
): WeaponPose {
  const pose = {
    mount: weaponMount(a, kind, style, look),
    origin: { x: 0, y: 0, z: 0 },
    muzzle: { x: 0, y: 0, z: 0 },
    heading: 0,
    pitch: 0,
  };
  pointWeapon(pose, a, point, terrain, kind, raised);
  return pose;
}

/** Turns a mounted gun to the actor's aim heading and raises it to the launch angle of a shot at `point`. */
export function pointWeapon(
  pose: WeaponPose,
  a: Shooter,
  point: GroundPoint | null | undefined,
  terrain: HeightMap,
  kind: string,
  raised: boolean,
): void {
  const { mount, origin, muzzle } = pose;
  const heading = (raised ? a.aimHeading : undefined) ?? a.heading ?? 0;
  const forwardX = Math.cos(heading);
  const forwardY = Math.sin(heading);
  origin.x = a.x + forwardX * mount.x - forwardY * mount.y;
  origin.y = a.y + forwardY * mount.x + forwardX * mount.y;
  origin.z = actorHeight(a, terrain) + mount.z;
  pose.heading = heading;
  pose.pitch = raised ? 0 : -Math.PI / 4;
  if (point) {
    // The flight leaves the muzzle along the curve's start slope, which the arc steepens.
    const height = (point.z ?? terrain.heightAt(point.x, point.y) + 4) + 4 * shotStyle({ kind }).arc;
    pose.pitch = pitchToward(origin, point, height);
    for (let refinement = 0; refinement < 2; refinement++) {
      placeMuzzle(pose, forwardX, forwardY);
      pose.pitch = pitchToward(muzzle, point, height);
    }
  }
  placeMuzzle(pose, forwardX, forwardY);
}

function pitchToward(from: Point3, point: GroundPoint, height: number): number {
  const dx = point.x - from.x;
  const dy = point.y - from.y;
  return Math.atan2(height - from.z, Math.max(1, Math.sqrt(dx * dx + dy * dy)));
}

function placeMuzzle(pose: WeaponPose, forwardX: number, forwardY: number): void {
  const { mount, origin, muzzle } = pose;
  const length = mount.length * mount.scale;
  const forward = Math.cos(pose.pitch) * length;
  const across = mount.tipY * mount.scale;
  muzzle.x = origin.x + forwardX * forward - forwardY * across;
  muzzle.y = origin.y + forwardY * forward + forwardX * across;
  muzzle.z = origin.z + Math.sin(pose.pitch) * length;
}

/** Least height of a flying actor above the ground. */
export const FLIGHT_HEIGHT = 90;

export function actorHeight(a: Pick<Shooter, 'x' | 'y' | 'z' | 'flying'>, terrain: HeightMap): number {
  if (!a.flying && a.z !== undefined && Number.isFinite(a.z)) return a.z;
  const ground = terrain.heightAt(a.x, a.y);
  return a.flying ? Math.max(a.z ?? ground, ground + FLIGHT_HEIGHT) : ground;
}

/** Where to aim at a target; fills the record that is handed in. */
export function targetPoint(
  a: Shooter & { labId?: string },
  terrain: HeightMap,
  point?: GroundPoint,
): Point3 {
  const laboratory = a.labId || a.type === 'laboratory';
  const lift = laboratory ? 22 : a.type === 'vehicle' ? 9 : a.posture === 'prone' ? 2 : 4;
  const { x, y } = a;
  const z = actorHeight(a, terrain) + (a.jumpHeight ?? 0) + lift;
  if (!point) return { x, y, z };
  point.x = x;
  point.y = y;
  point.z = z;
  return point as Point3;
}

interface Soldier extends Shooter {
  aimPoint?: GroundPoint | null;
  aimUpdatedAt?: number;
}

/** Whether a soldier holds its weapon raised: it is aiming, or has just fired. */
export function personnelAiming(a: Soldier, time: number, firedAt = Number.NEGATIVE_INFINITY): boolean {
  if (a.type !== 'infantry' && a.type !== 'scout' && a.type !== 'engineer') return false;
  if (a.modernRole || a.flying) return false;
  return (!!a.aimPoint && within(time - (a.aimUpdatedAt ?? Number.NaN), 0.6)) || within(time - firedAt, 0.4);
}

function within(age: number, limit: number): boolean {
  return age >= 0 && age <= limit;
}

export interface ArmPose extends Point3 {
  heading: number;
  tilt: number;
}

/** From an arm model's joint down to its hand. */
const ARM_DROP = 0.45 * SOLDIER_SCALE;
const ARM_SPREAD = 1.7 * SOLDIER_SCALE;

/** Puts the arm of one side (+1 or −1) so that its hand meets the weapon's grip; fills the record that is handed in. */
export function personnelArmPose(
  { origin, heading, pitch }: WeaponPose,
  side: number,
  arm: ArmPose = { x: 0, y: 0, z: 0, heading: 0, tilt: 0 },
): ArmPose {
  const forward = -ARM_DROP * Math.sin(pitch);
  const across = -side * ARM_SPREAD;
  arm.x = origin.x + Math.cos(heading) * forward - Math.sin(heading) * across;
  arm.y = origin.y + Math.sin(heading) * forward + Math.cos(heading) * across;
  arm.z = origin.z + ARM_DROP * Math.cos(pitch);
  arm.heading = heading;
  arm.tilt = -pitch;
  return arm;
}
