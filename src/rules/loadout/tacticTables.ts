/*
 * Holds the tables of tactics and the key under which a profile stores a choice. A slot is a
 * regiment, a kind and a position; `cleanLoadout` walks all combinations of the three lists and
 * checks ids and conditions against the tables here. `regimentTactic` builds the same key with
 * `slotKey` and turns to `defaults` where the player has chosen nothing.
 */
import type { MovementCommand, TacticChoice } from '../../records/battleTypes';

export type TacticKind = MovementCommand;
export type TacticPosition = 'primary' | 'conditional';
export type TacticCondition = 'contact' | 'wounded' | 'outnumbered' | 'advantage';
/** Regiment 1 to 5, or the roaming soldiers without a regiment. */
export type TacticRegiment = number | 'roamer';

export const categories: Readonly<Record<TacticKind, string>> = {
  defend: '布防',
  advance: '推进',
  rush: '冲击',
};

export const positions: Readonly<Record<TacticPosition, string>> = {
  primary: '主要',
  conditional: '条件判断',
};

/**
 * The keys are also the check: `cleanTactic` replaces a condition that is not among them with
 * 'contact'.
 */
export const conditions: Readonly<Record<TacticCondition, string>> = {
  contact: '发现近敌',
  wounded: '兵团生命低于一半',
  outnumbered: '近敌数量多于本团',
  advantage: '近敌数量少于本团',
};

/** Kind → [id, label, description]. */
export const tactics: Readonly<Record<TacticKind, readonly (readonly [string, string, string])[]>> = {
  defend: [
    ['support', '遇敌支援', '沿用齐射、后撤装填、前探复射与相邻支援。'],
    ['hold', '原地固守', '保持布防站位，不因接敌前探或后撤。'],
    ['retreat-pincer', '后撤合围', '接敌先后撤，再由两翼包围，结束后回到布防点。'],
    ['research', '退守研究所', '接敌退到最近己方研究所前，接触消失后回防。'],
    ['counter', '短促反击', '接敌齐射后前出反击，再回到布防点。'],
    ['screen', '两翼屏护', '接敌向两侧展开，保持中间防线，结束后回防。'],
  ],
  advance: [
    ['support', '遇敌支援', '保持玩家最终目的地，沿用行进交战及抵达布防。'],
    ['hold', '接敌停进', '接敌就地布防，接触消失后继续原目的地。'],
    ['pincer', '绕侧夹击', '绕到近敌两侧合击，完成后继续原目的地。'],
    ['retreat', '交替后撤', '接敌短撤并交战，随后继续原目的地。'],
    ['research', '研究所集结', '接敌先到己方研究所前整队，再继续原目的地。'],
    ['screen', '展开推进', '接敌两翼展开，交战后收拢并继续原目的地。'],
  ],
  rush: [
    ['support', '遇敌支援', '沿用快速冲击、接敌射击和抵达布防。'],
    ['rear', '穿后反击', '先绕侧冲到敌后，再掉头反击，随后恢复原目的地。'],
    ['pincer', '两翼突击', '向敌军两翼快速分进，合击后继续原目的地。'],
    ['breakthrough', '直线突破', '维持冲击方向，不因近敌转换为防守循环。'],
    ['retreat-pincer', '诱敌反冲', '先短撤诱敌，再从两翼反冲，随后恢复原目的地。'],
    ['counter', '突击折返', '冲过近敌后折返交战，再继续原目的地。'],
  ],
};

/** The order in which officers learn and try the tactics; `tactics` keeps the order on screen. */
export const tacticOrder: Readonly<Record<TacticKind, readonly string[]>> = {
  defend: ['hold', 'support', 'retreat-pincer', 'research', 'counter', 'screen'],
  advance: ['hold', 'support', 'pincer', 'retreat', 'research', 'screen'],
  rush: ['breakthrough', 'support', 'pincer', 'rear', 'retreat-pincer', 'counter'],
};

/**
 * Has an entry for every kind and position, so the fallback always finds one. `regimentTactic`
 * returns these very objects, hence read-only at each level: a change to one would reach all
 * regiments that use it. An id here must also stand in `tactics` under the same kind, which the
 * type, a plain string, does not enforce.
 */
export const defaults: Readonly<
  Record<TacticKind, Readonly<Record<TacticPosition, Readonly<TacticChoice>>>>
> = {
  defend: {
    primary: { id: 'hold', shape: '强盾', condition: 'contact' },
    conditional: { id: 'support', shape: '强盾', condition: 'outnumbered' },
  },
  advance: {
    primary: { id: 'hold', shape: '强盾', condition: 'contact' },
    conditional: { id: 'support', shape: '保持', condition: 'contact' },
  },
  rush: {
    primary: { id: 'breakthrough', shape: '强盾', condition: 'contact' },
    conditional: { id: 'breakthrough', shape: '保持', condition: 'contact' },
  },
};

/**
 * Types can't be walked at run time, so these lists repeat them. A kind missing here would lose
 * its stored choices in `cleanTactics`.
 */
export const tacticKinds: readonly TacticKind[] = ['defend', 'advance', 'rush'];
export const tacticPositions: readonly TacticPosition[] = ['primary', 'conditional'];
/**
 * The type admits any number, but only these six have slots that survive cleaning: 6 regiments × 3
 * kinds × 2 positions make 36 keys.
 */
export const tacticRegiments: readonly TacticRegiment[] = [1, 2, 3, 4, 5, 'roamer'];

export const officerStrategies: readonly string[] = [
  '进攻与增援',
  '防务',
  '沿标记进攻',
  '保护兵力',
  '游击',
  '支援',
];

/** By level, 1 to 6. */
export const officerRanks: readonly string[] = ['下士', '中士', '上士', '一级军士', '军士长', '少将'];

/** By the level that the officer has now, 0 to 5. */
export const officerLevelPrices: readonly number[] = [0, 100, 100, 100, 100, 100];

/**
 * For example 'regiment:roamer:rush:conditional'. Profiles are stored under these keys, so another
 * format would no longer find the choices already made.
 */
export function slotKey(regiment: TacticRegiment, kind: TacticKind, position: TacticPosition): string {
  return `regiment:${regiment}:${kind}:${position}`;
}
