/*
 * Checks what becomes of a request to move: where its goal is put, whether it is ignored, answered
 * with a route at once or queued, and how the profile changes that. Each test starts with one
 * actor at (1500, 1170) in an empty match. Rules are changed through the navigation switches,
 * which also route actors again, so the tests set them before the request they look at.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { Actor, BattleState, Point } from '../../records/battleTypes';
import { BASES, MINES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { setNavigationProfile, setNavigationTest } from './navigationSwitches';
import { processPaths } from './pathQueue';
import { redirect, routeTo } from './routeRequests';

let s: BattleState;
let a: Actor;

beforeEach(() => {
  s = emptyMatch();
  a = field(s, 0, { x: 1500, y: 1170 });
});

const distance = (p: Point, q: Point) => Math.hypot(p.x - q.x, p.y - q.y);

/** A known strongpoint across the way from (1500, 1170) to (2100, 1170). */
function putContactInTheWay() {
  Object.assign(s.contacts[0], { x: 1800, y: 1170, radius: 100, active: true, known: true });
}

describe('where a goal ends up', () => {
  test('goals in a barracks move out of it on the side of the actor', () => {
    for (const base of BASES) {
      routeTo(s, a, { x: base.x + 100, y: base.y });
      expect(distance(a.goal, base)).toBeCloseTo(225);
      // The goal lies on the line from the centre to the actor, so his way is shorter by just
      // those 225.
      expect(distance(a.goal, a)).toBeCloseTo(distance(a, base) - 225);
    }
  });

  test('closed barracks stay open to their own actor until he has left them', () => {
    setNavigationTest(s, 'barracksPassThrough', false);
    routeTo(s, a, BASES[0]);
    expect(a.goal).toEqual({ x: BASES[0].x, y: BASES[0].y });
    // From here on his own barracks are forbidden to him as well, and a goal within 220 of the
    // centre is moved out to 225.
    a.leftBarracks = true;
    routeTo(s, a, { x: BASES[0].x + 1, y: BASES[0].y });
    expect(distance(a.goal, BASES[0])).toBeCloseTo(225);
  });

  test('an engineer stops beside his laboratory', () => {
    const { engineer } = s.research[0];
    Object.assign(engineer, { x: MINES[0].x, y: MINES[0].y + 400 });
    routeTo(s, engineer, MINES[0]);
    expect(engineer.goal.x).toBeCloseTo(MINES[0].x);
    // He comes from below, so the point 55 from the centre on his side has the larger y.
    expect(engineer.goal.y).toBeCloseTo(MINES[0].y + 55);
  });
});

test('asking again for the goal that is being approached changes nothing', () => {
  putContactInTheWay();
  const other = field(s, 0, { x: 1500, y: 1200 });
  for (const u of [a, other]) routeTo(s, u, { x: 2100, y: 1170 }, true);
  const before = structuredClone({ a, queue: s.planQueue });
  // Were the request queued again, a later ready time could show up in the comparison.
  s.elapsed = 0.5;
  routeTo(s, a, { x: 2100, y: 1170 }, true);
  expect({ a, queue: s.planQueue }).toEqual(before);

  // Without rush it is a different request, though the goal is the same. Strongpoints no longer
  // count against the straight line, so the route is given at once.
  routeTo(s, a, { x: 2100, y: 1170 }, false);
  expect(a).toMatchObject({ avoidVision: false, needsPath: false, path: [{ x: 2100, y: 1170 }] });
});

test('an urgent request goes to the head of the queue and stops the actor', () => {
  putContactInTheWay();
  const others = [field(s, 0, { x: 1500, y: 1200 }), field(s, 0, { x: 1500, y: 1230 })];
  for (const u of [...others, a]) routeTo(s, u, { x: 2100, y: 1170 }, true);
  // The actor was third in the queue. His old entry is taken out as he is put first, so he isn't
  // listed twice.
  redirect(s, a, { x: 2100, y: 1180 }, true);
  expect(s.planQueue).toEqual([a.id, others[0].id, others[1].id]);
  expect(a).toMatchObject({ path: [], needsPath: true, routeReadyAt: 0 });
});

// The open rules ignore the request and keep the goal from before the blow; the reserved rules put
// the new one in its place.
test.each([
  ['desktop', { x: 1900, y: 1170 }],
  ['mobile-reserved', { x: 1500, y: 1500 }],
] as const)('what an ordinary request during a reaction means with the profile %s', (profile, home) => {
  setNavigationProfile(s, profile);
  a.reaction = { until: 9, resumeGoal: { x: 1900, y: 1170 } };
  // During a reaction an ordinary request returns before goal or path are written, so both must be
  // the same afterwards.
  const { goal, path } = a;
  routeTo(s, a, { x: 1500, y: 1500 });
  expect(a.reaction.resumeGoal).toEqual(home);
  expect(a).toMatchObject({ goal, path });
});

describe('a way across the enemy barracks', () => {
  const beyond = { x: BASES[1].x, y: BASES[1].y + 400 };

  beforeEach(() => {
    // Start and goal lie 400 on either side of the centre, so the straight line runs right through
    // it.
    Object.assign(a, { x: BASES[1].x, y: BASES[1].y - 400 });
  });

  test('becomes an arc at once when nothing is ever planned', () => {
    setNavigationTest(s, 'barracksPassThrough', false);
    // The open rules skip planning only with collision mode none and this flag off; otherwise the
    // actor would be queued.
    setNavigationTest(s, 'dangerRadius', false);
    routeTo(s, a, beyond);
    expect(s.planQueue).toEqual([]);
    expect(a.path.at(-1)).toEqual(beyond);
    expect(a.path.length).toBeGreaterThan(10);
    // The last point is left out, because it is the goal itself and lies 400 from the centre.
    for (const point of a.path.slice(0, -1)) expect(distance(point, BASES[1])).toBeCloseTo(232);
  });

  test('is planned round the circle with the reserved profile', () => {
    setNavigationProfile(s, 'mobile-reserved');
    routeTo(s, a, beyond);
    expect(s.planQueue).toEqual([a.id]);
    // Later than the 0.8 seconds over which ordinary plans are spread, so the entry is ready
    // whatever delay it drew.
    s.elapsed = 1;
    processPaths(s);
    expect(a.path.length).toBeGreaterThan(1);
    expect(a.path.at(-1)).toEqual(beyond);
    for (const point of a.path) expect(distance(point, BASES[1])).toBeGreaterThan(205);
  });
});
