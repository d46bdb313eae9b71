import type { Actor } from '../../records/battleTypes';

type Recruit = Pick<Actor, 'id' | 'team' | 'type'> & Partial<Pick<Actor, 'escortId'>>;

export interface AllocationResult {
  /** Actor → player. */
  allocations: Map<string, string>;
  /** For each player, in the order given: actors, groups with guns and groups with launchers. */
  loads: number[];
  artillery: number[];
  rockets: number[];
}

const MOST_PLAYERS = 3;

/** Shares a count out among players as evenly as it goes; the first ones get what is over. */
export function divide(total: number, players: number): number[] {
  const countable = Number.isSafeInteger(total) && total >= 0 && Number.isInteger(players);
  if (!countable || players < 1 || players > MOST_PLAYERS) throw new Error('Invalid allocation');
  return Array.from(
    { length: players },
    (_, i) => Math.floor(total / players) + (i < total % players ? 1 : 0),
  );
}

/**
 * Deals a side's actors to its players. Whoever escorts somebody goes with him; guns and launchers are spread first,
 * then everybody gets about as many.
 */
export function allocateIntactSquads(
  actors: readonly Recruit[],
  playerIds: readonly string[],
): AllocationResult {
  const seats = playerIds.length;
  if (seats < 1 || seats > MOST_PLAYERS || new Set(playerIds).size < seats)
    throw new Error('Invalid players');
  const places = new Map(actors.map(({ id }, i) => [id, i]));
  if (places.size < actors.length) throw new Error('Duplicate actor');
  if (actors.some(({ team }) => team !== actors[0].team)) throw new Error('Allocate one side at a time');

  const zeros = () => Array<number>(seats).fill(0);
  const loads = zeros();
  const artillery = zeros();
  const rockets = zeros();
  const allocations = new Map<string, string>();
  for (const squad of squadsOf(actors, places)) {
    const counted = has(squad, 'rocket') ? rockets : has(squad, 'artillery') ? artillery : null;
    const seat = leastBurdened(counted ?? loads, loads);
    for (const { id } of squad) allocations.set(id, playerIds[seat]);
    loads[seat] += squad.length;
    if (counted) counted[seat]++;
  }
  return { allocations, loads, artillery, rockets };
}

/** Everybody with those who escort him and who escort these, the largest groups first. */
function squadsOf(actors: readonly Recruit[], places: ReadonlyMap<string, number>): Recruit[][] {
  const leaders = actors.map((_, i) => i);
  const leaderOf = (i: number) => {
    let at = i;
    while (leaders[at] !== at) {
      leaders[at] = leaders[leaders[at]];
      at = leaders[at];
    }
    return at;
  };
  actors.forEach(({ escortId }, i) => {
    const escorted = escortId ? places.get(escortId) : undefined;
    if (escorted !== undefined) leaders[leaderOf(i)] = leaderOf(escorted);
  });
  const squads = new Map<number, Recruit[]>();
  actors.forEach((actor, i) => {
    const leader = leaderOf(i);
    const squad = squads.get(leader);
    if (squad) squad.push(actor);
    else squads.set(leader, [actor]);
  });
  return [...squads.values()].sort((a, b) => b.length - a.length || (a[0].id < b[0].id ? -1 : 1));
}

function has(squad: readonly Recruit[], type: Actor['type']): boolean {
  return squad.some((member) => member.type === type);
}

function leastBurdened(counts: readonly number[], loads: readonly number[]): number {
  let best = 0;
  for (let i = 1; i < counts.length; i++) {
    if (counts[i] < counts[best] || (counts[i] === counts[best] && loads[i] < loads[best])) best = i;
  }
  return best;
}
