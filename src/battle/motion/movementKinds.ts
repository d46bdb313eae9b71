import type { Actor } from '../../records/battleTypes';

/** Drives: it turns and accelerates like a vehicle. */
export function isMotor(a: Actor): boolean {
  return a.type === 'vehicle' || a.type === 'artillery' || a.type === 'rocket';
}

/** Guns and launchers, which fire from far behind. */
export function isGun(a: Actor): boolean {
  return a.type === 'artillery' || a.type === 'rocket';
}

/** People on foot; the machines among the infantry are none. */
export function isPersonnel(a: Actor): boolean {
  return (a.type === 'infantry' || a.type === 'scout' || a.type === 'engineer') && !a.modernRole;
}
