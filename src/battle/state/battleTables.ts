import type {
  CommandId,
  CommandOption,
  Era,
  FactionId,
  FormationShape,
  Point,
  ResearchSite,
  Team,
} from '../../records/battleTypes';
import { HEIGHT, SCALE, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { LABORATORY } from '../../rules/combat/weaponTable';
import { rules } from '../../rules/settings/gameSettings';
import { register } from '../../rules/settings/settingsRegistry';

// Read once: a later change of the settings doesn't reach battles of a loaded game.
export const SUPPORT_SPACING = rules.supportSpacing;
export const ROCKET_DURATION = rules.rocketDuration;
export const ROCKET_ROUNDS = rules.rocketRounds;
export const ROCKET_RELOAD = rules.rocketReload;
export const RESEARCH_SECONDS = rules.researchSeconds;
export const ARTILLERY_RADIUS = rules.artilleryRadius;
export const ROCKET_RADIUS = rules.rocketRadius;
export const CAPTURE_RADIUS = rules.captureRadius;
export const CAPTURE_SECONDS = rules.captureSeconds;
export const AIRDROP_DESCENT = rules.airdropDescent;
export const AIRDROP_SPREAD = rules.airdropSpread;
export const LAB_HEALTH = LABORATORY.health;
/** Seconds that an engineer needs for a laboratory. */
export const LAB_BUILD_SECONDS = 30;

/** Seconds between two reinforcement waves. */
export const REINFORCEMENT_INTERVALS: Readonly<Record<Era, number>> = Object.freeze({
  '1970': 100,
  '2030': 120,
});

export function reinforcementInterval(era: string): number {
  return era === '2030' ? REINFORCEMENT_INTERVALS['2030'] : REINFORCEMENT_INTERVALS['1970'];
}

/** The two barracks; the index is the team. */
export const BASES: (Point & { team: Team })[] = [
  { team: 0, x: 145 * SCALE, y: 298 * SCALE },
  { team: 1, x: WIDTH - 145 * SCALE, y: HEIGHT - 298 * SCALE },
];

export const BASE_IDS = ['base_0', 'base_1'] as const;

const WEST_SITES: ResearchSite[] = [
  { id: 'west_1', label: 'T1', team: 0, x: 255 * SCALE, y: 125 * SCALE },
  { id: 'west_2', label: 'T2', team: 0, x: 1250, y: 1250 },
  { id: 'west_3', label: 'T3', team: 0, x: 1000, y: 1800 },
];

/** The six laboratory sites. The right side's mirror the left side's through the centre of the map. */
export const MINES: ResearchSite[] = [
  ...WEST_SITES,
  ...WEST_SITES.map((site) => ({
    ...site,
    id: site.id.replace('west', 'east'),
    team: 1 as const,
    x: WIDTH - site.x,
    y: HEIGHT - site.y,
  })),
];

register('facilities', { bases: BASES, research: MINES });

/** How the five regiments form 1 to 5 formations, in lane order. The one with group 2 is the main formation. */
export const PARTITIONS: Readonly<Record<number, readonly (readonly number[])[]>> = {
  1: [[0, 1, 2, 3, 4]],
  2: [
    [0, 1],
    [2, 3, 4],
  ],
  3: [[0, 1], [2], [3, 4]],
  4: [[0], [1], [2], [3, 4]],
  5: [[0], [1], [2], [3], [4]],
};

const SHAPES: readonly FormationShape[] = [
  '保持',
  '分散',
  '列队',
  '口袋',
  '尖刺',
  '强盾',
  '聚集',
  '避战',
  '运动',
  '联防',
];

export interface CommandRow {
  label: string;
  default: CommandOption;
  options: readonly CommandOption[];
}

export const COMMANDS: Readonly<Record<CommandId, CommandRow>> = {
  advance: { label: '推进', default: '保持', options: SHAPES },
  defend: { label: '布防', default: '保持', options: SHAPES },
  rush: { label: '冲击', default: '保持', options: SHAPES },
  reinforce: { label: '增援', default: '均衡', options: ['均衡', '主力'] },
  fire: { label: '火力', default: '火炮齐射', options: ['火炮齐射', '火炮停火', '火箭炮', '侦察'] },
};

export interface FactionRow {
  id: FactionId;
  label: string;
  color: string;
}

export const FACTIONS: readonly FactionRow[] = [
  { id: 'china', label: '中国', color: '#91a17a' },
  { id: 'soviet', label: '苏联', color: '#a59987' },
  { id: 'india', label: '印度', color: '#a8a17e' },
  { id: 'usa', label: '美国', color: '#839b8f' },
  { id: 'europe', label: '欧洲', color: '#8799ab' },
  { id: 'middle_east', label: '中东', color: '#a9a28f' },
];

/** The factions' colours in the 2030 era. */
export const FUTURE_COLORS: Readonly<Record<FactionId, string>> = {
  china: '#44d9e6',
  soviet: '#b294ec',
  india: '#f3d954',
  usa: '#4b9fe8',
  europe: '#f280c5',
  middle_east: '#ef826e',
};
