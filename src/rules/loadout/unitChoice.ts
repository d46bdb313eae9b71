import type { Era, FactionId, InfantryRole, VehicleRole } from '../../records/battleTypes';
import { SOLDIERS, SQUAD, VEHICLES } from '../combat/regimentMakeup';
import type { MachineChoice, RosterRole } from './unitTables';
import { armor, factions, infantry, modern } from './unitTables';

/** What a roster place makes of its actor; the machines of 2030 are told apart by their slot. */
export interface UnitChoice {
  faction: FactionId;
  role: VehicleRole | InfantryRole;
  modernSlot?: number;
}

const modernSlots: Readonly<Record<MachineChoice, number>> = { combat_drone: 0, dog: 1, special: 3 };

/** Reads a roster slot such as "soviet:tank"; null when the slot has no place for such a unit. */
export function unitChoice(value: unknown, era: string, index: number): UnitChoice | null {
  if (typeof value !== 'string') return null;
  const [faction = '', role = ''] = value.split(':');
  if (!(factions as readonly string[]).includes(faction)) return null;
  const machines = era === '2030' && index >= VEHICLES.length;
  const roles = index < VEHICLES.length ? armor : machines ? modern : infantry;
  if (!Object.hasOwn(roles, role)) return null;
  if (!machines) return { faction: faction as FactionId, role: role as UnitChoice['role'] };
  return { faction: faction as FactionId, role: 'antitank', modernSlot: modernSlots[role as MachineChoice] };
}

/** What the slots of a faction's own regiment hold, before a faction is chosen for each role. */
export function slotRole(era: Era, index: number): RosterRole {
  if (index < VEHICLES.length) return VEHICLES[index];
  const soldier = index - VEHICLES.length;
  if (era === '1970') return SOLDIERS[soldier];
  const place = soldier % SQUAD;
  if (place === 0) return 'combat_drone';
  return place < 3 ? 'dog' : 'special';
}
