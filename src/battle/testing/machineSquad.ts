import { isMachine, type Machine } from '../../ai/machines/machineCatalogue';
import type { Actor, BattleState, FactionId, Point, Team } from '../../records/battleTypes';
import { field } from './smallMatch';

export interface MachineSquad {
  vehicle: Actor;
  /** By slot: the drone, two dogs, two machines of the faction. */
  machines: Machine[];
}

/** A tank of 2030 with its five machines, all in one place. */
export function machineSquad(s: BattleState, team: Team, faction: FactionId, place: Point): MachineSquad {
  const shared = { ...place, faction, era: '2030', formationId: `squad_${team}` } as const;
  const vehicle = field(s, team, { ...shared, type: 'vehicle', role: 'tank', heading: 0 });
  const machines = [0, 1, 2, 3, 4].map((escortSlot) => {
    const machine = field(s, team, { ...shared, escortSlot, escortId: vehicle.id });
    if (!isMachine(machine)) throw new Error('No machine');
    return machine;
  });
  return { vehicle, machines };
}
