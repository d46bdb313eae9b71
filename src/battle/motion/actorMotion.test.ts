/*
 * Checks how move carries single actors along: vehicles, people on foot, flyers, and anybody in or
 * near a barracks. Each test gets a fresh match, places an actor with its goal and path set by
 * hand, and drives it in fixed steps through run, which also advances the battle clock.
 * Expectations look at speed, heading, posture effects and distance covered, mostly after a few
 * simulated seconds.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { Actor, ActorData, BattleState, Point } from '../../records/battleTypes';
import { heightAt } from '../../rules/battlefield/groundHeight';
import { BASES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { move } from './actorMotion';
import { setNavigationTest } from './navigationSwitches';

const DT = 0.05;

let s: BattleState;

beforeEach(() => {
  s = emptyMatch();
});

/** Puts an actor on the plain in the west, on its way to a point. */
function sent(data: Partial<ActorData>, goal: Point): Actor {
  // The path is written directly, so no route planning takes part unless move itself asks for it.
  const a = field(s, data.team ?? 0, { x: 700, y: 1170, ...data });
  return Object.assign(a, { goal, path: [goal] });
}

const tank = { type: 'vehicle', role: 'tank' } as const;

/** Distance covered in so many seconds. */
function run(a: Actor, seconds: number): number {
  const { x, y } = a;
  // Rounding keeps the number of steps exact where the division is not: 1.9 seconds are 38 steps.
  for (let i = 0; i < Math.round(seconds / DT); i++) {
    // The clock has to advance here, because move compares it with combatUntil, replanAfter and
    // the time spent in a barracks.
    s.elapsed += DT;
    move(s, a, DT);
  }
  // This is the straight line between start and end, so a detour counts for less than its length.
  return Math.hypot(a.x - x, a.y - y);
}

describe('vehicles', () => {
  test('speed up, and slow down to reach their goal', () => {
    const a = sent(tank, { x: 800, y: 1170 });
    run(a, 1);
    expect(a.currentSpeed).toBeCloseTo(18, 0);
    run(a, 10);
    expect(a).toMatchObject({ pathIndex: 1, currentSpeed: 0 });
    expect(Math.abs(a.x - 800)).toBeLessThan(4);
  });

  test.each([
    ['backs up to a near point behind it', { x: 600, y: 1170 }, -1, 0],
    ['turns round for a far one', { x: 300, y: 1170 }, 1, Math.PI],
  ])('%s', (_, goal, direction, heading) => {
    const a = sent(tank, goal);
    move(s, a, DT);
    expect(a.driveDirection).toBe(direction);
    // One step of 0.05 seconds already gives 0.9 in reverse, while a tank that has to turn round
    // stays at 0 for now.
    expect(a.currentSpeed).toBeCloseTo(direction === 1 ? 0 : 0.9);
    run(a, 4);
    expect(a.x).toBeLessThan(690);
    // Cosines are compared so that a heading of π and one of -π count as the same direction.
    expect(Math.cos(a.heading)).toBeCloseTo(Math.cos(heading));
  });

  test('that defend turn to their side of the line', () => {
    const a = sent({ ...tank, role: 'heavy' }, { x: 700, y: 1170 });
    Object.assign(a, { path: [], stage: 'defend_hold', defenseHeading: 1 });
    run(a, 1);
    expect(a.heading).toBeCloseTo(0.85);
    // After 0.85 in the first second only 0.15 is left, so this also shows that the turn stops at
    // 1.
    run(a, 1);
    expect(a.heading).toBeCloseTo(1);
  });
});

describe('people', () => {
  // Answers the speed after one step as a ratio to that of an unchanged soldier on the same spot,
  // so the ground cancels out.
  const pace = (changes: Partial<Actor>) => {
    const a = sent({}, { x: 900, y: 1170 });
    move(s, a, DT);
    const upright = a.currentSpeed ?? 0;
    const b = Object.assign(sent({}, { x: 900, y: 1170 }), changes);
    move(s, b, DT);
    return (b.currentSpeed ?? 0) / upright;
  };

  // A combatUntil of 9 lies ahead and one of 0 is over. Under an order move changes the posture
  // before it walks, so crouched turns to prone, and prone to standing, within the measured step.
  test.each([
    ['crawl', { posture: 'prone' }, 1 / 3],
    ['creep from cover to cover', { coverState: { until: 9 } }, 0.45],
    ['run from fire', { reaction: { until: 9, resumeGoal: { x: 0, y: 0 } } }, 42 / 27],
    ['fight while they crouch', { posture: 'crouched', targetId: 'enemy', combatUntil: 9 }, 0],
    ['crawl on under an order', { posture: 'crouched', commandActive: true, combatUntil: 9 }, 1 / 3],
    ['get up again after the fight', { posture: 'prone', commandActive: true, combatUntil: 0 }, 1],
  ] as [string, Partial<Actor>, number][])('%s', (_, changes, factor) => {
    expect(pace(changes)).toBeCloseTo(factor);
  });

  test('lie on the ground and lean with its slope', () => {
    // Both start at the same point and walk in opposite directions, so one slope must give pitches
    // of opposite sign.
    const uphill = sent({ x: 1520, y: 800 }, { x: 1520, y: 540 });
    const downhill = sent({ x: 1520, y: 800 }, { x: 1520, y: 1000 });
    for (const a of [uphill, downhill]) run(a, 1);
    expect(uphill.z).toBeCloseTo(heightAt(uphill.x, uphill.y));
    expect(uphill.pitch).toBeGreaterThan(0.1);
    expect(downhill.pitch).toBeLessThan(-0.1);
    expect(downhill.speedFactor).toBeGreaterThan(uphill.speedFactor);
  });
});

describe('with closed barracks', () => {
  const base = BASES[1];

  // With barracksPassThrough on, exitBarracks and blockingBase return at once and none of these
  // rules would apply.
  beforeEach(() => setNavigationTest(s, 'barracksPassThrough', false));

  test('nobody enters those of the enemy, and asks for a way round instead', () => {
    // The start lies 1 outside the forbidden radius of 205, and the straight way to the goal would
    // come within about 194 of the centre.
    const a = sent({ x: base.x - 206, y: base.y }, { x: base.x - 100, y: base.y + 300 });
    expect(run(a, 1)).toBeLessThan(5);
    expect(Math.hypot(a.x - base.x, a.y - base.y)).toBeGreaterThanOrEqual(205);
    expect(a.needsPath).toBe(true);
  });

  test.each([{}, tank])('whoever is in them may leave at once: %o', (data) => {
    const a = sent({ ...data, x: base.x + 100, y: base.y }, { x: base.x + 300, y: base.y });
    // 1.5 seconds stay below the 2 after which exitBarracks takes over, so the actor has to get
    // away by its ordinary motion.
    expect(run(a, 1.5)).toBeGreaterThan(10);
  });

  test('flyers bend round them', () => {
    const goal = { x: base.x, y: base.y + 300 };
    const a = sent({ x: base.x - 100, y: base.y - 300, flying: true }, goal);
    let nearest = 999;
    for (let i = 0; i < 1000; i++) {
      run(a, DT);
      nearest = Math.min(nearest, Math.hypot(a.x - base.x, a.y - base.y));
    }
    expect(nearest).toBeGreaterThanOrEqual(205);
    expect(Math.hypot(a.x - goal.x, a.y - goal.y)).toBeLessThan(1);
    expect(a.z).toBeGreaterThan(90);
  });

  test('flyers leave out waypoints that lie over them', () => {
    const goal = { x: base.x - 600, y: base.y + 400 };
    const a = sent({ x: base.x - 400, y: base.y - 100, flying: true }, goal);
    // The first waypoint is 150 from the centre, inside the forbidden 205, and can never be
    // reached.
    a.path = [{ x: base.x - 150, y: base.y }, goal];
    run(a, 40);
    expect(Math.hypot(a.x - goal.x, a.y - goal.y)).toBeLessThan(1);
    expect(a.path.length).toBeLessThan(20);
  });

  test('whoever lingers in his own drives straight out and then heads for his goal', () => {
    const a = sent({ team: 1, x: base.x, y: base.y + 50 }, { x: base.x, y: base.y - 800 });
    a.path = [];
    // Still below the 2 seconds indoors, so nothing moves yet.
    run(a, 1.9);
    expect(a.y).toBe(base.y + 50);
    run(a, 5);
    // He stands 50 from the centre on the far side from his goal; more than 20 away, the exit
    // follows his own bearing, π/2, and not the goal.
    expect(a.heading).toBeCloseTo(Math.PI / 2);
    while (a.barracksExit) run(a, DT);
    // The exit ends at 215, 10 beyond the barracks radius; the precision of -1 allows 5 either
    // way.
    expect(a.y - base.y).toBeCloseTo(215, -1);
    expect(a).toMatchObject({ leftBarracks: true, needsPath: true, barracksInsideSince: null });
  });
});

test('whoever found no way looks again after a while', () => {
  const a = sent({}, { x: 900, y: 1170 });
  Object.assign(a, { path: [], blocked: true, replanAfter: 2 });
  // The retry is due at 2, so nothing happens up to 1.9 and the next second includes it.
  expect(run(a, 1.9)).toBe(0);
  expect(run(a, 1)).toBeGreaterThan(20);
});
