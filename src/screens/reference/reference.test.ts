/*
 * Runs the sentence about a result, the rows of both comparisons, the cutting into tables and the
 * search for a scale without drawing a page. The rows are built from the real catalogues of the
 * combat module, so a change to the game's balance can fail these expectations as well as a change
 * to the formatting. Rows are flattened to one line of text each, the label and then the values in
 * the order of FACTIONS.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoCombat } from '../../battle/combatModule';
import { FACTIONS } from '../../battle/state/battleTables';
import type { BattleResult, BattleState, Era } from '../../records/battleTypes';
import { largestScale } from './fitSheet';
import { summary } from './resultSentence';
import { cutRows } from './sheetTables';
import { unitRows } from './unitRows';
import { unitTabs } from './unitTabs';
import { ROWS_PER_WEAPON, weaponRows } from './weaponRows';

const catalogues = (era: Era) => FACTIONS.map(({ id }) => OrvaneRiVoCombat.reference(id, era));
const lines = (rows: ReturnType<typeof unitRows>) =>
  rows.map(({ label, values }) => `${label}: ${values.join(' | ')}`);

test('the sentence about a battle names whom the player fought', () => {
  const computer = { type: 'ai', name: '', difficulty: 'hard' };
  // A persona goes before the difficulty, a blank name gets the substitute, and the last case has
  // no opponent in its result.
  const cases: [Partial<BattleResult> | object, string][] = [
    [{ outcome: 'victory', persona: '疯子', opponent: computer }, '你击败了疯子（内部人AI）'],
    [{ outcome: 'defeat', persona: null, opponent: computer }, '强劲难度的AI击败了你'],
    [{ outcome: 'draw', opponent: { ...computer, type: 'player', name: ' ' } }, '你与Orvane厉害哦战成平局'],
    [{ outcome: 'victory', difficulty: 'normal' }, '你击败了小明'],
  ];
  for (const [result, sentence] of cases) {
    // For a result without an opponent these two fields decide: no computer, and a name that loses
    // its spaces.
    const state = { result, aiEnabled: false, opponentName: ' 小明 ' } as unknown as BattleState;
    expect(summary(state)).toBe(sentence);
  }
});

test('the machine of each faction is told by what it does in battle', () => {
  const rows = lines(unitRows(catalogues('2030'), 'special'));
  // The name and the first eleven properties that apply, in the order in which PROPERTIES lists
  // them.
  expect(rows.slice(0, 12)).toEqual([
    '单位: 战斗球 | 战斗块 | 机甲双轮 | 战斗蛙 | 无人隐身机 | 无人盾车',
    '生命值: 300 | 600 | 800 | 400 | 60 | 400',
    '弹匣装填时间: 6秒 | 6秒 | 6秒 | 6秒 | 6秒 | 6秒',
    '小队配备数量: 2 | 2 | 2 | 2 | 2 | 2',
    '常态被命中倍率: 20% | 15% | 50% | 25% | 60% | 90%',
    '轮巡完成后间隔: 3秒 | 3秒 | 3秒 | 1秒 | 3秒 | 0秒',
    '近身爆破 / 高爆弹: 无 | 无 | 无 | 无 | 无 | 无',
    '挡板生命值: 无 | 无 | 无 | 无 | 无 | 1200',
    '标记俯身被命中: 无 | 无 | 无 | 15% | 无 | 无',
    '巡逻速度倍率: 4–6 | 1–1.2 | 2–3 | 3–4 | 1.8–2.2 | 1.2–1.2',
    '每轮武器 / 间隔: 5枚 / 0.1秒 | 75发 / 15发每秒 | 2枚 / 1秒 | 5枚标记导弹 | 3枚 / 1秒 | 25发 / 0.4秒',
    '主武器: 粘性炸弹 | 近防穿甲弹 | 反坦克弹 | 微型导弹 | 小型对地导弹 | 穿甲机炮',
  ]);
});

test('what an era does not field has a name and nothing else', () => {
  const [name, ...rest] = unitRows(catalogues('1970'), 'robot');
  expect(name.values).toContain('机器狗');
  // In 1970 no faction has this unit available, so the set shrinks to the one substitute text.
  expect(new Set(rest.flatMap(({ values }) => values))).toEqual(new Set(['未列装']));
});

test.each(['1970', '2030'] as const)('every tab of %s opens a comparison without a gap', (era) => {
  const all = catalogues(era);
  const tabs = unitTabs(all[0]);
  expect(tabs).toHaveLength(era === '1970' ? 16 : 13);
  for (const { id } of tabs) {
    for (const { label, values } of unitRows(all, id)) {
      expect(values, label).toHaveLength(FACTIONS.length);
      // The last alternative catches a number that was not cut to two decimals.
      expect(values.join(), label).not.toMatch(/undefined|NaN|null|\.\d{3}/);
    }
  }
});

test('weapons do the damage of those who carry them, and a faction’s own rounds their own', () => {
  const rows = lines(weaponRows(catalogues('2030'), '2030'));
  // 18 weapons at three rows each.
  expect(rows).toHaveLength(54);
  expect(rows).toContain(`穿甲机炮 · 击毁命中数: ${FACTIONS.map(() => '重15.6/中13/装10.4发').join(' | ')}`);
  // The round of the Russian machine is weaker than that of its gun in other hands.
  expect(rows).toContain('近防穿甲弹 · 基础伤害: 18 | 5 | 18 | 18 | 18 | 18');
  expect(rows).toContain(`火箭弹 · 作用半径: ${FACTIONS.map(() => '90').join(' | ')}`);
});

test('the three rows of a weapon stay in one table', () => {
  const rows = weaponRows(catalogues('1970'), '1970');
  for (const tables of [1, 2, 3]) {
    const cut = cutRows(rows, tables, ROWS_PER_WEAPON);
    // Joined again, the parts must give the same rows in the same order, with none lost or
    // repeated.
    expect(cut.flat()).toEqual(rows);
    expect(cut.map((part) => part.length % ROWS_PER_WEAPON)).toEqual(cut.map(() => 0));
  }
});

test('a sheet that is too long shrinks until it just fits', () => {
  expect(largestScale(() => true)).toBe(1);
  // Eight halvings of the span from 0.1 to 1 leave about 0.0035, so the result lies within 0.01
  // below the limit.
  const scale = largestScale((candidate) => candidate <= 0.62);
  expect(scale).toBeGreaterThan(0.61);
  expect(scale).toBeLessThanOrEqual(0.62);
  // When nothing fits, the lower bound comes back untested.
  expect(largestScale(() => false)).toBe(0.1);
});
