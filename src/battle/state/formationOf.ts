import type { Actor, BattleState, Formation } from '../../records/battleTypes';

/** A computer group has few of a formation's fields before its first plan. */
type AnyFormation = Pick<Formation, 'id'> & Partial<Formation>;

/** The formation that an actor of either side belongs to. On a command view `formations` are the other side's. */
export function formationOf(s: BattleState, a: Actor): AnyFormation | null {
  if (!a.formationId) return null;
  const own = a.team === (s.commandTeam ?? 0);
  const formations: readonly AnyFormation[] = own
    ? s.formations
    : (s.networkEnemyFormations ?? s.enemyGroups);
  for (const f of formations) if (f.id === a.formationId) return f;
  return null;
}
