import { fieldsOf, isNumber } from '../../rules/outsideRecord';
import type { CareerPolicy } from '../career/careerScoring';

/** The rules of the platform: how battles are scored, and what it offers for coins and for watching adverts. */
export interface PlatformPolicy extends CareerPolicy {
  revision?: number;
  /** So many battles against others before anybody is warned for leaving them. */
  escapeMinimum?: number;
  /** Share of them that may be left, in percent. */
  escapeRate?: number;
  /** Price of one more account name; none or 0 for not on offer. */
  slotCoins?: number;
  /** Length of the reward video. */
  seconds?: number;
  /** The reward video is on offer. */
  ads?: boolean;
  /** Adverts that the host plays are on offer. */
  admob?: boolean;
}

const NUMBERS = [
  'revision',
  'directPercent',
  'soloPercent',
  'fullMinutes',
  'escapePenalty',
  'promotionCoins',
  'escapeMinimum',
  'escapeRate',
  'slotCoins',
  'seconds',
] as const;

/** The policy within what the service said about access. A word among its numbers would spoil every battle's score. */
export function policyOf(access: unknown): PlatformPolicy {
  const given = fieldsOf(fieldsOf(access).policy);
  const policy: PlatformPolicy = { ads: Boolean(given.ads), admob: Boolean(given.admob) };
  for (const name of NUMBERS) {
    const value = given[name];
    if (isNumber(value) && value >= 0) policy[name] = value;
  }
  return policy;
}
