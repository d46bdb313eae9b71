import type { InfantryRole, VehicleRole } from '../../records/battleTypes';

// What every regiment consists of, on either side. Loadouts count its places: first the vehicles, then the soldiers.

/** Roles of its ten vehicles. */
export const VEHICLES: readonly VehicleRole[] = [
  'heavy',
  'heavy',
  'heavy',
  'tank',
  'tank',
  'tank',
  'ifv',
  'ifv',
  'antitank_vehicle',
  'recon_vehicle',
];

/** Soldiers behind one vehicle. */
export const SQUAD = 5;

/** Roles of its fifty soldiers, squad by squad. */
export const SOLDIERS: readonly InfantryRole[] = [
  ...many(35, 'rifle'),
  ...many(8, 'machinegun'),
  ...many(5, 'antitank'),
  ...many(2, 'field_engineer'),
];

export const REGIMENT_SIZE = VEHICLES.length + SOLDIERS.length;

function many(count: number, role: InfantryRole): InfantryRole[] {
  return Array.from({ length: count }, () => role);
}
