/*
 * Shares the infantry of each formation among its living vehicles and computes the place of each
 * escort. `pairEscorts` sorts units into columns, `formSquads` fixes how many soldiers each
 * vehicle may take, and `pairColumn` fills those places, keeping existing pairs where it can.
 * `numberEscorts` then writes the result to the soldiers, and `escortPoint` reads the slot it
 * assigned.
 */
import type { Actor, BattleState, Era, OwnerId, Point } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { clamp } from '../../rules/clamp';
import { noise } from '../../rules/formations/stableNoise';

/** Gives every soldier a vehicle of his formation to follow, and his place behind it. */
export function pairEscorts(s: BattleState, groupEra: Era | null = null): void {
  const columns = new Map<string, Column>();
  for (const f of s.formations) {
    if (!groupEra || f.era === groupEra) columns.set(f.id, { vehicles: [], infantry: [] });
  }
  for (const u of s.units) {
    if (u.alive === false || !u.formationId) continue;
    // Units of a formation left out by the era filter find no column and keep their present
    // pairing.
    const column = columns.get(u.formationId);
    if (u.type === 'vehicle') column?.vehicles.push(u);
    else if (u.type === 'infantry') column?.infantry.push(u);
  }
  const byOwner = Boolean(s.networkFactionState);
  for (const column of columns.values()) pairColumn(column, byOwner);
}

/** Where a soldier stands behind his vehicle, or behind the place to which it is driving. */
export function escortPoint(u: Actor, v: Actor, atGoal = false): Point {
  const heading = v.aimHeading ?? v.defenseHeading ?? v.heading ?? 0;
  const slot = u.escortSlot ?? 0;
  // Slots fill rows of three, with noise by id loosening them. Slot 4 is the middle of the second
  // row: 36 to 54 behind and at most 8 to either side.
  const behind = 22 + Math.floor(slot / 3) * 14 + noise(u.id, 91) * 18;
  const lateral = ((slot % 3) - 1) * 13 + (noise(u.id, 92) - 0.5) * 16;
  const { x, y } = atGoal ? v.goal : v;
  const cos = Math.cos(heading);
  const sin = Math.sin(heading);
  return {
    x: clamp(x - cos * behind - sin * lateral, 35, WIDTH - 35),
    y: clamp(y - sin * behind + cos * lateral, 35, HEIGHT - 35),
  };
}

interface Column {
  vehicles: Actor[];
  infantry: Actor[];
}

interface Squad {
  vehicle: Actor;
  owner: OwnerId;
  capacity: number;
  escorts: Actor[];
}

/** A soldier stays with his vehicle while it has room; the others take the nearest one that has. */
function pairColumn({ vehicles, infantry }: Column, byOwner: boolean): void {
  const squads = formSquads(vehicles, infantry, byOwner);
  const waiting: Actor[] = [];
  // Soldiers who can stay are placed before anyone else is assigned, so a newcomer cannot take the
  // place of a man already with his vehicle.
  for (const u of infantry) {
    const squad = u.escortId ? squads.get(u.escortId) : undefined;
    if (squad && takes(squad, u, byOwner)) squad.escorts.push(u);
    else waiting.push(u);
  }
  for (const u of waiting) {
    const squad = nearestSquad(squads, u, byOwner);
    if (squad) squad.escorts.push(u);
    else u.escortId = null;
  }
  for (const squad of squads.values()) numberEscorts(squad);
}

/** Shares the soldiers out evenly; players who share a formation keep their own. */
function formSquads(
  vehicles: readonly Actor[],
  infantry: readonly Actor[],
  byOwner: boolean,
): Map<string, Squad> {
  const shares = new Map<OwnerId, { soldiers: number; vehicles: number; index: number }>();
  const shareOf = (u: Actor) => {
    // Without ownership everybody falls under the one key null and shares a single count.
    const owner = byOwner ? u.networkOwner : null;
    let share = shares.get(owner);
    if (!share) {
      share = { soldiers: 0, vehicles: 0, index: 0 };
      shares.set(owner, share);
    }
    return share;
  };
  // Both counts must be complete before the capacities are worked out below. A vehicle is counted
  // in its own share, so the division never meets zero.
  for (const u of infantry) shareOf(u).soldiers++;
  for (const v of vehicles) shareOf(v).vehicles++;

  const squads = new Map<string, Squad>();
  for (const vehicle of vehicles) {
    const share = shareOf(vehicle);
    // The remainder goes one each to the first vehicles: 50 over 9 gives 6 to the first five and 5
    // to the rest.
    const extra = share.index++ < share.soldiers % share.vehicles ? 1 : 0;
    const capacity = Math.floor(share.soldiers / share.vehicles) + extra;
    squads.set(vehicle.id, { vehicle, owner: vehicle.networkOwner, capacity, escorts: [] });
  }
  return squads;
}

function takes(squad: Squad, u: Actor, byOwner: boolean): boolean {
  return squad.escorts.length < squad.capacity && (!byOwner || squad.owner === u.networkOwner);
}

function nearestSquad(squads: Map<string, Squad>, u: Actor, byOwner: boolean): Squad | null {
  let best: Squad | null = null;
  let bestDistance = Number.POSITIVE_INFINITY;
  for (const squad of squads.values()) {
    if (!takes(squad, u, byOwner)) continue;
    const dx = squad.vehicle.x - u.x;
    const dy = squad.vehicle.y - u.y;
    const distance = dx * dx + dy * dy;
    // At equal distance the squad found first wins.
    if (distance >= bestDistance) continue;
    best = squad;
    bestDistance = distance;
  }
  return best;
}

function numberEscorts({ vehicle, escorts }: Squad): void {
  for (let slot = 0; slot < escorts.length; slot++) {
    const u = escorts[slot];
    // Slots are renumbered on each pairing, which closes the gaps left by the fallen.
    u.escortSlot = slot;
    u.orphan = false;
    // A soldier who kept his vehicle also keeps his patrol; the resets below concern only a change
    // of vehicle, since a patrol belongs to the old one.
    if (u.escortId === vehicle.id) continue;
    u.escortId = vehicle.id;
    u.escortRejoin = true;
    u.patrolJob = null;
    u.machinePatrol = null;
    u.machineRouteAt = 0;
  }
}
