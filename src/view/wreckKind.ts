import { isTankRole } from '../rules/combat/vehicleRoles';

export type WreckKind = 'tank' | 'armor' | 'vehicle';

/** What a wreck looks like where wrecks are drawn in detail. */
export function wreckKind(wreck: { era?: string; role?: string }): WreckKind {
  if (wreck.era === '2030' || isTankRole(wreck.role)) return 'tank';
  return wreck.role === 'carrier' ? 'armor' : 'vehicle';
}
