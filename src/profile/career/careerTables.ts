export type EmblemKind = 'rank' | 'medal';

/** [name, battles, win % at least, loss ratio at most, mean seconds of a victory at most] */
export type RankRow = readonly [string, number, number, number, number];
/** [battles, win % at least, heavy damage % at least] */
export type MedalRow = readonly [number, number, number];
/** [emblem, label, price in coins, direction, design 0 to 2] */
export type Decoration = readonly [EmblemKind, string, number, string, number];

export const careerRanks: readonly RankRow[] = [
  ['见习预备役', 0, 0, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY],
  ['列兵', 3, 25, 3, 1200],
  ['上等兵', 6, 30, 2.5, 1080],
  ['下士', 10, 35, 2.1, 960],
  ['中士', 16, 40, 1.8, 900],
  ['上士', 24, 45, 1.5, 810],
  ['少尉', 36, 50, 1.3, 720],
  ['上尉', 52, 55, 1.1, 630],
  ['上校', 75, 60, 0.9, 540],
  ['大将', 110, 65, 0.75, 480],
];

export const careerMedals: readonly MedalRow[] = [
  [0, 0, 0],
  [4, 25, 10],
  [8, 30, 15],
  [15, 35, 20],
  [25, 40, 24],
  [40, 45, 28],
  [60, 50, 32],
  [85, 55, 36],
  [120, 60, 42],
  [165, 65, 48],
];

/** What one lost item of a battle's tally weighs. */
export const lossWeights: Readonly<Record<string, number>> = {
  infantry: 1,
  engineers: 1,
  scoutPeople: 1,
  vehicles: 5,
  artillery: 5,
  rockets: 5,
  aircraft: 8,
  robots: 2,
  drones: 2,
};

/** Direction on the emblem → [its label, the three designs] */
export const decorationSlots: Readonly<Record<string, readonly [string, readonly string[]]>> = {
  top: ['上', ['三棱冠', '星芒冠', '光栅冠']],
  bottom: ['下', ['燕尾坠', '菱形垂饰', '双环垂链']],
  left: ['左', ['月桂叶', '三阶鳍片', '护翼扣']],
  right: ['右', ['月桂叶', '三阶鳍片', '护翼扣']],
  front: ['前', ['斜珐琅托扣', '双钉前夹', '细链铭牌']],
  back: ['后', ['磨砂光轮', '铆钉背板', '珐琅罗盘']],
};

/** Every design for both emblems, as in "medal-back-2". */
export const decorations: Readonly<Record<string, Decoration>> = allDecorations();

/** Ids that older records still carry. */
export const formerDecorations: Readonly<Record<string, string>> = {
  'rank-laurel': 'rank-left-0',
  'rank-wings': 'rank-right-2',
  'medal-laurel': 'medal-left-0',
  'medal-wings': 'medal-right-2',
};

/** The experience that a rank asks for, or the merit that a medal asks for. */
export function careerThreshold(kind: string, level: number): number {
  return kind === 'rank' ? (careerRanks[level]?.[1] ?? 0) * 15 : (careerMedals[level]?.[0] ?? 0) * 6;
}

function allDecorations(): Record<string, Decoration> {
  const all: Record<string, Decoration> = {};
  for (const kind of ['rank', 'medal'] as const) {
    for (const [direction, [side, names]] of Object.entries(decorationSlots)) {
      names.forEach((name, design) => {
        const label = `${side} · ${name}`;
        all[`${kind}-${direction}-${design}`] = [kind, label, 100 + 25 * design, direction, design];
      });
    }
  }
  return all;
}
