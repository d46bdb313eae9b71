import type { BattleModel } from '../../battle/battleModel';
import type { Team } from '../../records/battleTypes';
import type { CombatTally, RecordingMeta } from '../recordingTypes';
import { duration, factionLabel, statusText, winnerOf } from './recordingTexts';

/** Name of the row, then one value for each side. */
export type ScoreRow = [name: string, own: string, enemy: string];

type Value = string | number | null | undefined;

const COMBAT: readonly [string, keyof CombatTally][] = [
  ['击毁单位', 'kills'],
  ['有效伤害', 'damage'],
  ['发射次数', 'shots'],
];

const LOSSES = [
  ['战车损失', 'vehicles'],
  ['步兵损失', 'infantry'],
  ['侦察兵损失', 'scoutPeople'],
  ['机器损失', 'robots'],
  ['无人机损失', 'drones'],
  ['火炮损失', 'artillery'],
  ['火箭炮损失', 'rockets'],
  ['飞机损失', 'aircraft'],
  ['工程师损失', 'engineers'],
] as const;

/** Both sides of a recorded battle, row by row; the first row names them. */
export function scoreRows(meta: RecordingMeta, model: Pick<BattleModel, 'FACTIONS'>): ScoreRow[] {
  const { casualties, combat, labs, opponent, player, research, result, stats, survivors } = meta;
  const lost = casualties ?? [result?.ownLosses ?? stats?.losses, result?.enemyLosses ?? stats?.enemyLosses];
  const row = (name: string, value: (team: Team) => Value): ScoreRow => [
    name,
    shown(value(0)),
    shown(value(1)),
  ];
  return [
    [
      '战绩对比',
      `${player || '己方'} · ${factionLabel(model, meta.faction)}`,
      `${opponent || '电脑'} · ${factionLabel(model, meta.enemyFaction)}`,
    ],
    row('结果', (team) => resultOf(meta, team)),
    row('作战时间', () => duration(meta.duration)),
    row('存活单位', (team) => survivors?.[team]),
    ...COMBAT.map(([name, kind]) => row(name, (team) => whole(combat?.[team]?.[kind]))),
    ...LOSSES.map(([name, kind]) => row(name, (team) => lost[team]?.[kind])),
    row('研究完成', (team) => research?.[team]),
    row('存活研究所', (team) => labs?.[team]),
  ];
}

function resultOf(meta: RecordingMeta, team: Team): string {
  const winner = winnerOf(meta);
  if (winner === undefined) return statusText(meta);
  return winner === null ? '平局' : winner === team ? '胜利' : '失败';
}

function whole(value: number | undefined): number | undefined {
  return value === undefined ? undefined : Math.round(value);
}

function shown(value: Value): string {
  return value == null ? '未记录' : String(value);
}

export function scoreTable(rows: readonly ScoreRow[]): HTMLTableElement {
  const table = document.createElement('table');
  table.className = 'battle-score';
  rows.forEach((cells, i) => {
    const row = (i === 0 ? table.createTHead() : (table.tBodies[0] ?? table.createTBody())).insertRow();
    cells.forEach((text, column) => {
      const isHeading = i === 0 || column === 0;
      const cell = document.createElement(isHeading ? 'th' : 'td');
      if (isHeading) cell.setAttribute('scope', i === 0 ? 'col' : 'row');
      cell.textContent = text;
      row.append(cell);
    });
  });
  return table;
}
