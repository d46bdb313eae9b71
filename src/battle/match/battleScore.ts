import type { BattleState, ScoreKind, ScoreRow, ScoreTable } from '../../records/battleTypes';

/** What the loss of one of a kind is worth to the other side. */
const scoreRules: readonly Pick<ScoreRow, 'id' | 'label' | 'value'>[] = [
  { id: 'infantry', label: '士兵', value: 1 },
  { id: 'vehicles', label: '坦克／装甲', value: 5 },
  { id: 'robots', label: '战斗机器', value: 2.5 },
  { id: 'drones', label: '战斗无人机', value: 2.5 },
  { id: 'specialUnits', label: '特色机器', value: 5 },
  { id: 'scoutPeople', label: '侦察单位', value: 0.5 },
  { id: 'artillery', label: '火炮', value: 10 },
  { id: 'rockets', label: '火箭炮', value: 25 },
  { id: 'engineers', label: '工兵', value: 1 },
  { id: 'aircraft', label: '侦察机', value: 5 },
];

/** The score of both sides, the dearest kinds first. */
export function battleScore(s: BattleState): ScoreTable {
  // Battles saved before the score kept its own count have only their losses.
  const [own, enemy] = s.defeatScoreLosses ?? [s.losses, s.enemyLosses];
  const rows = scoreRules.map(
    (rule): ScoreRow => ({ ...rule, counts: [lost(enemy, rule.id), lost(own, rule.id)] }),
  );
  rows.sort((a, b) => b.value - a.value);
  const totals: ScoreTable['totals'] = [0, 0];
  for (const { value, counts } of rows) {
    totals[0] += value * counts[0];
    totals[1] += value * counts[1];
  }
  return { rows, totals };
}

function lost(losses: Partial<Record<ScoreKind, number>>, kind: ScoreKind): number {
  return losses[kind] ?? 0;
}
