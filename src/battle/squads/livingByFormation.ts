import type { Actor } from '../../records/battleTypes';

/** The living actors of one list by formation id; formations without any are missing. */
export function livingByFormation(actors: readonly Actor[]): Map<string, Actor[]> {
  const groups = new Map<string, Actor[]>();
  for (const a of actors) {
    if (a.alive === false || !a.formationId) continue;
    const members = groups.get(a.formationId);
    if (members) members.push(a);
    else groups.set(a.formationId, [a]);
  }
  return groups;
}
