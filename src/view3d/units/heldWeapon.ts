import type { Actor, GroundPoint, WeaponKind } from '../../records/battleTypes';
import { directWeapon } from '../../rules/combat/combatDamage';
import { isShort } from '../../rules/distances';
import { personnelAiming, pointWeapon, type WeaponPose, weaponPose } from '../../rules/weapons/weaponPose';
import type { Appearance } from '../models/modelTypes';
import { figure } from './figure';
import type { Units } from './units';

/** A weapon as it was last pointed, and what that followed from. */
export interface HeldWeapon {
  pose: WeaponPose;
  // Of its heading and its pitch.
  cos: number;
  sin: number;
  pitchCos: number;
  pitchSin: number;

  // What it is mounted on.
  style: string | undefined;
  kind: WeaponKind;
  look: Appearance;
  posture: Actor['posture'];
  jump: number | undefined;

  // Where the actor stood, and where he aimed.
  raised: boolean;
  x: number;
  y: number;
  z: number;
  heading: number;
  aimHeading: number | null;
  tx: number | undefined;
  ty: number | undefined;
  tz: number | undefined;
}

type Aim = GroundPoint | null | undefined;

/** An actor's main weapon, and the machine gun of a tank. */
export type HeldWeapons = [main: HeldWeapon | null, secondary: HeldWeapon | null];

/** The weapon as it points now, or null for an actor that shows none. */
export function heldWeapon(
  units: Units,
  a: Actor,
  time: number,
  secondary: boolean,
  style: string | undefined,
  look: Appearance,
): HeldWeapon | null {
  if (!showsWeapon(a)) return null;
  let weapons = units.weaponPoses.get(a);
  if (!weapons) {
    weapons = [null, null];
    units.weaponPoses.set(a, weapons);
  }
  const slot = secondary ? 1 : 0;
  const kind = secondary ? 'vehicle_mg' : mainWeapon(a);
  const raised = !isSoldier(a) || personnelAiming(a, time, figure.firedAt);
  let weapon = weapons[slot];
  if (!weapon || !isMountedAsBefore(weapon, a, kind, style, look)) {
    weapon = mountWeapon(units, a, kind, style, look);
    weapons[slot] = weapon;
  }
  const target = raised ? presentAim(a, time) : undefined;
  if (!pointsAsBefore(weapon, a, raised, target)) point(units, weapon, a, raised, target);
  return weapon;
}

/** Battle seconds after which a gun no longer stays on a target that lies close to it. */
const LINGERING = 3;
const CLOSE = 100;

/** A tank may drive over the place that it last aimed at: its gun would rise to the sky. */
function presentAim({ x, y, aimPoint, aimUpdatedAt }: Actor, time: number): Aim {
  if (!aimPoint || aimUpdatedAt === undefined || time - aimUpdatedAt <= LINGERING) return aimPoint;
  return isShort(aimPoint.x - x, aimPoint.y - y, CLOSE) ? null : aimPoint;
}

function isSoldier({ type, modernRole, flying }: Actor): boolean {
  return !modernRole && !flying && (type === 'infantry' || type === 'scout' || type === 'engineer');
}

function showsWeapon({ type, role, modernRole, weaponRaised }: Actor): boolean {
  switch (modernRole) {
    case 'crawler':
      return Boolean(weaponRaised);
    case 'ball':
    case 'frog':
    case 'helicopter':
    case 'moto':
      return false;
  }
  return type !== 'rocket' && role !== 'antitank_vehicle';
}

function mainWeapon(a: Actor): WeaponKind {
  if (a.type !== 'artillery') return directWeapon(a);
  return a.fireMode === 'point_defense' ? 'defense_cannon' : 'artillery';
}

function isMountedAsBefore(
  weapon: HeldWeapon,
  a: Actor,
  kind: WeaponKind,
  style: string | undefined,
  look: Appearance,
): boolean {
  return (
    weapon.kind === kind &&
    weapon.look === look &&
    weapon.style === style &&
    weapon.posture === a.posture &&
    weapon.jump === a.jumpHeight
  );
}

function mountWeapon(
  { T }: Units,
  a: Actor,
  kind: WeaponKind,
  style: string | undefined,
  look: Appearance,
): HeldWeapon {
  return {
    pose: weaponPose(a, null, T, kind, style, look),
    cos: 1,
    sin: 0,
    pitchCos: 1,
    pitchSin: 0,
    style,
    kind,
    look,
    posture: a.posture,
    jump: a.jumpHeight,
    raised: false,
    x: Number.NaN,
    y: 0,
    z: 0,
    heading: 0,
    aimHeading: 0,
    tx: 0,
    ty: 0,
    tz: 0,
  };
}

function pointsAsBefore(weapon: HeldWeapon, a: Actor, raised: boolean, target: Aim): boolean {
  return (
    weapon.x === a.x &&
    weapon.y === a.y &&
    weapon.z === a.z &&
    weapon.heading === a.heading &&
    weapon.aimHeading === a.aimHeading &&
    weapon.raised === raised &&
    weapon.tx === target?.x &&
    weapon.ty === target?.y &&
    weapon.tz === target?.z
  );
}

function point({ T }: Units, weapon: HeldWeapon, a: Actor, raised: boolean, target: Aim): void {
  const { pose } = weapon;
  pointWeapon(pose, a, target, T, weapon.kind, raised);
  weapon.cos = Math.cos(pose.heading);
  weapon.sin = Math.sin(pose.heading);
  weapon.pitchCos = Math.cos(pose.pitch);
  weapon.pitchSin = Math.sin(pose.pitch);
  weapon.raised = raised;
  weapon.x = a.x;
  weapon.y = a.y;
  weapon.z = a.z;
  weapon.heading = a.heading;
  weapon.aimHeading = a.aimHeading;
  weapon.tx = target?.x;
  weapon.ty = target?.y;
  weapon.tz = target?.z;
}
