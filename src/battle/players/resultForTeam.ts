import type { BattleResult, Team } from '../../records/battleTypes';

/** The result as a team sees it; the battle itself counts from the left side. */
export function resultForTeam(result: BattleResult | null, team: Team): BattleResult | null {
  if (team === 0 || !result) return result;
  const { outcome, score } = result;
  return {
    ...result,
    outcome: outcome === 'victory' ? 'defeat' : outcome === 'defeat' ? 'victory' : outcome,
    score: {
      ...score,
      rows: score.rows.map((row) => ({ ...row, counts: exchanged(row.counts) })),
      totals: exchanged(score.totals),
    },
    protectedResearch: exchanged(result.protectedResearch),
    ownLosses: result.enemyLosses,
    enemyLosses: result.ownLosses,
  };
}

function exchanged<T>([own, other]: readonly [T, T]): [T, T] {
  return [other, own];
}
