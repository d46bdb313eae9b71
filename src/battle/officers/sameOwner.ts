import type { OwnerId } from '../../records/battleTypes';

/** A formation without an owner is the same whether its owner is absent or null. */
export function sameOwner(a: OwnerId, b: OwnerId): boolean {
  return (a ?? null) === (b ?? null);
}
