import type { Actor, BattleState } from '../../records/battleTypes';

/**
 * The soldiers of a lost vehicle join those of its group that have the fewest. Everybody else stays with his own: dealt
 * out anew after each loss, a whole group would change places again and again.
 */
export function adoptEscorts(s: BattleState, lost: Actor): void {
  const slots = new Map<Actor, Set<number>>();
  for (const a of s.enemies) if (isComrade(s, a, lost) && a.type === 'vehicle') slots.set(a, new Set());
  const orphans: Actor[] = [];
  for (const a of s.enemies) {
    if (!isComrade(s, a, lost) || a.type !== 'infantry') continue;
    const vehicle = a.escortId ? s.actorIndex.get(a.escortId) : undefined;
    const squad = vehicle && slots.get(vehicle);
    if (squad) squad.add(a.escortSlot ?? 0);
    else orphans.push(a);
  }
  for (const a of orphans) join(a, slots);
}

/** Soldiers of a player follow only his own vehicles. */
function isComrade(s: BattleState, a: Actor, lost: Actor): boolean {
  if (a.alive === false || a.formationId !== lost.formationId) return false;
  return !s.networkFactionState || a.networkOwner === lost.networkOwner;
}

function join(a: Actor, slots: ReadonlyMap<Actor, Set<number>>): void {
  let smallest: [Actor, Set<number>] | undefined;
  for (const squad of slots) if (!smallest || squad[1].size < smallest[1].size) smallest = squad;
  a.escortId = smallest?.[0].id ?? null;
  a.escortSlot = 0;
  if (!smallest) return;
  while (smallest[1].has(a.escortSlot)) a.escortSlot++;
  smallest[1].add(a.escortSlot);
}
