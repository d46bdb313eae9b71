import { countOf, fieldsOf, isCount, isDateStamp, listOf, ownEntry } from '../../rules/outsideRecord';
import type { EmblemKind } from './careerTables';
import { careerMedals, careerRanks, decorations, formerDecorations } from './careerTables';

export type CareerOutcome = 'victory' | 'defeat' | 'draw' | 'escaped' | 'opponentLeft' | 'disconnected';

/** [date, outcome, seconds, coins, merit, experience, own weighted losses, the enemy's] */
export type RecentRow = [number, CareerOutcome, number, number, number, number, number, number];

/** [date, kind, level], then merit, experience, battles, wins, own, enemy, wonSeconds, highDamage */
export type MilestoneRow = [
  number,
  EmblemKind,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
];

/** What all scored battles of a player add up to. Losses are weighted. */
export interface CareerRecord {
  battles: number;
  wins: number;
  own: number;
  enemy: number;
  /** Seconds of all victories. */
  wonSeconds: number;
  /** Battles with heavy damage dealt. */
  highDamage: number;
  rank: number;
  medal: number;
  experiencePoints: number;
  meritPoints: number;
  competitive: number;
  /** Competitive battles left before their end. */
  escapes: number;
  lastName: string;
  /** Newest first. */
  recent: RecentRow[];
  /** Newest first. */
  milestones: MilestoneRow[];
  owned: string[];
  /** Emblem → direction → decoration. */
  equipped: Record<EmblemKind, Record<string, string>>;
}

export type CareerCounts = Pick<
  CareerRecord,
  'battles' | 'wins' | 'own' | 'enemy' | 'wonSeconds' | 'highDamage'
>;

export const NAME_LENGTH = 24;
export const RECENT_ROWS = 10;
export const MILESTONE_ROWS = 18;

const OUTCOMES: readonly unknown[] = [
  'victory',
  'defeat',
  'draw',
  'escaped',
  'opponentLeft',
  'disconnected',
] satisfies CareerOutcome[];

/** Makes a valid career of whatever was stored. */
export function cleanCareer(value: unknown): CareerRecord {
  const given = fieldsOf(value);
  const counts = {
    battles: countOf(given.battles),
    wins: countOf(given.wins),
    own: countOf(given.own),
    enemy: countOf(given.enemy),
    wonSeconds: countOf(given.wonSeconds),
    highDamage: countOf(given.highDamage),
  };
  const scores = careerScores(counts);
  const competitive = countOf(given.competitive);
  const owned = cleanOwned(given.owned);
  return {
    ...counts,
    wins: Math.min(counts.wins, counts.battles),
    highDamage: Math.min(counts.highDamage, counts.battles),
    rank: Math.min(countOf(given.rank), careerRanks.length - 1),
    medal: Math.min(countOf(given.medal), careerMedals.length - 1),
    experiencePoints: isCount(given.experiencePoints) ? given.experiencePoints : scores.experience,
    meritPoints: isCount(given.meritPoints) ? given.meritPoints : scores.merit,
    competitive,
    escapes: Math.min(countOf(given.escapes), competitive),
    lastName: typeof given.lastName === 'string' ? given.lastName.slice(0, NAME_LENGTH) : '',
    recent: listOf(given.recent).filter(isRecentRow).slice(0, RECENT_ROWS),
    milestones: listOf(given.milestones).filter(isMilestoneRow).slice(0, MILESTONE_ROWS),
    owned,
    equipped: cleanEquipped(given.equipped, owned),
  };
}

/** The points of a career; records from before there were points get them from their counts. */
export function careerScores(
  career: Pick<CareerRecord, 'battles' | 'wins' | 'highDamage'> &
    Partial<Pick<CareerRecord, 'experiencePoints' | 'meritPoints'>>,
): { experience: number; merit: number } {
  const { battles, wins, highDamage, experiencePoints, meritPoints } = career;
  return {
    experience: experiencePoints ?? battles * 10 + wins * 10,
    merit: meritPoints ?? battles * 2 + wins * 4 + highDamage * 6,
  };
}

export interface CareerStats {
  winRate: number;
  lossRatio: number;
  winTime: number;
  heavyRate: number;
}

/** Rates in percent; without enemy losses or victories the ratio and the time are infinite. */
export function careerStats(career: CareerCounts): CareerStats {
  const { battles, wins, own, enemy, wonSeconds, highDamage } = career;
  return {
    winRate: battles ? (100 * wins) / battles : 0,
    lossRatio: enemy ? own / enemy : Number.POSITIVE_INFINITY,
    winTime: wins ? wonSeconds / wins : Number.POSITIVE_INFINITY,
    heavyRate: battles ? (100 * highDamage) / battles : 0,
  };
}

/** 0 to 1000: a little more for victories than for the enemy's share of the losses. */
export function combatRating(career: Pick<CareerRecord, 'battles' | 'wins' | 'own' | 'enemy'>): number {
  const { battles, wins, own, enemy } = career;
  if (!battles) return 0;
  return Math.round(1000 * ((0.55 * wins) / battles + (0.45 * enemy) / Math.max(1, own + enemy)));
}

function cleanOwned(value: unknown): string[] {
  const stored = new Set(listOf(value).map(currentId));
  return Object.keys(decorations).filter((id) => stored.has(id));
}

function cleanEquipped(value: unknown, owned: readonly string[]): CareerRecord['equipped'] {
  const given = fieldsOf(value);
  return { rank: worn('rank', given.rank, owned), medal: worn('medal', given.medal, owned) };
}

/** Older records wear one decoration only and store just its id. */
function worn(kind: EmblemKind, value: unknown, owned: readonly string[]): Record<string, string> {
  const stored = typeof value === 'string' ? [value] : Object.values(fieldsOf(value));
  const byDirection: Record<string, string> = {};
  for (const entry of stored) {
    const id = currentId(entry);
    const decoration = typeof id === 'string' && owned.includes(id) ? decorations[id] : undefined;
    if (decoration?.[0] === kind) byDirection[decoration[3]] = id as string;
  }
  return byDirection;
}

function currentId(id: unknown): unknown {
  return typeof id === 'string' ? (ownEntry(formerDecorations, id) ?? id) : id;
}

function isRecentRow(row: unknown): row is RecentRow {
  if (!Array.isArray(row) || row.length !== 8) return false;
  const [at, outcome, ...amounts] = row;
  return isDateStamp(at) && OUTCOMES.includes(outcome) && amounts.every(Number.isSafeInteger);
}

function isMilestoneRow(row: unknown): row is MilestoneRow {
  if (!Array.isArray(row) || row.length !== 11) return false;
  const [at, kind, level, ...counts] = row;
  if (!isDateStamp(at) || (kind !== 'rank' && kind !== 'medal')) return false;
  return isCount(level) && level >= 1 && level <= 9 && counts.every(isCount);
}
