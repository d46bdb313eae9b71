import type { Actor, WeaponKind } from '../../records/battleTypes';
import { directWeapon } from '../../rules/combat/combatDamage';
import { personnelAiming, type WeaponPose, weaponPose } from '../../rules/weapons/weaponPose';
import type { Appearance } from '../models/modelTypes';
import type { Units } from './units';

/** A weapon as it was last worked out, and what it followed from. */
export interface HeldWeapon {
  pose: WeaponPose;
  // Of its heading and its pitch.
  cos: number;
  sin: number;
  pitchCos: number;
  pitchSin: number;

  style: string | undefined;
  kind: WeaponKind;
  raised: boolean;
  look: Appearance;
  x: number;
  y: number;
  z: number;
  /** Of the aim. */
  heading: number | null;
  bodyHeading: number;
  posture: Actor['posture'];
  jump: number | undefined;
  // Where it aims.
  tx: number | undefined;
  ty: number | undefined;
  tz: number | undefined;
}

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
  const raised = !isSoldier(a) || personnelAiming(a, time, units.lowFireTimes.get(a.id));
  const known = weapons[slot];
  if (known && pointsAsBefore(known, a, kind, raised, style, look)) return known;
  weapons[slot] = aimWeapon(units, a, kind, raised, style, look);
  return weapons[slot];
}

export function isSoldier({ type, modernRole, flying }: Actor): boolean {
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

function pointsAsBefore(
  known: HeldWeapon,
  a: Actor,
  kind: WeaponKind,
  raised: boolean,
  style: string | undefined,
  look: Appearance,
): boolean {
  const target = raised ? a.aimPoint : undefined;
  return (
    known.x === a.x &&
    known.y === a.y &&
    known.z === a.z &&
    known.heading === a.aimHeading &&
    known.bodyHeading === a.heading &&
    known.tx === target?.x &&
    known.ty === target?.y &&
    known.tz === target?.z &&
    known.raised === raised &&
    known.posture === a.posture &&
    known.jump === a.jumpHeight &&
    known.kind === kind &&
    known.look === look &&
    known.style === style
  );
}

function aimWeapon(
  units: Units,
  a: Actor,
  kind: WeaponKind,
  raised: boolean,
  style: string | undefined,
  look: Appearance,
): HeldWeapon {
  const target = raised ? a.aimPoint : undefined;
  const pose = weaponPose(a, target, units.T, kind, style, look, raised);
  return {
    pose,
    cos: Math.cos(pose.heading),
    sin: Math.sin(pose.heading),
    pitchCos: Math.cos(pose.pitch),
    pitchSin: Math.sin(pose.pitch),
    style,
    kind,
    raised,
    look,
    x: a.x,
    y: a.y,
    z: a.z,
    heading: a.aimHeading,
    bodyHeading: a.heading,
    posture: a.posture,
    jump: a.jumpHeight,
    tx: target?.x,
    ty: target?.y,
    tz: target?.z,
  };
}
