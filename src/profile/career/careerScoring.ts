/*
 * Turns the settlement of one battle into changes of the career record, which is edited in place,
 * and returns what the battle gave. Losses are weighed and a factor is found from mode and
 * outcome; then points, totals, levels, the history row and the milestones follow in that order,
 * since the later steps read what the earlier ones wrote. Every check that can refuse a battle
 * comes before the first write. Rank and medal can only rise here, even when points fall.
 */
import type { MatchSettlement } from '../../page/handles/accountHandles';
import { fieldsOf, isCount } from '../../rules/outsideRecord';
import type { CareerOutcome, CareerRecord } from './careerRecord';
import { careerScores, careerStats, MILESTONE_ROWS, NAME_LENGTH, RECENT_ROWS } from './careerRecord';
import type { EmblemKind } from './careerTables';
import { careerMedals, careerRanks, careerThreshold, lossWeights } from './careerTables';

/** What the account service may change about the scoring. */
export interface CareerPolicy {
  /** Share of the points that a direct battle gives, in percent. */
  directPercent?: number;
  soloPercent?: number;
  /** A victory over an opponent who left counts fully after so many minutes. */
  fullMinutes?: number;
  /** Share of the points that an escape costs, in percent. */
  escapePenalty?: number;
  /** For each rank. */
  promotionCoins?: number;
}

export interface CareerGain {
  experience: number;
  merit: number;
  /** Coins. */
  reward: number;
}

const LONGEST_BATTLE = 86_400;
const MOST_OF_A_KIND = 1_000_000;
const defaultPolicy: Required<CareerPolicy> = {
  directPercent: 50,
  soloPercent: 50,
  fullMinutes: 8,
  escapePenalty: 100,
  promotionCoins: 100,
};

/** Adds one battle to the career; a battle that can't be scored leaves it as it was. */
export function recordCareer(
  career: CareerRecord,
  settlement: MatchSettlement,
  mode: string,
  policy: CareerPolicy | null | undefined,
  at: number,
): CareerGain {
  const nothing = { experience: 0, merit: 0, reward: 0 };
  const abandoned = Boolean(settlement.abandoned);
  const competitive = mode !== 'solo';
  // Leaving a solo battle costs nothing and isn't counted as a battle either.
  if (abandoned && !competitive) return nothing;
  const own = weightedLoss(settlement.ownLosses);
  const enemy = weightedLoss(settlement.enemyLosses);
  // An abandoned battle counts however short it was.
  if (own === null || enemy === null || (!abandoned && settlement.elapsed < 1)) return nothing;

  const rules = { ...defaultPolicy, ...policy };
  const won = settlement.outcome === 'victory';
  // Both limits must hold: against own losses of 20 the enemy needs 40, against own losses of 30
  // it needs 45.
  const heavy = enemy >= 40 && enemy >= 1.5 * own;
  const seconds = Math.min(LONGEST_BATTLE, Math.round(settlement.elapsed));
  const factor = scoreFactor(settlement, mode, seconds, rules);
  const scores = careerScores(career);
  // A direct victory at 50 percent gives 20 × 0.5 = 10. A lost and abandoned 'world' battle at the
  // default penalty has factor -1 and takes 10.
  career.experiencePoints = changed(scores.experience, factor, won ? 20 : 10);
  career.meritPoints = changed(scores.merit, factor, 2 + (won ? 4 : 0) + (heavy ? 6 : 0));
  // Taken after rounding and the floor at 0: whoever has 4 points and should lose 10 gets -4 here.
  const experience = career.experiencePoints - scores.experience;
  const merit = career.meritPoints - scores.merit;

  // These totals must be complete before the levels are looked up, because rankReached and
  // medalReached judge by them.
  if (competitive) career.competitive += 1;
  if (abandoned) career.escapes += 1;
  career.battles += 1;
  career.own += own;
  career.enemy += enemy;
  if (typeof settlement.playerName === 'string') {
    career.lastName = settlement.playerName.trim().slice(0, NAME_LENGTH);
  }
  if (won) {
    career.wins += 1;
    career.wonSeconds += seconds;
  }
  if (heavy) career.highDamage += 1;

  const { rank, medal } = career;
  // A battle without a gain promotes nobody, even if the totals would now do. Math.max keeps the
  // rank when, say, a falling win rate no longer meets its row.
  if (!abandoned && experience > 0) career.rank = Math.max(rank, rankReached(career));
  if (!abandoned && merit > 0) career.medal = Math.max(medal, medalReached(career));
  // Going from rank 2 to 4 at 100 coins gives 200. The sum is only reported to the caller and
  // noted in the row below.
  const reward = (career.rank - rank) * rules.promotionCoins;
  career.recent.unshift([at, outcomeOf(settlement), seconds, reward, merit, experience, own, enemy]);
  career.recent.length = Math.min(career.recent.length, RECENT_ROWS);
  // A jump over several levels leaves a milestone for each, the highest in front.
  for (let level = rank + 1; level <= career.rank; level += 1) addMilestone(career, 'rank', level, at);
  for (let level = medal + 1; level <= career.medal; level += 1) addMilestone(career, 'medal', level, at);
  return { experience, merit, reward };
}

/** What a side's losses weigh together; null when the tally can't be trusted. */
export function weightedLoss(losses: unknown): number | null {
  const given = fieldsOf(losses);
  // These two kinds must be given. Others may be missing and count as 0, but one bad amount spoils
  // the whole tally.
  if (!isCount(given.infantry) || !isCount(given.vehicles)) return null;
  let sum = 0;
  // Kinds without a weight are ignored. 10 infantry and 4 vehicles weigh 10 + 4 × 5 = 30.
  for (const [kind, weight] of Object.entries(lossWeights)) {
    const amount = given[kind] ?? 0;
    if (!isCount(amount)) return null;
    sum += Math.min(amount, MOST_OF_A_KIND) * weight;
  }
  return sum;
}

function scoreFactor(
  settlement: MatchSettlement,
  mode: string,
  seconds: number,
  rules: Required<CareerPolicy>,
): number {
  let factor = 1;
  if (mode !== 'world') factor = (mode === 'direct' ? rules.directPercent : rules.soloPercent) / 100;
  // A direct victory at the default 50 percent, with the opponent gone after 240 of 480 seconds,
  // has 0.5 × 0.5 = 0.25, so 20 experience become 5.
  if (settlement.outcome === 'victory' && (settlement.opponentLeft || settlement.disconnected)) {
    factor *= Math.min(1, seconds / (rules.fullMinutes * 60));
  }
  return settlement.abandoned ? (factor * -rules.escapePenalty) / 100 : factor;
}

/** Gains and losses are rounded alike, and points never fall below 0. */
function changed(points: number, factor: number, base: number): number {
  // Math.round takes 2.5 to 3 but -2.5 to -2, so the size is rounded first and the sign put back.
  return Math.max(0, points + Math.sign(factor) * Math.round(Math.abs(factor) * base));
}

function rankReached(career: CareerRecord): number {
  const stats = careerStats(career);
  // The search runs from the top row down and needs all five conditions at once. Rank 1 asks for 3
  // battles and 3 × 15 = 45 experience, among others.
  return careerRanks.findLastIndex(
    ([, battles, winRate, lossRatio, winTime], level) =>
      career.battles >= battles &&
      career.experiencePoints >= careerThreshold('rank', level) &&
      stats.winRate >= winRate &&
      stats.lossRatio <= lossRatio &&
      stats.winTime <= winTime,
  );
}

function medalReached(career: CareerRecord): number {
  const stats = careerStats(career);
  return careerMedals.findLastIndex(
    ([battles, winRate, heavyRate], level) =>
      career.battles >= battles &&
      career.meritPoints >= careerThreshold('medal', level) &&
      stats.winRate >= winRate &&
      stats.heavyRate >= heavyRate,
  );
}

function outcomeOf(settlement: MatchSettlement): CareerOutcome {
  // The order decides when several flags are set: the player's own escape hides that the opponent
  // left.
  if (settlement.abandoned) return 'escaped';
  if (settlement.opponentLeft) return 'opponentLeft';
  return settlement.disconnected ? 'disconnected' : settlement.outcome;
}

function addMilestone(career: CareerRecord, kind: EmblemKind, level: number, at: number): void {
  // A snapshot of the totals with the current battle included; later battles don't alter it.
  const { meritPoints, experiencePoints, battles, wins, own, enemy, wonSeconds, highDamage } = career;
  career.milestones.unshift([
    at,
    kind,
    level,
    meritPoints,
    experiencePoints,
    battles,
    wins,
    own,
    enemy,
    wonSeconds,
    highDamage,
  ]);
  career.milestones.length = Math.min(career.milestones.length, MILESTONE_ROWS);
}
