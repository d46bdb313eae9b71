import type { Actor } from '../../records/battleTypes';

/** Whoever only looks around: no threat to guns and barracks, and no weight when armour is shared out. */
export function isReconnaissance({ type, role, modernRole, recon }: Actor): boolean {
  if (recon || type === 'scout' || modernRole === 'recon_drone') return true;
  return role === 'recon' || role === 'recon_vehicle';
}
