import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { emptyLosses } from '../../rules/combat/combatDamage';
import type { RecordingMeta } from '../recordingTypes';
import { detailLine, duration, nameLine, sizeText } from './recordingTexts';
import { scoreRows } from './scoreTable';

const meta = (own: object = {}) =>
  ({ mapId: 'snow', duration: 725, status: '已结束', storedBytes: 1023, ...own }) as RecordingMeta;

test.each([
  [0, '0:00'],
  [59.9, '0:59'],
  [4503, '75:03'],
])('%d seconds read %s', (seconds, text) => {
  expect(duration(seconds)).toBe(text);
});

test.each([
  [null, '未知'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1_048_576, '1.00 MB'],
])('%s bytes read %s', (bytes, text) => {
  expect(sizeText(bytes)).toBe(text);
});

test.each([
  [{}, '雪原 · 12:05 · 已结束 · 无胜负 · 本地回看 1023 B'],
  [{ status: '进行中' }, '雪原 · 12:05 · 进行中 · 无胜负 · 本地回看 1023 B'],
  [{ result: { outcome: 'defeat' }, status: 'defeat' }, '雪原 · 12:05 · 已结束 · 失败 · 本地回看 1023 B'],
  [
    { result: { outcome: 'defeat', winner: 0 }, status: '外部战局' },
    '雪原 · 12:05 · 外部战局 · 胜利 · 本地回看 1023 B',
  ],
  [
    { result: { outcome: 'draw' }, status: 'draw', incomplete: true, error: '可用存储不足' },
    '雪原 · 12:05 · 已结束 · 平局 · 本地回看 1023 B · 记录不完整：可用存储不足',
  ],
])('%o', (own, line) => {
  expect(detailLine(meta(own))).toBe(line);
});

test('a recording is named after both players, and after where it comes from', () => {
  expect(nameLine(meta({ player: '甲', opponent: '乙', hosted: true }))).toBe('托管局 · 甲 / 乙');
  expect(nameLine(meta({ external: true, hosted: true }))).toBe('外部战局 · 己方 / 电脑');
});

test('the score falls back to what older records have, and says what nobody recorded', () => {
  const own = { ...emptyLosses(), vehicles: 3 };
  const stats = { losses: emptyLosses(), enemyLosses: { ...emptyLosses(), vehicles: 7 } };
  const result = { outcome: 'victory', ownLosses: own };
  const combat = [{ shots: 5, damage: 10.6, kills: 2 }];
  const rows = scoreRows(meta({ faction: 'china', enemyFaction: 'x', stats, result, combat }), M);
  expect(rows[0]).toEqual(['战绩对比', '己方 · 中国', '电脑 · x']);
  expect(Object.fromEntries(rows.map(([name, ...values]) => [name, values]))).toMatchObject({
    结果: ['胜利', '失败'],
    有效伤害: ['11', '未记录'],
    战车损失: ['3', '7'],
    存活单位: ['未记录', '未记录'],
  });
});

test('the score of a decided battle whose recording broke off says that it is over', () => {
  expect(scoreRows(meta({ status: 'defeat' }), M)[1]).toEqual(['结果', '已结束', '已结束']);
});
