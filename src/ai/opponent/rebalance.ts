import type { Actor, BattleState, OwnerId } from '../../records/battleTypes';

interface Crew {
  vehicles: Actor[];
  infantry: Actor[];
}

/**
 * Shares the infantry of each group out among the vehicles that it still has, also of one that is still arriving.
 * Soldiers of a player follow only his own vehicles.
 */
export function rebalance(s: BattleState): void {
  const groups = new Map<string, Map<OwnerId, Crew>>();
  const shared = !s.networkFactionState;
  for (const a of s.enemies) {
    if (a.alive === false || !a.formationId) continue;
    if (a.type !== 'vehicle' && a.type !== 'infantry') continue;
    let crews = groups.get(a.formationId);
    if (!crews) {
      crews = new Map();
      groups.set(a.formationId, crews);
    }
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
