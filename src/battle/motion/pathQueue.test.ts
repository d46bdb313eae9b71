/*
 * Checks how the planning queue is worked off: how many plans a step makes, which entries stay,
 * how a plan is fitted to goal and barracks, and what a failing planner leaves behind. Six actors
 * are queued afresh before each test, and a faked clock keeps real time out of the results. Some
 * tests hand workQueue a planner of their own, to fix the points it returns.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import { BASES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { squaredDistanceToSegment } from './barracksGround';
import { processPaths, workQueue } from './pathQueue';
import { planningClock } from './planningClock';
import { routeTo } from './routeRequests';
import { reservedRules } from './routeRules';

let s: BattleState;
let waiting: Actor[];

beforeEach(() => {
  s = emptyMatch();
  Object.assign(s.contacts[0], { x: 1800, y: 1170, radius: 100, active: true, known: true });
  waiting = Array.from({ length: 6 }, (_, i) => field(s, 0, { x: 1500, y: 1100 + i * 20 }));
  // The strongpoint lies across all six lines, and with rush set that rules out a straight route,
  // so all of them are queued.
  for (const a of waiting) routeTo(s, a, { x: 2100, y: a.y }, true);
  // Ordinary requests can be put off by up to 0.8 seconds; with zero they are ready now.
  for (const a of waiting) a.routeReadyAt = 0;
  vi.spyOn(planningClock, 'now').mockReturnValue(0);
});

afterEach(() => vi.restoreAllMocks());

const idsOf = (actors: Actor[]) => actors.map((a) => a.id);

test('a slow device makes one plan a step, a fast one as many as it may', () => {
  let now = 0;
  vi.spyOn(planningClock, 'now').mockImplementation(() => {
    // The first reading is 4, which puts the deadline at 7; after one plan the clock says 8 and
    // the step ends.
    now += 4;
    return now;
  });
  processPaths(s);
  expect(s.planQueue).toEqual(idsOf(waiting.slice(1)));

  vi.spyOn(planningClock, 'now').mockReturnValue(0);
  processPaths(s, 3);
  expect(s.planQueue).toEqual(idsOf(waiting.slice(4)));
  expect([...s.queued]).toEqual(s.planQueue);
});

test('plans that are not ready yet move to the end; entries that no longer count are dropped', () => {
  const [late, dead, gone, settled, next, last] = waiting;
  late.routeReadyAt = 1;
  dead.alive = false;
  s.actorIndex.delete(gone.id);
  s.queued.delete(gone.id);
  settled.needsPath = false;
  // Only real plans use up the budget: late is kept, the three after it are dropped, next takes
  // the one plan, and last isn't visited.
  processPaths(s, 1);
  expect(s.planQueue).toEqual(idsOf([last, late]));
  expect([...s.queued].sort()).toEqual(idsOf([last, late]).sort());
  expect(next.needsPath).toBe(false);
  expect(dead.needsPath).toBe(false);
});

test('a way round ground under fire leads up to the goal too, not just beside it', () => {
  const [a] = waiting;
  // The last point lies about 14 from the goal, while end names the goal itself. Measured from
  // end, no closing leg would seem necessary.
  const plan = () => ({ points: [{ x: 2090, y: a.goal.y + 10 }], end: { ...a.goal }, reachable: true });
  workQueue({ ...reservedRules, plan }, s, 1);
  expect(a.path.at(-1)).toEqual(a.goal);
});

test('a plan that crosses the actor’s own barracks is bent round it', () => {
  const [a] = waiting;
  const [{ x, y }] = BASES;
  Object.assign(a, { x: x + 206, y: y - 20, leftBarracks: true });
  // The first two points lie 50 and 150 from the centre, well inside the circle the path must keep
  // out of.
  const points = [-50, -150, -300].map((way) => ({ x: x + way, y }));
  workQueue({ ...reservedRules, plan: () => ({ points, end: points[2], reachable: false }) }, s, 1);
  expect(a.path.at(-1)).toEqual(points[2]);
  const legs = a.path.map((point, i) => squaredDistanceToSegment(BASES[0], a.path[i - 1] ?? a, point));
  expect(Math.sqrt(Math.min(...legs))).toBeGreaterThan(205);
});

test('a plan goes round what a rush avoids and ends at the goal itself', () => {
  processPaths(s);
  for (const a of waiting) {
    expect(a).toMatchObject({ needsPath: false, blocked: false, tacticalRoute: true, pathIndex: 0 });
    expect(a.path.length).toBeGreaterThan(1);
    expect(a.path.at(-1)).toEqual(a.goal);
  }
});

test('a planner that fails names the actor, and the actor can ask again', () => {
  const [a] = waiting;
  const broken = {
    ...reservedRules,
    plan: () => {
      throw new Error('No grid');
    },
  };
  expect(() => workQueue(broken, s, 64)).toThrow(`No grid | ${a.id} infantry from 1500,1100 to 2100,1100`);
  expect(s.planQueue).toEqual(idsOf(waiting.slice(1)));
  // The failure left the actor blocked, so isUnderway doesn't take the same goal for one already
  // being approached.
  routeTo(s, a, a.goal, true);
  expect(s.planQueue.at(-1)).toBe(a.id);
});
