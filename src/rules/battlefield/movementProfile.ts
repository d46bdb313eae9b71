import type { Actor, MovementProfile } from '../../records/battleTypes';

/** How an actor moves over the ground. */
export function movementProfile(a: Pick<Actor, 'type'>): MovementProfile {
  const onFoot = a.type === 'infantry' || a.type === 'scout' || a.type === 'engineer' || a.type === 'robot';
  return onFoot ? 'infantry' : 'vehicle';
}
