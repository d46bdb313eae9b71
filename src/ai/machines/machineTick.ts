import type { Actor, BattleState, MachineAnchor } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import { due } from '../../rules/dueTime';
import type { ModernTickApi } from '../battleServices';
import { isMachine, type Machine } from './machineCatalogue';
import type { MachinePass } from './machinePass';
import { findMachineTargets } from './machineTargets';
import { actAlone, actInSquad } from './machineTurn';
import { startPatrol } from './patrolStart';
import { machineTargetable, stir } from './sightedTargets';

/** Ten times a second every machine of both sides acts, squad by squad. */
export function tickMachines(s: BattleState, api: ModernTickApi): void {
  const now = s.elapsed;
  if (!due(now, s.nextModernTick)) return;
  const dt = Math.min(0.2, s.lastModernTick === undefined ? 0.05 : now - s.lastModernTick);
  s.lastModernTick = now;
  s.nextModernTick = now + 0.1;
  const actors = api.livingActors(s);
  const squads = machineSquads(s, actors);
  if (squads.size === 0) return;
  const evading = s.formations.some((f) => f.evading);
  const targets = findMachineTargets(s, api.combatTargets(s, actors).entries);
  const pass = { api, targets, dt, evading };
  for (const squad of squads.values()) {
    const vehicle = livingVehicle(s, squad[0]);
    if (vehicle) startPatrol(s, squad, vehicle, api);
    else gather(s, squad);
    for (const machine of squad) if (!machine.barracksExit) act(s, machine, vehicle, pass);
  }
}

/** Those who act later in the same tick meet a frog where it has hopped, and a helicopter that has fired. */
function act(s: BattleState, machine: Machine, vehicle: Actor | null, pass: MachinePass): void {
  const { x, y } = machine;
  const hidden = machine.modernRole === 'helicopter' && !machineTargetable(s, machine);
  if (vehicle) actInSquad(s, machine, vehicle, pass);
  else actAlone(s, machine, pass);
  if (machine.x === x && machine.y === y && !(hidden && machineTargetable(s, machine))) return;
  stir(pass.targets[machine.team === 1 ? 0 : 1].all, machine, { x, y });
}

/** The machines by the vehicle that they escort; those without one by side and formation. */
function machineSquads(s: BattleState, actors: readonly Actor[]): Map<string, Machine[]> {
  const squads = new Map<string, Machine[]>();
  let last = '';
  let squad: Machine[] | undefined;
  for (const a of actors) {
    if (!isMachine(a)) continue;
    if (a.modernRole === 'helicopter') revealNearBarracks(s, a);
    const key = a.escortId || anchorKey(a);
    // Mostly they stand one after the other.
    if (key !== last) squad = squads.get(key);
    last = key;
    if (squad) {
      squad.push(a);
      continue;
    }
    squad = [a];
    squads.set(key, squad);
  }
  return squads;
}

/** Nothing stays hidden over a barracks. */
function revealNearBarracks(s: BattleState, helicopter: Machine): void {
  for (const base of s.bases) {
    if (!isWithin(helicopter, base, base.captureRadius)) continue;
    helicopter.revealedUntil = Math.max(helicopter.revealedUntil ?? 0, s.elapsed + 0.2);
    return;
  }
}

function livingVehicle(s: BattleState, { escortId }: Machine): Actor | null {
  const vehicle = escortId ? s.actorIndex.get(escortId) : undefined;
  return vehicle && vehicle.alive !== false ? vehicle : null;
}

/** Keeps on record where a squad without a vehicle is. */
function gather(s: BattleState, squad: readonly Machine[]): void {
  s.machineAnchors ??= new Map();
  const [first] = squad;
  const key = anchorKey(first);
  const anchor: MachineAnchor = s.machineAnchors.get(key) ?? {
    x: 0,
    y: 0,
    heading: first.team === 1 ? Math.PI : 0,
    alive: true,
  };
  anchor.x = squad.reduce((sum, machine) => sum + machine.x, 0) / squad.length;
  anchor.y = squad.reduce((sum, machine) => sum + machine.y, 0) / squad.length;
  s.machineAnchors.set(key, anchor);
}

function anchorKey({ team, formationId }: Machine): string {
  return `${team}:${formationId}`;
}
