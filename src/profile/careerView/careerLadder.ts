/*
 * Builds the page of the ranks or of the medals: the emblem as the player wears it, his figures,
 * and a table of what each level asks for, with his own level marked. ladderRows and careerMetrics
 * give plain values without touching the page, and ladderPage turns them into elements.
 */
import { newElement } from '../../page/newElement';
import { type CareerRecord, careerStats } from '../career/careerRecord';
import { careerMedals, careerRanks, careerThreshold, type EmblemKind } from '../career/careerTables';
import { careerTable, type Metric, metrics, note, picture, pushButton } from './careerParts';
import type { CareerScreen } from './careerScreen';
import { duration, percent, rankName, ratio } from './careerTexts';
import { emblem } from './emblem';

/**
 * The order must match the rows of ladderRows, whose first text becomes the row's heading.
 */
const COLUMNS: Readonly<Record<EmblemKind, readonly string[]>> = {
  rank: ['军衔', '经验 ≥', '局数', '胜率 ≥', '战损比 ≤', '胜利用时 ≤'],
  medal: ['等级', '战功 ≥', '局数', '胜率 ≥', '高战损率 ≥'],
};
const EXPLANATION =
  '高战损：单局敌方加权损失至少 40，且达到己方的 1.5 倍。本版开始累计有完整结算的对局；改名不另开档。';

/** The player's emblem, what he has done, and all levels with what they ask for. */
export function ladderPage(screen: CareerScreen, kind: EmblemKind, typedName: string): Node[] {
  const { career } = screen.account;
  const level = career[kind];
  // The index of a row is the level itself, for the emblem as well as for the mark. These emblems
  // are drawn without decorations.
  const rows = ladderRows(kind).map(([name, ...values], i) => ({
    heading: [picture(emblem(kind, i)), name],
    values,
    isCurrent: i === level,
  }));
  return [
    newElement(
      'section',
      { className: 'career-hero' },
      ...emblemBlock(screen, kind),
      playerMetrics(career, typedName),
    ),
    careerTable(COLUMNS[kind], rows),
    note(EXPLANATION),
  ];
}

/** The texts of the ladder, a row for each level. */
export function ladderRows(kind: EmblemKind): string[][] {
  if (kind === 'medal') {
    return careerMedals.map(([battles, wins, heavy], i) => {
      // Levels count from 0 but are shown from 1, so the last row reads 10.
      return [`${i + 1}`, `${careerThreshold(kind, i)}`, `${battles}`, `${wins}%`, `${heavy}%`];
    });
  }
  return careerRanks.map(([name, battles, wins, losses, seconds], i) => {
    // The first rank has infinite limits for losses and time, which ratio and duration write as a
    // dash.
    return [name, `${careerThreshold(kind, i)}`, `${battles}`, `${wins}%`, ratio(losses), duration(seconds)];
  });
}

export function careerMetrics(career: CareerRecord, typedName: string): Metric[] {
  const { winRate, lossRatio, winTime, heavyRate } = careerStats(career);
  return [
    ['玩家', typedName.trim() || career.lastName || '—'],
    ['有效作战', career.battles],
    ['胜率', percent(winRate)],
    ['己方 / 敌方战损比', ratio(lossRatio)],
    ['平均胜利用时', duration(winTime)],
    ['高战损率', percent(heavyRate)],
  ];
}

function playerMetrics(career: CareerRecord, typedName: string): HTMLElement {
  return metrics(careerMetrics(career, typedName));
}

function emblemBlock({ account, redraw }: CareerScreen, kind: EmblemKind): Node[] {
  const { career } = account;
  const level = career[kind];
  const worn = career.equipped[kind];
  const title = kind === 'rank' ? rankName(level) : `军功章 ${level + 1}级`;
  const texts = newElement('div', {}, newElement('h3', {}, title), newElement('small', {}, '当前等级'));
  // With nothing worn there is nothing to take off, so the button is left out.
  if (Object.keys(worn).length > 0) {
    const undress = () => {
      if (account.equipDecoration(kind)) redraw();
    };
    texts.append(pushButton('卸下装饰', undress));
  }
  return [picture(emblem(kind, level, worn)), texts];
}
