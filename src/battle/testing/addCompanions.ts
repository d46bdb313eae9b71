/*
 * Adds six companions to the battle, each placed just behind one of the given vehicles and tied to
 * it by its id and formation.
 */
import type { Actor, BattleState, Team } from '../../records/battleTypes';
import { actor } from '../state/actorFactory';

/** Gives a side four robots and two drones that follow its vehicles in turn. */
export function addCompanions(s: BattleState, vehicles: readonly Actor[], team: Team): void {
  if (vehicles.length === 0) return;
  for (let i = 0; i < 6; i++) {
    // With four vehicles the leaders are 0, 1, 2, 3, 0, 1, so the drones go with the first two.
    const leader = vehicles[i % vehicles.length];
    const type = i < 4 ? 'robot' : 'drone';
    const companion = actor(s, {
      id: `${type}_${s.actorSequence++}`,
      type,
      role: type,
      team,
      era: '2030',
      x: leader.x - 18,
      y: leader.y + (i - 2) * 12,
      leaderId: leader.id,
      formationId: leader.formationId,
      moveSpeed: 27,
    });
    s.autonomous.push(companion);
  }
}
