import type { WeaponKind } from '../../records/battleTypes';
import { register } from '../settings/settingsRegistry';
import { CAPABILITIES, EQUIPMENT } from './factionTables';

/** What one hit of a weapon does; without either flag it harms everybody in the radius alike. */
export interface Weapon {
  damage: number;
  radius: number;
  /** The hit also harms the side that fired. */
  friendlyFire: boolean;
  /** Only the target that was aimed at, or else the nearest victim. */
  singleTarget?: boolean;
  /** Everybody in the radius; a scout team is hit once for each of its members. */
  blast?: boolean;
}

export interface LabCannon extends Weapon {
  /** Aimed hits that destroy armour of full strength. */
  armorHits: { heavy: number; tank: number; other: number };
  armorAccuracy: number;
  /** The gun doesn't fire at personnel this close. */
  personnelBlindRange: number;
  visionRange: number;
  attackRange: number;
  /** One shot in so many at personnel hits. */
  personnelShotCycle: number;
}

export const WEAPONS: Record<WeaponKind, Weapon> & { lab_cannon: LabCannon } = {
  direct: { damage: 12, radius: 16, friendlyFire: false, singleTarget: true },
  vehicle_mg: { damage: 18, radius: 16, friendlyFire: false, singleTarget: true },
  sniper: { damage: 36, radius: 12, friendlyFire: false, singleTarget: true },
  machine_sniper: { damage: 48, radius: 12, friendlyFire: false, singleTarget: true },
  crawler_round: { damage: 18, radius: 12, friendlyFire: false, singleTarget: true },
  sticky: { damage: 50, radius: 20, friendlyFire: false, blast: true },
  micro_missile: { damage: 28.8, radius: 20, friendlyFire: false, blast: true },
  small_missile: { damage: 54, radius: 20, friendlyFire: false, blast: true },
  drone_bomb: { damage: 440, radius: 100, friendlyFire: true, blast: true },
  defense_cannon: { damage: 96, radius: 24, friendlyFire: true, blast: true },
  cannon: { damage: 48, radius: 36, friendlyFire: false, blast: true },
  antitank: { damage: 48, radius: 24, friendlyFire: false, blast: true },
  demolition: { damage: 440, radius: 100, friendlyFire: true, blast: true },
  grenade: { damage: 36, radius: 20, friendlyFire: true, blast: true },
  lab_cannon: {
    damage: 0,
    radius: 12,
    friendlyFire: false,
    singleTarget: true,
    armorHits: { heavy: 12 * 1.3, tank: 10 * 1.3, other: 8 * 1.3 },
    armorAccuracy: 0.8,
    personnelBlindRange: 70,
    visionRange: 600,
    attackRange: 600,
    personnelShotCycle: 16,
  },
  artillery: { damage: 60, radius: 48, friendlyFire: true, blast: true },
  rocket: { damage: 90, radius: 60, friendlyFire: true, blast: true },
  ambush: { damage: 12, radius: 38, friendlyFire: false },
};

export const LABORATORY = {
  health: 1200,
  /** Hit points restored per second. */
  regeneration: 5,
  /** Only shown to players: the share of a tank gun's damage that the walls take. */
  tankResistance: 0.95,
};

// The group holds the tables themselves, so a designer's values reach every reader of them.
register('combat', {
  weapons: WEAPONS,
  capabilities: CAPABILITIES,
  laboratory: LABORATORY,
  equipment: EQUIPMENT,
});
