/*
 * Checks how a battle changes a career and how a stored career is brought into a valid form. The
 * scoring tests start from a record made by cleanCareer, let recordCareer change it in place, and
 * compare both the returned gain and the record. The later tests hand raw values to cleanCareer
 * and look at what it keeps.
 */
import { describe, expect, test } from 'vitest';
import type { MatchSettlement } from '../../page/handles/accountHandles';
import type { CareerRecord } from './careerRecord';
import { careerStats, cleanCareer, combatRating } from './careerRecord';
import { recordCareer, weightedLoss } from './careerScoring';
import { decorations } from './careerTables';

/**
 * Weighted, the light losses come to 10 and the heavy ones to 40, since a vehicle counts 5.
 */
const light = { infantry: 10, vehicles: 0 };
const heavy = { infantry: 0, vehicles: 8 };
const win: MatchSettlement = { outcome: 'victory', elapsed: 600, ownLosses: light, enemyLosses: light };
const career = (fields: Partial<CareerRecord> = {}) => cleanCareer(fields);
/**
 * Points are given outright so that cleanCareer doesn't derive them, and are high enough for an
 * escape to be deducted in full.
 */
const rich = { experiencePoints: 100, meritPoints: 100 };

// After the title come the changes to the standard victory, the mode, and the expected experience
// and merit.
test.each<[string, Partial<MatchSettlement>, string, number, number]>([
  ['a direct victory', {}, 'direct', 10, 3],
  ['a world victory with heavy damage', { enemyLosses: heavy }, 'world', 20, 12],
  ['a solo defeat', { outcome: 'defeat' }, 'solo', 5, 1],
  ['an early end because the opponent left', { opponentLeft: true, elapsed: 120 }, 'world', 5, 2],
  ['a late end because the opponent left', { opponentLeft: true, elapsed: 900 }, 'world', 20, 6],
  ['a direct escape', { outcome: 'defeat', abandoned: true, elapsed: 0 }, 'direct', -5, -1],
  [
    'an escape after heavy damage',
    { outcome: 'defeat', abandoned: true, enemyLosses: heavy },
    'direct',
    -5,
    -4,
  ],
  ['a solo battle that was abandoned', { abandoned: true }, 'solo', 0, 0],
  ['a battle of half a second', { elapsed: 0.5 }, 'world', 0, 0],
  ['a battle with an impossible tally', { ownLosses: { ...light, aircraft: 2.5 } }, 'world', 0, 0],
])('%s changes the points', (_, settlement, mode, experience, merit) => {
  const record = career(rich);
  const gain = recordCareer(record, { ...win, ...settlement }, mode, undefined, 5);
  expect(gain).toMatchObject({ experience, merit });
  expect(record).toMatchObject({ experiencePoints: 100 + experience, meritPoints: 100 + merit });
  // An escape counts as a battle too, because its experience is -5 and not 0; battles that aren't
  // scored leave the count alone.
  expect(record.battles).toBe(experience ? 1 : 0);
});

test('an escape is counted, and takes no more points than there are', () => {
  const record = career({ experiencePoints: 3, meritPoints: 0, rank: 2 });
  const escaped: MatchSettlement = { ...win, outcome: 'defeat', abandoned: true, playerName: ' 阿明 ' };
  // The policy asks for 200 points, but the record has 3, so the gain reports the -3 really taken.
  expect(recordCareer(record, escaped, 'direct', { escapePenalty: 200 }, 7)).toEqual({
    experience: -3,
    merit: 0,
    reward: 0,
  });
  expect(record).toMatchObject({ competitive: 1, escapes: 1, battles: 1, rank: 2, lastName: '阿明' });
  // In order: date, outcome, seconds, coins, merit, experience, and the weighted losses of both
  // sides.
  expect(record.recent).toEqual([[7, 'escaped', 600, 0, 0, -3, 10, 10]]);
});

test('a player can rise several ranks in one battle, and each is paid and remembered', () => {
  // The medal already stands at 9, the highest level a milestone may have, so just the ranks pay:
  // four steps at 50 coins make 200.
  const record = career({
    battles: 30,
    wins: 20,
    own: 100,
    enemy: 200,
    wonSeconds: 6000,
    rank: 1,
    medal: 9,
    experiencePoints: 355,
  });
  const gain = recordCareer(record, win, 'world', { promotionCoins: 50 }, 9);
  expect(record.rank).toBe(5);
  expect(gain.reward).toBe(200);
  expect(record.milestones.map(([at, kind, level]) => [at, kind, level])).toEqual([
    [9, 'rank', 5],
    [9, 'rank', 4],
    [9, 'rank', 3],
    [9, 'rank', 2],
  ]);
  // What recordCareer writes must pass the cleaning unchanged, or milestones would vanish on the
  // next load.
  expect(cleanCareer(JSON.parse(JSON.stringify(record)))).toEqual(record);
});

test('losses are weighed with a limit for each kind', () => {
  expect(weightedLoss({ infantry: 1, vehicles: 1, aircraft: 1, drones: 1 })).toBe(1 + 5 + 8 + 2);
  expect(weightedLoss({ infantry: 0, vehicles: 0, artillery: 5_000_000 })).toBe(5_000_000);
  expect(weightedLoss({ infantry: 0, vehicles: 0, drones: -1 })).toBeNull();
  // Infantry and vehicles are required; the other kinds may be missing, as in the lines above.
  expect(weightedLoss({ infantry: 0 })).toBeNull();
});

describe('a stored career', () => {
  test('is empty when there is none', () => {
    const empty = cleanCareer(undefined);
    expect(empty).toMatchObject({ battles: 0, rank: 0, experiencePoints: 0, lastName: '', recent: [] });
    expect(empty.equipped).toEqual({ rank: {}, medal: {} });
    expect(careerStats(empty)).toEqual({ winRate: 0, lossRatio: Infinity, winTime: Infinity, heavyRate: 0 });
    expect(combatRating(empty)).toBe(0);
  });

  test('gets its points from its counts when it is older than the points', () => {
    // The points are worked out from the counts as stored, 3 × 10 + 9 × 10 = 120, while the wins
    // kept are limited to the 3 battles.
    const old = cleanCareer({ battles: 3, wins: 9, rank: 12 });
    expect(old).toMatchObject({ wins: 3, experiencePoints: 120, rank: 9 });
  });

  test('keeps valid rows only', () => {
    // Merit of -1 is valid here, since an escape can cost points; milestones take no negative
    // counts.
    const row = [5, 'draw', 60, 0, -1, 2, 3, 4];
    const milestone = [5, 'medal', 9, 1, 2, 3, 4, 5, 6, 7, 8];
    const cleaned = cleanCareer({
      recent: [row, row.slice(1), [5, 'won', 60, 0, -1, 2, 3, 4], [5, 'draw', 0.5, 0, -1, 2, 3, 4], 'row'],
      milestones: [milestone, milestone.with(2, 0), milestone.with(2, 10), milestone.with(1, 'toString')],
    });
    expect(cleaned.recent).toEqual([row]);
    expect(cleaned.milestones).toEqual([milestone]);
  });

  test('wears only what its player owns, each piece in its place', () => {
    const cleaned = cleanCareer({
      owned: ['medal-back-2', 'rank-laurel', 'rank-laurel', 'constructor', 'rank-top-0'],
      equipped: {
        rank: 'rank-laurel',
        medal: { top: 'medal-back-2', back: 'medal-back-1', left: 'rank-top-0' },
      },
    });
    // The old id is translated, the duplicate merges, and the order follows the table of
    // decorations.
    expect(cleaned.owned).toEqual(['rank-top-0', 'rank-left-0', 'medal-back-2']);
    // The place comes from the decoration, not from the stored key: the piece filed under top
    // lands at the back. The unowned piece and the rank piece among the medals are dropped.
    expect(cleaned.equipped).toEqual({ rank: { left: 'rank-left-0' }, medal: { back: 'medal-back-2' } });
    expect(Object.keys(decorations)).toHaveLength(36);
    expect(decorations['medal-back-2']).toEqual(['medal', '后 · 珐琅罗盘', 150, 'back', 2]);
  });
});
