import type { PlatformPolicy } from '../../src/profile/platform/platformPolicy';

/** How battles are scored and what coins buy for everybody with an account here. */
export const policy = {
  revision: 1,
  directPercent: 50,
  soloPercent: 50,
  fullMinutes: 8,
  escapePenalty: 100,
  promotionCoins: 100,
  escapeMinimum: 5,
  escapeRate: 30,
  slotCoins: 100,
  seconds: 15,
  ads: true,
  // Only the makers of an app can be paid for adverts.
  admob: false,
} satisfies PlatformPolicy;

/** For one reward video. */
export const VIDEO_COINS = 10;
/** Account names that a browser may register before it has to buy more. */
export const FREE_NAMES = 3;
