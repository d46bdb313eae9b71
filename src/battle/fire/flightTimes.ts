import type { WeaponKind } from '../../records/battleTypes';
import { noise } from '../../rules/formations/stableNoise';
import type { Shooter } from './shooter';

/** Seconds in the air, whatever the range, where they don't follow from the shooter's era. */
const FIXED_TIMES: Partial<Record<WeaponKind, number>> = {
  rocket: 2.8,
  demolition: 6,
  grenade: 0.55,
  drone_bomb: 0.55,
  small_missile: 0.8 / 1.5,
  crawler_round: 0.55 / 2 / 1.5,
  sticky: 0.6,
  micro_missile: 0.7,
};

/** Shells of one gun take different times, so that a battery's salvo doesn't land as one. */
export function flightTime(shooter: Shooter, kind: WeaponKind): number {
  if (kind === 'artillery') return 2.05 + 0.45 * noise(shooter.id, shooter.shotsFired ?? 0);
  const fixed = FIXED_TIMES[kind];
  if (fixed !== undefined) return fixed;
  const seconds = kind === 'lab_cannon' || kind === 'machine_sniper' ? 0.3 : 0.55;
  return shooter.era === '2030' ? seconds / 2 : seconds;
}
