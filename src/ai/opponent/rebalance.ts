import type { Actor, BattleState, OwnerId } from '../../records/battleTypes';

interface Crew {
  vehicles: Actor[];
  infantry: Actor[];
}

/**
 * Shares the infantry of each of the computer's groups out among the vehicles that it still has; soldiers of a player
 * follow only his own. Formations of players pair theirs by themselves, and leave everybody with a vehicle where he is.
 */
export function rebalance(s: BattleState): void {
  const groups = new Map<string, Map<OwnerId, Crew>>();
  for (const group of s.enemyGroups) groups.set(group.id, new Map());
  const shared = !s.networkFactionState;
  for (const a of s.enemies) {
    if (a.alive === false || !a.formationId) continue;
    if (a.type !== 'vehicle' && a.type !== 'infantry') continue;
    const crews = groups.get(a.formationId);
    if (!crews) continue;
    const owner = shared ? null : a.networkOwner;
    let crew = crews.get(owner);
    if (!crew) {
      crew = { vehicles: [], infantry: [] };
      crews.set(owner, crew);
    }
    (a.type === 'vehicle' ? crew.vehicles : crew.infantry).push(a);
  }
  for (const crews of groups.values()) for (const crew of crews.values()) pair(crew);
}

function pair({ vehicles, infantry }: Crew): void {
  const count = vehicles.length;
  for (let i = 0; i < infantry.length; i++) {
    infantry[i].escortId = count > 0 ? vehicles[i % count].id : null;
    infantry[i].escortSlot = count > 0 ? Math.floor(i / count) : 0;
  }
}
