import type { Actor, ActorData, BattleState, Team } from '../../records/battleTypes';
import { actor } from '../state/actorFactory';
import { create } from '../state/createBattle';

/** A running match against the computer with nobody on the field. */
export function emptyMatch(): BattleState {
  const s = create();
  s.units = [];
  s.phase = 'running';
  s.matchEnabled = true;
  return s;
}

let next = 0;

/** Puts an actor on the field: a rifleman unless the data say otherwise. */
export function field(s: BattleState, team: Team, data: Partial<ActorData> = {}): Actor {
  const a = actor(s, {
    id: `test_${next++}`,
    type: 'infantry',
    role: 'rifle',
    x: 2265,
    y: 1170,
    ...data,
    team,
  });
  const ground = team === 0 ? s.units : s.enemies;
  (a.type === 'scout' ? s.scouts : ground).push(a);
  return a;
}
