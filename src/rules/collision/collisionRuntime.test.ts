/*
 * Drives the desktop and phone runtimes through small hand-made battles and checks where actors
 * may stand, how they steer round things and what a change of mode resets. Each battle is updated
 * once when it is built; a test that then shifts actors by hand updates again, while relocate
 * keeps the bookkeeping current by itself. Single moves are compared with exact distances, whole
 * journeys only with how near they end to the goal.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, CollisionMode } from '../../records/battleTypes';
import type { CollisionRuntime } from '../../records/collisionTypes';
import { constrain } from '../battlefield/battlefieldOutline';
import { distance } from '../distances';
import { desktopRuntime, phoneRuntime } from './runtimes';

const BARRACKS = { x: 502, y: 1032 };
const LAB = { x: 1500, y: 900 };
const RUNTIMES: [string, CollisionRuntime][] = [
  ['desktop', desktopRuntime],
  ['mobile', phoneRuntime],
];

/** The fields of a battle that collisions read. */
function battle(actors: Actor[], collisionMode: CollisionMode = 'spatial'): BattleState {
  const s = {
    collisionMode,
    mapId: 'dunes',
    elapsed: 0,
    bases: [BARRACKS],
    research: [LAB],
    formations: [],
    enemyGroups: [],
    planQueue: [],
    queued: new Set(),
    nav: { graphs: new Map() },
    actorIndex: new Map(actors.map((a) => [a.id, a])),
  } as unknown as BattleState;
  // Done here so that a test can ask for a move or a course at once.
  desktopRuntime.update(s, actors);
  return s;
}

/**
 * The given fields are spread last, so they override the defaults, the type included.
 */
function actor(id: string, x: number, y: number, fields: Partial<Actor> = {}): Actor {
  return { id, type: 'vehicle', team: 0, alive: true, x, y, path: [], pathIndex: 0, ...fields } as Actor;
}

test.each(['none', 'basic'] as const)('in the mode "%s" actors are only kept on the battlefield', (mode) => {
  const tank = actor('a', 700, 1000);
  const s = battle([tank, actor('b', 710, 1000)], mode);
  const onBarracks = { ...BARRACKS };
  // Identity is asked for, not equality: a point that needs no correction comes back as the same
  // object.
  expect(desktopRuntime.move(s, tank, onBarracks)).toBe(onBarracks);
  expect(desktopRuntime.move(s, tank, { x: -50, y: 900 })).toEqual(constrain({ x: -50, y: 900 }));
  expect(desktopRuntime.steer(s, tank, onBarracks)).toBe(onBarracks);
  expect(desktopRuntime.blocker(s, tank, onBarracks)).toBeNull();
  expect(desktopRuntime.diagnostics(s)).toEqual({ mode, cells: 0, fields: 0, pairs: 0 });
});

test('an actor is pushed out of what stands on the ground, an aircraft flies over it', () => {
  const tank = actor('a', 600, 1032);
  const drone = actor('d', 600, 1032, { type: 'drone', flying: true });
  const s = battle([tank, drone]);
  const wanted = { x: BARRACKS.x + 30, y: BARRACKS.y };
  const point = desktopRuntime.move(s, tank, wanted);
  // The circle's 60, the vehicle's 18 and a margin of 0.1 put him at x = 580.1. He starts 98 away,
  // so the rule for those already inside doesn't shorten the push.
  expect(point.x).toBeCloseTo(BARRACKS.x + 60 + 18 + 0.1);
  expect(desktopRuntime.blocker(s, tank, wanted)).toMatchObject({ ...BARRACKS, radius: 60 });
  expect(desktopRuntime.move(s, drone, wanted)).toBe(wanted);
});

test('actors keep their distance from those who fly as they do', () => {
  const place = { x: 800, y: 1100 };
  const [a, b] = [actor('a', 700, 1100), actor('b', place.x, place.y)];
  const late = actor('c', 700, 1100, { type: 'infantry' });
  const drone = actor('d', 700, 1100, { type: 'drone', modernRole: 'combat_drone', flying: true });
  const s = battle([a, b, late, drone]);
  // On the very same point there is no direction to push in, so the ids decide: 'a' sorts before
  // 'b' and goes left by 18 + 18 + 0.2.
  expect(desktopRuntime.move(s, a, { ...place })).toEqual({ x: place.x - 36.2, y: place.y });
  // 'c' sorts after 'b' and goes right, by 5 + 18 + 0.2 as infantry.
  expect(desktopRuntime.move(s, late, { ...place })).toEqual({ x: place.x + 23.2, y: place.y });
  // Only 5 apart, but with a direction: the push follows the line between the two, here straight
  // along y.
  expect(desktopRuntime.move(s, late, { x: place.x, y: place.y + 5 }).y).toBeCloseTo(place.y + 23.2);
  expect(desktopRuntime.move(s, drone, place)).toBe(place);
  // Also who has stood on that very point before.
  late.x = place.x;
  // His own distance from 'b' is now 0, which as a limit would push him nowhere; coinciding points
  // are handled before that limit applies.
  expect(desktopRuntime.move(s, late, { ...place })).toEqual({ x: place.x + 23.2, y: place.y });
  expect(desktopRuntime.diagnostics(s).pairs).toBeGreaterThan(0);
});

test('an actor that moved on no longer keeps others from its old place', () => {
  const place = { x: 800, y: 1100 };
  const [a, b] = [actor('a', 700, 1100), actor('b', place.x, place.y)];
  const s = battle([a, b]);
  desktopRuntime.relocate(s, b, { x: 1000, y: 1100 });
  expect(desktopRuntime.move(s, a, place)).toBe(place);
  // The wanted point is 10 short of the new place, so he is held back to 36.2 from it, at 963.8.
  const behind = desktopRuntime.move(s, a, { x: 990, y: 1100 });
  expect(behind.x).toBeCloseTo(1000 - 36.2);
});

/** Steps the last of the actors to the goal as the motion of a battle would, and tells how near he got. */
function march(runtime: CollisionRuntime, actors: Actor[], goal: { x: number; y: number }): number {
  const s = battle(actors);
  const a = actors[actors.length - 1];
  // At most 5 a step, 1500 steps cover 7500, which leaves room for detours but ends a march that
  // gets stuck.
  for (let step = 0; step < 1500 && distance(a, goal) > 1; step++) {
    s.elapsed += 0.05;
    runtime.update(s, actors);
    const to = runtime.steer(s, a, goal);
    // The cap of 1 makes him land on a near target instead of overshooting it.
    const share = Math.min(1, 5 / distance(a, to));
    const next = { x: a.x + (to.x - a.x) * share, y: a.y + (to.y - a.y) * share };
    // The point is first corrected by move, then relocate writes it to the actor and files him
    // there.
    runtime.relocate(s, a, runtime.move(s, a, next));
  }
  return distance(a, goal);
}

test.each(RUNTIMES)('%s: a long way leads round barracks, laboratory and buildings', (_, runtime) => {
  expect(march(runtime, [actor('a', 330, 1032)], { x: 3300, y: 1040 })).toBeLessThan(20);
});

test('the widest vehicles go round a gap that others drive through', () => {
  const [tank, shield] = [actor('a', 3600, 640), actor('b', 3600, 640, { modernRole: 'shield' })];
  // The goal lies almost straight along y, only 4 aside in x, so a large x offset of the steering
  // point means a detour.
  const asideOf = (a: Actor) => Math.abs(phoneRuntime.steer(battle([a]), a, { x: 3596, y: 850 }).x - a.x);
  expect(asideOf(tank)).toBeLessThan(10);
  expect(asideOf(shield)).toBeGreaterThan(50);
});

test('a flyer slips past one who hovers where he is going', () => {
  const goal = { x: 900, y: 1100 };
  const fields = { type: 'drone', modernRole: 'combat_drone', flying: true } as const;
  const hovering = actor('a', goal.x, goal.y, fields);
  // Two such flyers keep 9 + 9 + 0.2 = 18.2 apart when they are separated, so ending within 1 of
  // the goal shows that he was let past.
  expect(march(phoneRuntime, [hovering, actor('b', 700, 1100, fields)], { ...goal })).toBeLessThan(1);
});

test('the desktop keeps its course for a moment, the phone looks again', () => {
  const [onDesktop, onPhone] = RUNTIMES.map(([, runtime]) => {
    const [tank, other] = [actor('a', 800, 1100), actor('b', 1400, 1100)];
    const s = battle([tank, other]);
    // Sets the clock, updates the runtime with the current places and asks for the course, in the
    // order of a battle's step.
    const headsFor = (elapsed: number) => {
      s.elapsed = elapsed;
      runtime.update(s, [tank, other]);
      return runtime.steer(s, tank, { x: 900, y: 1100 });
    };
    // With the way free, the course is a point 70 ahead.
    expect(headsFor(0)).toEqual({ x: 870, y: 1100 });
    // Puts the other actor right in the way, after the first course was chosen.
    other.x = 830;
    tank.x = 801;
    return headsFor;
  });
  // Still 70 straight ahead of the new x of 801, though the other now stands 29 in front.
  expect(onDesktop(0.1)).toEqual({ x: 871, y: 1100 });
  // Both sidestep to the right of their way: downward on the map when they go to the right.
  expect(onPhone(0.1).y).toBeGreaterThan(1100);
  // By now the desktop has looked again and sidesteps as well.
  expect(onDesktop(0.16).y).toBeGreaterThan(1100);
});

test('the desktop keeps its course round a barracks too', () => {
  const [tank, other] = [actor('a', BARRACKS.x - 130, BARRACKS.y + 5), actor('b', 1400, 1100)];
  const s = battle([tank, other]);
  const beyond = { x: BARRACKS.x + 400, y: BARRACKS.y };
  tank.path = [beyond];
  const first = desktopRuntime.steer(s, tank, beyond);
  s.elapsed = 0.1;
  // Stands in the way, so a fresh look would have a reason to choose another course.
  Object.assign(other, { x: tank.x + 30, y: tank.y });
  desktopRuntime.update(s, [tank, other]);
  // The tank hasn't moved and only 0.1 has passed, so the very same point is expected.
  expect(desktopRuntime.steer(s, tank, beyond)).toEqual(first);
});

test('a change of mode makes every actor forget its route', () => {
  const path = [{ x: 1, y: 1 }];
  const tank = actor('a', 800, 1100, {
    goal: { x: 5, y: 6 },
    path,
    pathIndex: 1,
    needsPath: true,
    blocked: true,
  });
  const s = battle([tank]);
  s.planQueue.push('a');
  s.queued.add('a');
  // An unknown mode is refused, and the next check shows that the route was left alone.
  expect(desktopRuntime.setMode(s, 'fast')).toBe(false);
  expect(tank.path).toBe(path);
  expect(desktopRuntime.setMode(s, 'none')).toBe(true);
  expect(s.collisionMode).toBe('none');
  // The queue and the set of queued ids mirror each other and have to be emptied together.
  expect([s.planQueue.length, s.queued.size]).toEqual([0, 0]);
  // The route shrinks to the goal itself, to be walked to directly without waiting for a plan.
  expect(tank).toMatchObject({ path: [{ x: 5, y: 6 }], pathIndex: 0, needsPath: false, blocked: false });
  // The waypoint is a copy, so changing one of the two later can't shift the other.
  expect(tank.path[0]).not.toBe(tank.goal);
});
