/*
 * Checks how actors escape from fire and how they come back from it. `evade` sets a reaction with
 * a deadline and a goal to return to, and `finishReactions` clears it once the clock has reached
 * that deadline, so the tests move `s.elapsed` by hand between the two. The last group covers
 * `stationaryTankRetreat`, whose result tells the caller whether the blow has been dealt with or
 * the ordinary escape should follow.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { Actor, BattleState, DamageContext, Point } from '../../records/battleTypes';
import { emptyMatch, field } from '../testing/smallMatch';
import { evade, stationaryTankRetreat } from './evade';
import { finishReactions } from './finishReactions';

let s: BattleState;

beforeEach(() => {
  s = emptyMatch();
});

/**
 * A blow from this side drives an actor towards larger x, so that the expected direction is easy
 * to read.
 */
const west = (a: Point) => ({ x: a.x - 50, y: a.y });

// The escape of a soldier is 70 long. Straight away from the blow is the first direction tried,
// and here it also scores best, so he goes from x to x + 70.
test('a soldier runs from the blow and comes back, and plans anew only now and then', () => {
  const a = field(s, 0);
  const home = { ...a.goal };
  evade(s, a, west(a), true);
  expect(a.goal.x).toBeCloseTo(home.x + 70);
  expect(a.goal.y).toBeCloseTo(home.y);

  // The second blow comes from the other side but only 0.5 s after the first plan, less than the
  // interval of 0.8 s. The goal therefore stays, while the deadline moves to 0.5 + 4 = 4.5.
  s.elapsed = 0.5;
  evade(s, a, { x: a.x + 50, y: a.y }, true);
  expect(a.goal.x).toBeGreaterThan(home.x);
  // The goal to return to is still the first one. Were it taken anew with each hit, he would end
  // up at his refuge for good.
  expect(a.reaction).toMatchObject({ until: 4.5, resumeGoal: home });
  // The event belongs to the plan and not to the hit, so two blows give one event.
  expect(s.events.filter((event) => event.type === 'unit_evading')).toHaveLength(1);

  s.elapsed = 4.4;
  finishReactions(s);
  expect(a.reaction).toBeTruthy();
  // The deadline itself already counts as over.
  s.elapsed = 4.5;
  finishReactions(s);
  expect(a.reaction).toBeNull();
  expect(a.goal).toEqual(home);
});

// The tank stands at right angles to the line of fire. Straight away scores about 160 less 47 for
// the quarter turn, or 113; 45 degrees to the side scores about 150 - 6 - 24 = 120 and wins. Its
// share along the line of fire is then 0.71, below the 0.9 asked for.
test('a vehicle rather backs away than turns', () => {
  const a = Object.assign(field(s, 0, { type: 'vehicle', role: 'tank' }), { heading: Math.PI / 2 });
  evade(s, a, west(a), false);
  const aside = Math.abs(Math.cos(Math.atan2(a.goal.y - a.y, a.goal.x - a.x)));
  expect(aside).toBeLessThan(0.9);
});

// These come before the fear of fire: `evade` returns before it has touched the goal, the reaction
// or the jobs.
test.each([
  ['under a direct order', { commandActive: true }],
  ['on its way out of a danger zone', { reaction: { until: 9, hazard: true, resumeGoal: { x: 0, y: 0 } } }],
  ['that is a gun', { type: 'artillery' }],
  ['that is a launcher about to fire', { type: 'rocket', pendingFireArea: { x: 0, y: 0, radius: 9 } }],
] as [string, Partial<Actor>][])('an actor %s stays under fire', (_, changes) => {
  const a = Object.assign(field(s, 0), changes);
  const { goal, reaction } = a;
  evade(s, a, west(a), true);
  expect(a).toMatchObject({ goal });
  // Compares identity, so a new reaction with equal contents would not pass; where there was none,
  // there must still be none.
  expect(a.reaction).toBe(reaction);
});

// Unlike a soldier, a launcher does not go back to its old goal when the reaction ends. It keeps
// the place it ran to and changes its stage, so that it looks for a new firing position.
test('a launcher that evaded looks for another place to fire from', () => {
  const a = field(s, 0, { type: 'rocket' });
  evade(s, a, west(a), true);
  expect(a.supportStage).toBe('evading');
  const { goal } = a;
  s.elapsed = 5;
  finishReactions(s);
  expect(a).toMatchObject({ supportStage: 'relocating', reaction: null, goal });
});

// Both covers end at 6 s, but one soldier is in combat until 8 s and stays prone without being in
// cover any longer.
test('cover ends six seconds after the last hit, and only those still in combat stay down', () => {
  const [fighter, other] = [field(s, 0), field(s, 0)];
  for (const a of [fighter, other]) Object.assign(a, { posture: 'prone', coverState: { until: 6 } });
  fighter.combatUntil = 8;
  s.elapsed = 6;
  finishReactions(s);
  expect([fighter, other]).toMatchObject([
    { coverState: null, posture: 'prone' },
    { coverState: null, posture: 'standing' },
  ]);
});

// The group needs a tank standing at its goal, in a formation that holds and defends; `holdsLine`
// asks for both the flag and the task.
describe('a tank that holds a line', () => {
  const unseen: DamageContext = { kind: 'cannon', sourceTeam: 1, sourceKnown: false };
  let tank: Actor;

  beforeEach(() => {
    tank = field(s, 0, { type: 'vehicle', role: 'tank', formationId: s.formations[0].id });
    Object.assign(s.formations[0], { hold: true, task: 'defend' });
  });

  // The distance is 10 + 10 * random, measured against the tank's heading, which explains the
  // bounds of 10 and 20. The reaction lasts 2 s instead of the usual 4.
  test('backs off from a shooter whom nobody sees, and then takes no notice of him', () => {
    expect(stationaryTankRetreat(s, tank, unseen)).toBe(true);
    expect(tank.reaction).toMatchObject({ until: 2, stationaryTank: true });
    expect(tank.x - tank.goal.x).toBeGreaterThanOrEqual(10);
    expect(tank.x - tank.goal.x).toBeLessThanOrEqual(20);
    // A second blow during the retreat is accepted before a random number is drawn. A draw here
    // would shift all later ones of the battle.
    const { randomState, planQueue } = s;
    expect(stationaryTankRetreat(s, tank, unseen)).toBe(true);
    expect(s).toMatchObject({ randomState, planQueue });
  });

  // False hands the blow back to the caller, which then lets the tank evade in the ordinary way.
  // The reaction has to stay unset, or that escape would take over the goal and deadline of a
  // retreat that never began.
  test.each([
    ['from one who is seen', { ...unseen, sourceKnown: true }, {}],
    ['from its own side', { ...unseen, sourceTeam: 0 }, {}],
    ['from rockets', { ...unseen, kind: 'rocket' }, {}],
    ['while it drives', unseen, { currentSpeed: 5 }],
    ['away from its goal', unseen, { goal: { x: 0, y: 0 } }],
  ] as [string, DamageContext, Partial<Actor>][])('evades like others a blow %s', (_, context, changes) => {
    Object.assign(tank, changes);
    expect(stationaryTankRetreat(s, tank, context)).toBe(false);
    expect(tank.reaction).toBeUndefined();
  });
});
