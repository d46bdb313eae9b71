import type { Point } from '../../records/battleTypes';
import { isTankRole } from '../combat/vehicleRoles';
import { drawnLook, drawnStyle, type WeaponLook } from './drawnLook';

/** Whatever carries a gun: an actor, a laboratory's battery, a strongpoint. */
export interface Shooter extends Point {
  z?: number;
  type?: string;
  role?: string;
  modernRole?: string;
  era?: string;
  flying?: boolean;
  posture?: string;
  jumpHeight?: number;
  fireMode?: string;
  heading?: number;
  aimHeading?: number | null;
  aimKind?: string;
}

export type GunModel =
  'labGun' | 'machineGun' | 'artilleryBarrel' | 'barrel' | 'droneGun' | 'dogGun' | 'crawlerGun' | 'weapon';

/** Pivot and barrel of a gun on its model, measured forward, across and up from the actor. */
export interface WeaponMount {
  /** The gun that is drawn apart from the body, or null where the body shows it. */
  geometry: GunModel | null;
  x: number;
  y: number;
  z: number;
  /** From pivot to muzzle, before `scale`. */
  length: number;
  /** Where the pivot lies inside the gun's own model. */
  gx: number;
  gy: number;
  gz: number;
  scale: number;
  /** How far the muzzle lies beside the barrel's axis, before `scale`. */
  tipY: number;
}

export function weaponMount(
  a: Shooter,
  kind: string,
  style = drawnStyle(),
  look?: WeaponLook | null,
): WeaponMount {
  // Only the renderer's own look makes modern armour: a shot's muzzle must not follow a look found here.
  const modernArmor = a.type === 'vehicle' && a.era === '2030' && look?.role === 'heavy';
  const detailed = modernArmor || style === 'low';
  if (a.type === 'lab_battery') return mount('labGun', 3, 0, 57, 24);
  if (a.type === 'vehicle') return vehicleMount(a, kind, detailed, modernArmor, look);
  if (a.type === 'rocket') return mount(null, 4, 0, 15, 0);
  if (a.type === 'artillery') return artilleryMount(a, detailed);
  if (a.flying || a.type === 'drone') {
    return mount(a.modernRole === 'helicopter' ? null : 'droneGun', -1, 0, 1, 10);
  }
  if (a.modernRole || a.type === 'robot') return machineMount(a, detailed);
  return detailed ? soldierMount(a) : plainSoldierMount(a);
}

function vehicleMount(
  a: Shooter,
  kind: string,
  detailed: boolean,
  modernArmor: boolean,
  look: WeaponLook | null | undefined,
): WeaponMount {
  const tank = isTankRole(a.role);
  if (kind === 'vehicle_mg' && tank) return mount('machineGun', 0, -3, detailed ? 11.5 : 16, 9, ORIGIN);
  if (!detailed) return mount('barrel', 1.5, 0, 13, 25);
  if (!modernArmor && a.role === 'antitank_vehicle') return mount(null, 9.5, 2.4, 17, 0);
  if (!modernArmor && !tank) return mount('barrel', 4 - 0.02 * 13, 0, 15, 13);
  const design = (look ?? drawnLook(a))?.tank;
  const length = design?.barrel || 26;
  return mount('barrel', 4 - 0.02 * length, 0, design?.gunHeight ?? 10.75, length);
}

function artilleryMount(a: Shooter, detailed: boolean): WeaponMount {
  if (detailed) return mount('artilleryBarrel', 2, 0, 15, 34);
  const length = a.fireMode === 'point_defense' ? 18 : 32;
  return mount('artilleryBarrel', 14 - length / 2, 0, 13, length);
}

function machineMount(a: Shooter, detailed: boolean): WeaponMount {
  const jump = a.jumpHeight ?? 0;
  if (a.modernRole === 'dog' || a.type === 'robot') {
    const height = 9 * (a.posture === 'prone' ? 0.33 : 1) + jump;
    return mount('dogGun', detailed ? 2.5 : 1, 0, height, detailed ? 11 : 10, { x: 2.5, y: 0, z: 9 });
  }
  if (a.modernRole === 'crawler') {
    const pivot = { x: 1.5, y: 0, z: 7 };
    return detailed
      ? mount('crawlerGun', 1.5, 0, 7, 15, pivot, 1, 0.8)
      : mount('crawlerGun', -0.5, 0, 7, 13, pivot);
  }
  if (a.modernRole === 'shield') return mount('machineGun', 0, 0, 10, 9, ORIGIN);
  return mount(null, a.modernRole === 'ball' ? 5.5 : 5, 0, 8 + jump, 0);
}

function plainSoldierMount(a: Shooter): WeaponMount {
  const height = a.posture === 'prone' ? 3 : a.role === 'machinegun' ? 6 : 7;
  return mount('weapon', -0.5, 0, height, 9);
}

/** Detailed soldiers are modelled at twice their size. */
export const SOLDIER_SCALE = 0.5;

function soldierMount(a: Shooter): WeaponMount {
  const machineGunner = a.role === 'machinegun';
  const prone = a.posture === 'prone';
  const crouched = a.posture === 'crouched';
  const height = prone ? 2.8 : crouched ? (machineGunner ? 5.8 : 6.5) : machineGunner ? 7 : 8;
  const long = machineGunner || a.role === 'scout' || a.type === 'scout';
  const length = (a.role === 'antitank' ? 10.7 : long ? 12 : 10) * 0.72;
  const forward = prone ? 4 : 1.4;
  return mount('weapon', forward * SOLDIER_SCALE, 0, height * SOLDIER_SCALE, length, ORIGIN, SOLDIER_SCALE);
}

const ORIGIN = { x: 0, y: 0, z: 0 };

function mount(
  geometry: GunModel | null,
  x: number,
  y: number,
  z: number,
  length: number,
  pivot = { x, y, z },
  scale = 1,
  tipY = 0,
): WeaponMount {
  return { geometry, x, y, z, length, gx: pivot.x, gy: pivot.y, gz: pivot.z, scale, tipY };
}
