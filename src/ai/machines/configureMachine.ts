import type { Actor, FactionId, MachineRole } from '../../records/battleTypes';
import { factionSpec, MACHINE_GUNS, spec } from './machineCatalogue';

/** How much faster than its vehicle a drone flies. */
export const DRONE_MOBILITY = 1.5;

/** Turns a soldier of 2030 into the machine of his place behind a vehicle; it leaves the workshop intact. */
export function configureMachine(
  a: Partial<Actor>,
  slot: number,
  tankMobility = a.mobilityFactor ?? 1,
): void {
  if (a.era !== '2030' || a.type !== 'infantry') return;
  const modernRole = roleInSlot(slot, a.faction);
  const row = spec({ modernRole, faction: a.faction ?? null });
  a.modernRole = modernRole;
  a.role = 'antitank';
  a.label = row.label;
  a.maxHp = row.hp;
  a.hp = row.hp;
  a.visionRange = row.vision;
  a.attackRange = row.range;
  a.accuracy = row.accuracy;
  a.flying = row.flying ?? false;
  a.reloadSeconds = MACHINE_GUNS[modernRole]?.reloadSeconds ?? row.reload ?? 1;
  a.mobilityFactor = modernRole === 'combat_drone' ? tankMobility * DRONE_MOBILITY : tankMobility;
  a.moveSpeed = 34;
  a.exoskeleton = modernRole === 'moto';
  a.grenades = 0;
  a.charges = modernRole === 'dog' ? 1 : 0;
  a.bombs = modernRole === 'combat_drone' ? 1 : 0;
  a.shieldHp = row.shieldHp ?? 0;
  a.maxShieldHp = row.shieldHp ?? 0;
}

function roleInSlot(slot: number, faction: FactionId | null | undefined): MachineRole {
  if (slot === 0) return 'combat_drone';
  return slot <= 2 ? 'dog' : factionSpec(faction).role;
}
