/*
 * Pins down the wording and rounding of the battle readouts: barracks countdown, laboratory texts,
 * gun status and the abilities of the computer. The tested functions return plain values, so no
 * page is set up; barracks and laboratories come from a fresh model with just the fields of
 * interest replaced.
 */
import { expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { labProgress } from '../../page/presentation/labProgress';
import type { Base, Lab } from '../../records/battleTypes';
import { captureReading } from './captureCountdowns';
import { abilityLine } from './factionPanel';
import { mapLabel, researchValue } from './labRows';
import { gunStatus } from './ordnanceButtons';

// Each row gives the barracks' fields, whether the battle is paused, and the expected seconds with
// text. Progress 59.5 still reads 1, so parts of a second round up; 59 less a tiny error must also
// read 1 and not 2. A contested barracks keeps its own wording even when paused.
test.each([
  [{ captureState: 'idle' }, false, null],
  [{ captureState: 'capturing', captureProgress: 59.5 }, false, [1, '敌方兵营 · 占领中']],
  [{ captureState: 'capturing', captureProgress: 59 - 1e-10 }, true, [1, '敌方兵营 · 对局暂停']],
  [{ captureState: 'contested', captureProgress: 20 }, true, [40, '敌方兵营 · 争夺暂停']],
  [{ captureState: 'demolition', captureProgress: 60 }, false, [3, '敌方兵营 · 安装爆炸物 · 对局结束']],
])('barracks with %o count down', (capture, paused, reading) => {
  const base = { ...M.create().bases[1], ...capture } as Base;
  // The cast lets a finale with only a start time stand in. At 102.2 it is 2.2 seconds old, and
  // the demolition row expects 3 more.
  const finale = { start: 100 } as never;
  const found = captureReading({ elapsed: 102.2, finale }, base, paused);
  // The guard passes null through, as the idle row expects.
  expect(found && [found.seconds, found.full]).toEqual(reading);
});

// The reason of the finale decides here: the barracks still says capturing, yet no reading may
// appear.
test('of barracks in ruins there is nothing left to take', () => {
  const base = { ...M.create().bases[1], captureState: 'capturing' } as const;
  const finale = { start: 100, reason: 'barracks_destroyed' } as never;
  expect(captureReading({ elapsed: 102.2, finale }, base, false)).toBeNull();
});

// The columns are the changed fields, the map text, the list text and the ratio. At 90.5 the map
// rounds the rest up to 270 and the list rounds the elapsed time down to 90, while the ratio keeps
// the fraction. Once research is full, the ratio measures health.
test.each<[Partial<Lab>, string, string, number]>([
  [{ status: 'waiting' }, '工程队前往', '待派遣', 0],
  [{ status: 'travelling' }, '工程队前往', '前往中', 0],
  [{ status: 'building', build: 7.9 }, '施工 7/30s', '7/30s', 7.9 / 30],
  [{ status: 'researching', research: 90.5 }, '270s', '90/360s', 90.5 / 360],
  [{ status: 'researching', research: 360, health: 749.2 }, '750/1200', '750/1200', 749.2 / 1200],
  [{ status: 'destroyed', research: 360, health: 0 }, '已摧毁', '已摧毁', 0],
])('a laboratory that is %o', (change, onMap, inList, ratio) => {
  const lab = { ...M.create().research[0], ...change };
  const progress = labProgress(lab);
  expect(mapLabel(lab, progress)).toBe(onMap);
  expect(researchValue(lab, progress)).toBe(inList);
  expect(progress.ratio).toBeCloseTo(ratio);
});

test('guns tell what the next order has to wait for', () => {
  const guns = { count: 6, ready: 2, firing: 0, nextReload: 0, lastReload: 0, units: [] };
  // Two guns are ready in the first three cases, so these prove the order of precedence: reload,
  // salvo, ready.
  expect([
    gunStatus({ ...guns, nextReload: 12, firing: 1 }),
    gunStatus({ ...guns, firing: 1 }),
    gunStatus(guns),
    gunStatus({ ...guns, ready: 0 }),
  ]).toEqual(['6门 · 12s', '6门 · 齐射', '6门 · 就绪', '6门 · —']);
});

test('the abilities of a computer opponent are listed by name', () => {
  const aiProfile = { strategy: 1, attack: 2, defense: 3, operation: 4, decision: 5 };
  expect(abilityLine({ aiProfile })).toBe('战略 1/5 · 攻击 2/5 · 布防 3/5 · 操作 4/5 · 决策 5/5');
  expect(abilityLine({ aiProfile: null })).toBe('五项能力每局随机');
});
