// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, ActorData, BattleState, Era, MovementProfile } from './battleTypes';

export function actor(s: BattleState, data: ActorData): Actor {
  throw new Error('not built yet: actor');
}

export function addRegiment(s: BattleState, baseGroup: number, arrival: boolean, groupEra?: Era): void {}

export function profile(a: Pick<Actor, 'type'>): MovementProfile {
  return a.type === 'infantry' || a.type === 'scout' || a.type === 'engineer' || a.type === 'robot'
    ? 'infantry'
    : 'vehicle';
}
