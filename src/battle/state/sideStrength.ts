import type { Actor } from '../../records/battleTypes';

/** What a side has left. */
export interface Strength {
  /** Everybody but aircraft and engineers. */
  alive: number;
  armor: number;
  forces: number;
}

const SPENT_ARMOR = 3;
const SPENT_FORCES = 20;

export function nobody(): Strength {
  return { alive: 0, armor: 0, forces: 0 };
}

/** Adds one of the living to his side. */
export function count(side: Strength, { type, role, modernRole }: Actor): void {
  side.alive++;
  if ((type !== 'vehicle' && type !== 'infantry') || role === 'recon_vehicle') return;
  if (type === 'vehicle') side.armor++;
  if (modernRole !== 'recon_drone') side.forces++;
}

/** Whether so little is left that the side can't win any more. */
export function isSpent({ armor, forces }: Strength): boolean {
  return armor <= SPENT_ARMOR && forces <= SPENT_FORCES;
}
