import type { Actor, OwnerId } from '../records/battleTypes';

type Owned = Pick<Actor, 'owner' | 'networkOwner'>;

/** The player for whom a unit was raised. */
export function raisedFor({ owner, networkOwner }: Owned): OwnerId {
  return owner ?? networkOwner;
}

/** Whether a player may command a unit. A gun that has changed hands names its first player and its present one. */
export function isOwnedBy({ owner, networkOwner }: Owned, player: OwnerId): boolean {
  return owner === player || networkOwner === player;
}

/** A formation without an owner is the same whether its owner is absent or null. */
export function sameOwner(a: OwnerId, b: OwnerId): boolean {
  return (a ?? null) === (b ?? null);
}
