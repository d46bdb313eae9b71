/*
 * Checks the texts that the career pages show, without drawing them: the ladders against the
 * tables, and the player's figures against records that cleanAccount makes.
 */
import { expect, test } from 'vitest';
import { cleanAccount } from '../account/accountRecord';
import { careerMetrics, ladderRows } from './careerLadder';
import { settlementMetrics } from './settlementRecord';

// Row 5 asks for 24 battles, hence 24 × 15 = 360 experience, and 810 seconds read 13:30. The last
// medal asks for 165 × 6 = 990 merit.
test('the ladders say what each level asks for, and nothing where there is no limit', () => {
  const ranks = ladderRows('rank');
  expect(ranks).toHaveLength(10);
  expect(ranks[0]).toEqual(['见习预备役', '0', '0', '0%', '—', '—']);
  expect(ranks[5]).toEqual(['上士', '360', '24', '45%', '1.50', '13:30']);
  expect(ladderRows('medal')[9]).toEqual(['10', '990', '165', '65%', '48%']);
});

test('a player without a battle has rates of nothing, and no name until he types one', () => {
  const { career } = cleanAccount(null);
  expect(careerMetrics(career, ' ').map(([, value]) => value)).toEqual(['—', 0, '0.0%', '—', '—', '0.0%']);
  expect(careerMetrics(career, ' 老张 ')[0]).toEqual(['玩家', '老张']);
});

// Rank 9 is the last row, while medal 2 has a next one at 15 × 6 = 90. The ratio is 30 / 40, and
// 150 seconds over 2 victories make 1:15.
test('the record adds up all battles, and knows when there is nothing more to reach', () => {
  const counts = { battles: 8, wins: 2, own: 30, enemy: 40, wonSeconds: 150, highDamage: 1 };
  const points = { experiencePoints: 1700, meritPoints: 70, competitive: 4, escapes: 1 };
  const { career, totals } = cleanAccount({ career: { ...counts, ...points, rank: 9, medal: 2 } });
  expect(settlementMetrics({ career, totals })).toEqual([
    ['经验分 · 大将', '1700 分 · 最高级'],
    ['战功分 · 军功章 3 级', '70 分 · 下一级 90 分'],
    ['逃离 / 竞争对战', '1 / 4'],
    ['逃离率', '25.0%'],
    ['历次结算金币', 0],
    ['有效作战 / 胜局', '8 / 2'],
    ['胜率 / 高战损率', '25.0% / 12.5%'],
    ['战损比 / 平均胜利用时', '0.75 / 1:15'],
  ]);
});
