/*
 * Plays whole battle steps to check that actors reach their goals from awkward places. A table of
 * journeys is run under several navigation profiles and collision modes, each in a battle of its
 * own with the match end and the AI switched off. Further tests cover walls that begin to count
 * later, guns that must keep their distance from resting ones, and patience at the start of a new
 * journey. Routes mostly come from routeTo, and isTravelling decides when a journey is over.
 */
import { expect, test } from 'vitest';
import type {
  Actor,
  ActorData,
  BattleState,
  CollisionMode,
  NavigationProfile,
  Point,
  SupportOrder,
} from '../../records/battleTypes';
import { squeezesPast } from '../../rules/collision/patience';
import { distance } from '../../rules/distances';
import { step } from '../match/battleStep';
import { BASES } from '../state/battleTables';
import { deploySupport } from '../support/supportSupply';
import { emptyMatch, field } from '../testing/smallMatch';
import { isTravelling } from './journey';
import { setCollisionMode, setNavigationProfile } from './navigationSwitches';
import { routeTo } from './routeRequests';

const tank = { type: 'vehicle', role: 'tank' } as const;
const [home, enemies] = BASES;
const row = (count: number, place: (i: number) => Point) => Array.from({ length: count }, (_, i) => place(i));

interface Journey {
  /** Those who set out together, the others who stand about, and how far the goals lie from the starts. */
  from: readonly Point[];
  /**
   * Applies to the resting actors too, so tanks meet a line of tanks.
   */
  data?: Partial<ActorData>;
  resting?: readonly Point[];
  /**
   * Added to each start, so a group keeps its shape at the goal.
   */
  way: Point;
}

/** Where actors have stood for the rest of a match. */
const JOURNEYS: Record<string, Journey> = {
  'round a building': { from: [{ x: 1000, y: 701 }], way: { x: 240, y: 0 } },
  'away from a wall right at which he stands': { from: [{ x: 1095, y: 673.95 }], way: { x: 200, y: 0 } },
  'to a place on which a building stands': { from: [{ x: 900, y: 701 }], way: { x: 202, y: 0 } },
  'through the line of their own defence': {
    from: row(3, (i) => ({ x: 1500, y: 1000 + 80 * i })),
    data: tank,
    resting: row(30, (i) => ({ x: 1600, y: 600 + 39 * i })),
    way: { x: 220, y: 0 },
  },
  'past each other where it is narrow': {
    from: [
      ...row(6, (i) => ({ x: 1400, y: 900 + 12 * i })),
      ...row(6, (i) => ({ x: 1600, y: 900 + 12 * i })),
    ],
    way: { x: 0, y: 200 },
  },
  'out of the barracks as a wave': {
    from: row(20, (i) => ({ x: home.x + 20 * (i % 5), y: home.y + 20 * Math.floor(i / 5) })),
    way: { x: 600, y: 0 },
  },
  'away from the edge of the enemy’s barracks': {
    from: row(4, (i) => ({ x: enemies.x - 202 * Math.cos(i), y: enemies.y + 202 * Math.sin(i) })),
    data: tank,
    way: { x: -500, y: 0 },
  },
  'over the edge of the enemy’s barracks by air': {
    from: [{ x: enemies.x, y: enemies.y - 203 }],
    data: { flying: true },
    way: { x: 0, y: 700 },
  },
  'past each other in the air': {
    from: row(4, (i) => ({ x: 1400 + 60 * i, y: 1100 })),
    data: { flying: true },
    resting: [{ x: 1750, y: 1100 }],
    way: { x: 400, y: 0 },
  },
  'behind the rocks at the edge of the field': {
    from: [{ x: 522, y: 1886 }],
    data: tank,
    way: { x: 34, y: 211 },
  },
  'into a corner between buildings and rocks': { from: [{ x: 3550, y: 640 }], way: { x: 136, y: 99 } },
  'along the edge of the field': { from: [{ x: 93, y: 420 }], way: { x: 0, y: 900 } },
  'round a building to the edge of the field': { from: [{ x: 1200, y: 700 }], way: { x: -1107, y: -280 } },
};

/**
 * Every journey in the table is played under each of these pairs.
 */
const RULES: [NavigationProfile, CollisionMode][] = [
  ['desktop', 'spatial'],
  ['mobile-reserved', 'none'],
  ['mobile-reserved', 'basic'],
  ['mobile-reserved', 'spatial'],
];

function playUntilAllHaveArrived(s: BattleState, actors: readonly Actor[], limit: number): void {
  // The limit is a reading of the battle clock, not a duration from the call. Running out of time
  // does not fail here; the caller has to check who arrived.
  while (s.elapsed < limit && actors.some(isTravelling)) step(s, 0.05);
}

function quietField(profile: NavigationProfile, mode: CollisionMode): BattleState {
  const s = emptyMatch();
  // evaluateMatch returns at once when this is off, so no battle can end in the middle of a
  // journey.
  s.matchEnabled = false;
  s.aiEnabled = false;
  setNavigationProfile(s, profile, mode);
  return s;
}

test.each(RULES)('with the profile %s and collision %s everybody gets', (profile, mode) => {
  for (const [where, { from, data, resting = [], way }] of Object.entries(JOURNEYS)) {
    const s = quietField(profile, mode);
    // Those at rest are placed before any route is requested, and get none themselves.
    for (const place of resting) field(s, 0, { ...data, ...place });
    const actors = from.map((place) => field(s, 0, { ...data, ...place }));
    for (const a of actors) routeTo(s, a, { x: a.x + way.x, y: a.y + way.y });
    const start = Math.max(...actors.map((a) => distance(a, a.goal)));
    // Allows 20 seconds plus the longest distance at a pace of 8 per second: 240 gives 50 seconds.
    // The distance runs to the goal that routeTo has left in the actor, not to the start plus the
    // way.
    playUntilAllHaveArrived(s, actors, 20 + start / 8);
    // Both conditions are needed: an actor may have ended its journey without being near its goal.
    const late = actors.filter((a) => isTravelling(a) || distance(a, a.goal) > 5);
    // Comparing the reduced records with an empty list makes a failure show which journey and
    // which actors were late.
    expect(late.map(({ id, x, y, goal, path }) => ({ where, id, x, y, goal, path }))).toEqual([]);
  }
});

test('whoever is in a building when its walls begin to count comes out', () => {
  const s = quietField('desktop', 'none');
  const actors = [field(s, 0), field(s, 0, tank)];
  for (const a of actors) {
    Object.assign(a, { x: 1095, y: 700 });
    routeTo(s, a, { x: 1095, y: 900 });
  }
  // The walls come into force only after both actors stand inside and have their routes, so
  // neither route was planned with them.
  setCollisionMode(s, 'basic');
  playUntilAllHaveArrived(s, actors, 60);
  for (const a of actors) expect(distance(a, a.goal)).toBeLessThan(5);
});

test('a whole battery drives from one place to its positions, and round those who stand there', () => {
  const s = quietField('desktop', 'basic');
  for (let i = 0; i < 12; i++)
    deploySupport(s, { id: `A${i}`, type: 'artillery', team: 0, era: '1970', battery: 1 });
  playUntilAllHaveArrived(s, s.supportUnits, 90);
  expect(s.supportUnits.filter(isTravelling)).toEqual([]);
  const [gun, other] = s.supportUnits;
  // Mirrors the gun's place through the other gun, so that the straight way leads right over it:
  // from 100 past 140 to 180.
  const beyond = { x: 2 * other.x - gun.x, y: 2 * other.y - gun.y };
  gun.supportStage = 'relocating';
  routeTo(s, gun, beyond);
  let nearest = 999;
  while (isTravelling(gun) && s.elapsed < 300) {
    step(s, 0.05);
    // Sampled after each step, since the end position alone would not show that the gun had come
    // too close on the way.
    nearest = Math.min(nearest, distance(gun, other));
  }
  expect(nearest).toBeGreaterThan(36);
});

// The columns are how far the goal lies beyond the resting gun and where the moving one ends
// relative to it. A goal 20 beyond lies within the space of 36 that has to stay free, so the gun
// stops about 36 short of the other.
test.each([
  ['drives round it', 200, 200],
  ['has arrived when it was going right there', 20, -36],
])('a gun stops short of one that has come to rest on its way, and %s', (_, way, end) => {
  const s = quietField('desktop', 'basic');
  for (const id of ['A1', 'A2'])
    deploySupport(s, { id, type: 'artillery', team: 0, era: '1970', battery: 1 });
  const [gun, other] = s.supportUnits;
  Object.assign(other, { x: 1500, y: 900, path: [] });
  const goal = { x: other.x + way, y: other.y };
  // Both guns share one y, so the path set here leads straight through the resting one.
  Object.assign(gun, { x: 1300, y: 900, goal, path: [goal] });
  let nearest = 999;
  while (s.elapsed < 60 && isTravelling(gun)) {
    step(s, 0.05);
    nearest = Math.min(nearest, distance(gun, other));
  }
  expect(nearest).toBeGreaterThan(36);
  expect(gun.x - other.x).toBeCloseTo(end, -1);
});

/** A gun or launcher sets out from among guns that have come to rest around it. */
function surrounded(type: SupportOrder['type']): { s: BattleState; gun: Actor } {
  const s = quietField('desktop', 'basic');
  deploySupport(s, { id: 'first', type, team: 0, era: '1970', battery: 1 });
  for (let i = 0; i < 4; i++)
    deploySupport(s, { id: `A${i}`, type: 'artillery', team: 0, era: '1970', battery: 1 });
  // Relies on the gun deployed first also standing first in supportUnits.
  const [gun, ...others] = s.supportUnits;
  Object.assign(gun, { x: 1500, y: 900, supportStage: 'relocating', relocationLastProgress: 0 });
  others.forEach((other, i) => {
    // Quarter turns put the four at (1530, 900), (1500, 930), (1470, 900) and (1500, 870). At 30
    // they are nearer than the 36 kept elsewhere, so the gun starts out too close to all of them.
    const angle = (i * Math.PI) / 2;
    Object.assign(other, { x: 1500 + 30 * Math.cos(angle), y: 900 + 30 * Math.sin(angle), path: [] });
  });
  routeTo(s, gun, { x: 1700, y: 900 });
  return { s, gun };
}

test('a gun gets out from among others that have come to rest around it', () => {
  const { s, gun } = surrounded('artillery');
  playUntilAllHaveArrived(s, [gun], 60);
  expect(distance(gun, { x: 1700, y: 900 })).toBeLessThan(5);
});

test('a launcher gets out too, though it looks for another place every few seconds', () => {
  const { s, gun } = surrounded('rocket');
  playUntilAllHaveArrived(s, [gun], 90);
  expect(gun.supportStage).toBe('ready');
  // The launcher may choose another place than the one it was sent to, so only its distance from
  // the start is checked.
  expect(distance(gun, { x: 1500, y: 900 })).toBeGreaterThan(100);
});

test('who sets out again waits for the others at first, however short his way is', () => {
  const s = quietField('desktop', 'spatial');
  const a = field(s, 0, { x: 1400, y: 900 });
  routeTo(s, a, { x: 1500, y: 900 });
  playUntilAllHaveArrived(s, [a], 30);
  // Lets time pass without a step, so that waiting counted from the first journey would be long
  // over when the second begins.
  s.elapsed += 10;
  routeTo(s, a, { x: 1600, y: 900 });
  step(s, 0.05);
  // It must be travelling as well, or the second answer would say nothing about an actor on its
  // way.
  expect([isTravelling(a), squeezesPast(s, a)]).toEqual([true, false]);
});
