/*
 * Describes a shot as plain data, from the weapon that fired it to what became of it. The kind
 * names are shared: damage records use them too and add "crush", and a laboratory battery keeps
 * one for its aim.
 */
import type { ActorRole, ActorType } from './actorTypes';
import type { Area, Era, GroundPoint, Point, Point3, Team } from './geometryTypes';

export type WeaponKind =
  | 'direct'
  | 'sniper'
  | 'vehicle_mg'
  | 'cannon'
  | 'antitank'
  | 'defense_cannon'
  | 'machine_sniper'
  | 'lab_cannon'
  | 'crawler_round'
  | 'sticky'
  | 'micro_missile'
  | 'small_missile'
  | 'grenade'
  | 'demolition'
  | 'drone_bomb'
  | 'artillery'
  | 'rocket'
  | 'ambush';

/** One shot in flight; it strikes at `start` + `duration`. */
export interface Projectile {
  id: number;
  unitId: string;
  targetId?: string;
  attachedTo?: string | null;
  team: Team;
  sourceKnown: boolean;
  kind: WeaponKind;
  era?: Era;
  salvoId?: string;
  automatic?: boolean;
  sourceType?: ActorType | 'lab_battery';
  sourceRole?: ActorRole;
  canDamageLabs?: boolean;
  labUpgraded?: boolean;
  damageMultiplier?: number;
  hazardUntil?: number;
  friendlyFire?: boolean;
  guided?: boolean;
  accurate?: boolean;
  armorFraction?: number;
  personnelFatal?: boolean;
  area?: Area | null;
  /**
   * The aim may lack a height and `from` never has one; only `muzzle` gives the start in all three
   * dimensions.
   */
  target: GroundPoint;
  from: Point;
  start: number;
  /**
   * Counted from `start` in the same clock: a start of 40 and a duration of 1.5 strike at 41.5.
   */
  duration: number;
  impacted: boolean;
  /** Absent for a shot out of nowhere. */
  muzzle?: Point3;
  defenseBaseId?: string;
  interceptFraction?: number;
  defensePoint?: Point3;
  impactedAt?: number;
  intercepted?: boolean;
  fuse?: boolean;
  stickyTail?: Point3;
  terminalTurn?: boolean;
  fixedDamage?: number;
  sourceHeight?: number;
}
