/*
 * Gives each companion a leader, derives a place around that leader or the barracks, and asks for
 * a route when the present goal is too far from it.
 */
import type { Actor, BattleState } from '../../records/battleTypes';
import { squaredDistance } from '../../rules/distances';
import { noise } from '../../rules/formations/stableNoise';
import { routeTo } from '../motion/routeRequests';
import { BASES } from '../state/battleTables';
import { offTheEdge } from '../stations/stationPlacement';

/**
 * Robots and drones stay near their leader, or near their barracks when no vehicle is left to follow. No battle of ours
 * raises any: they come with battles of other hosts.
 */
export function autonomousOrders(s: BattleState): void {
  for (const companion of s.autonomous) {
    const leader = leaderOf(s, companion);
    // The stored id is what `leaderOf` tries first on the next pass, so a companion keeps a living
    // leader even when another vehicle comes nearer.
    companion.leaderId = leader?.id ?? null;
    if (leader) companion.formationId = leader.formationId;
    const anchor = leader ?? BASES[companion.team];
    const heading = leader?.heading ?? (companion.team === 0 ? 0 : Math.PI);
    const distance = companion.flying ? 10 + noise(companion.id, 252) * 40 : 38;
    // Flyers hang directly behind; the others spread up to 0.9 radians to either side of the
    // heading. The noise is keyed by id, which keeps a companion's place steady between passes.
    const bearing = companion.flying ? heading + Math.PI : heading + (noise(companion.id, 251) - 0.5) * 1.8;
    const place = offTheEdge(
      anchor.x + Math.cos(bearing) * distance,
      anchor.y + Math.sin(bearing) * distance,
    );
    // A goal within 25 of the place is kept, which spares a new route for each small move of the
    // leader. A running reaction keeps its own goal.
    if (!companion.reaction && squaredDistance(companion.goal, place) > 25 * 25) routeTo(s, companion, place);
  }
}

function leaderOf(s: BattleState, companion: Actor): Actor | null {
  const leader = companion.leaderId ? s.actorIndex.get(companion.leaderId) : undefined;
  if (leader && leader.alive !== false) return leader;
  let nearest: Actor | null = null;
  let best = Number.POSITIVE_INFINITY;
  for (const side of [s.units, s.enemies]) {
    for (const v of side) {
      if (v.type !== 'vehicle' || v.alive === false) continue;
      if (v.team !== companion.team || v.era !== companion.era) continue;
      const distance = squaredDistance(companion, v);
      if (distance >= best) continue;
      nearest = v;
      best = distance;
    }
  }
  return nearest;
}
