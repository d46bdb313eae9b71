import type { Actor, InfantryRole, VehicleRole } from '../../records/battleTypes';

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

/** Who goes ahead in a formation, and whom it shares out first: the best protected, and the strongest. */
export const STRENGTH: Readonly<
  Record<VehicleRole | InfantryRole, Readonly<Pick<Actor, 'firepower' | 'defense'>>>
> = {
  heavy: { firepower: 7, defense: 10 },
  tank: { firepower: 6, defense: 6 },
  ifv: { firepower: 4, defense: 6 },
  antitank_vehicle: { firepower: 4, defense: 6 },
  recon_vehicle: { firepower: 4, defense: 6 },
  rifle: { firepower: 1, defense: 1 },
  machinegun: { firepower: 1, defense: 1 },
  antitank: { firepower: 2, defense: 1 },
  field_engineer: { firepower: 1, defense: 1 },
};

export const REGIMENT_SIZE = VEHICLES.length + SOLDIERS.length;

function many(count: number, role: InfantryRole): InfantryRole[] {
  return Array.from({ length: count }, () => role);
}
