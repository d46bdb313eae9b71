import type { Actor } from '../../records/battleTypes';

/**
 * Whoever only looks around takes no barracks, is no threat to guns, has no weight when armour is shared out, and
 * doesn't shine up with his regiment.
 */
export function isReconnaissance({ type, role, modernRole, recon }: Actor): boolean {
  if (recon || type === 'scout' || modernRole === 'recon_drone') return true;
  return role === 'recon' || role === 'recon_vehicle' || role === 'recon_drone';
}
