import type { Point, Point3, WeaponKind } from '../../records/battleTypes';

/** What flashes, bursts or burns: an event of the battle, or a wreck that is still on fire. */
export interface EffectRecord {
  id?: number;
  time: number;
  type?: string;
  kind: WeaponKind;
  position: Point & { z?: number };
  /** Burns long, with dark smoke. */
  armor?: boolean;
  /** Above the ground. */
  altitude?: number;
  aimHeading?: number | null;
  aimPitch?: number;
  target?: Point;
  muzzle?: Point3;
  labUpgraded?: boolean;
}

const LIGHT_WEAPONS: ReadonlySet<WeaponKind> = new Set([
  'direct',
  'vehicle_mg',
  'sniper',
  'lab_cannon',
  'crawler_round',
  'machine_sniper',
]);

export function isLight(kind: WeaponKind): boolean {
  return LIGHT_WEAPONS.has(kind);
}
