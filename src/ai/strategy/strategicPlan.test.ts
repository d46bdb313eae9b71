/*
 * Tests strategicPlan as a whole, from the scores of single officers to joint attacks and
 * manoeuvres. The plan helper supplies a quiet default situation, and each test replaces only what
 * it is about. Goals are compared as exact coordinates, so a changed offset, score or bonus in the
 * planning modules shows up here.
 */
import { describe, expect, test } from 'vitest';
import type { Formation, OfficerIntent } from '../../records/battleTypes';
import { capabilities } from './capabilities';
import type { PlanRequest } from './planRequest';
import { strategicPlan } from './strategicPlan';

// The barracks lie on one line, so "along" is x and "to the right" is y.
const lab = { x: 700, y: 400, health: 100, research: 0, friendly: true };
const hostileLab = { x: 3000, y: 700, health: 100, research: 100, friendly: false };
const rifleman = { x: 2000, y: 1000, type: 'infantry', hp: 36, maxHp: 36 } as const;

/**
 * By default the formation has 0.9 of its strength and the rifleman is 1000 away, beyond the 650
 * that count as near. Pressure is therefore 0, and neither defence nor retreat gets its higher
 * score.
 */
function plan(request: Partial<PlanRequest> = {}) {
  const { level, strategies, cooperation } = capabilities(3);
  return strategicPlan({
    center: { x: 1000, y: 1000 },
    members: Array.from({ length: 10 }, () => ({ hp: 90, maxHp: 100 })),
    enemies: [rifleman],
    labs: [lab, hostileLab],
    allies: [],
    bases: [
      { x: 0, y: 1000 },
      { x: 4000, y: 1000 },
    ],
    level,
    enabled: [1, 2, 3, 4, 5, 6].map((strategy) => strategy <= strategies),
    cooperation,
    ...request,
  });
}

/**
 * The cast hides that most fields are absent. The planner reads them as undefined, so a test must
 * set every field that its case depends on.
 */
function ally(data: Partial<Formation>): Formation {
  return { hold: false, orderTask: 'rush', officerId: null, ...data } as Formation;
}

test('five groups of the middle level each find their own thing to do', () => {
  const plans = [1, 2, 3, 4, 5].map((number) => {
    const { strategy, score, command, tactics, goal } = plan({ number }) ?? {};
    return [strategy, score, command, command && tactics?.[command].id, goal?.x, goal?.y];
  });
  // Each role adds 30: 40 + 30 for the attack, 35 + 30 for defence, 50 + 30 for the laboratory.
  // The fourth role is retreat, which gets no bonus, so the laboratory wins with a bare 50. Four
  // strategies are enabled, so number 5 wraps round to the first role.
  expect(plans).toEqual([
    [1, 70, 'rush', 'breakthrough', 2000, 1000],
    [2, 65, 'defend', 'hold', 830, 400],
    [3, 80, 'rush', 'rear', 3000, 700],
    [3, 50, 'rush', 'rear', 3000, 700],
    [1, 70, 'rush', 'breakthrough', 2000, 1000],
  ]);
  expect(plan({ enabled: Array(6).fill(false) })).toBeNull();
});

test('an officer falls back on the first tactic when he has not learnt the one he wants', () => {
  const marked = { kind: 'target', x: 2500, y: 500 } as const;
  // Only the level is replaced; the enabled strategies still come from capabilities(3), so
  // strategy 3 wins each time and just the learnt tactics differ.
  const tactics = (level: number) => plan({ number: 3, level, signals: [marked] })?.tactics.rush.id;
  expect([2, 3, 4].map(tactics)).toEqual(['breakthrough', 'breakthrough', 'rear']);
});

test('an arrow is followed from its start to its end, then the marked target counts', () => {
  const enabled = [false, false, true];
  const arrow = { kind: 'arrow', x: 1200, y: 1000, endX: 2200, endY: 1000 } as const;
  const signals = [arrow, { kind: 'target', x: 3000, y: 2000 } as const];
  const walk = (x: number, routeStage: number) => {
    const { goal, routeStage: reached } =
      plan({ enabled, signals, center: { x, y: 1000 }, routeStage }) ?? {};
    return [reached, goal?.x];
  };
  // A point counts as reached within 260. From 1000 the start at 1200 is 200 away, which leads on
  // to the end; from 1930 the end is still 270 away, from 1950 only 250.
  expect(walk(500, 0)).toEqual([0, 1200]);
  expect(walk(1000, 0)).toEqual([1, 2200]);
  expect(walk(1930, 1)).toEqual([1, 2200]);
  expect(walk(1950, 1)).toEqual([2, 3000]);
});

test('a threatened position is relieved, a weak formation withdraws, an escort walks beside its charge', () => {
  const anchor = { x: 1900, y: 1300 };
  const holder = ally({ hold: true, defenseAnchor: anchor });
  // The rifleman is about 316 from the anchor and so threatens it. Relief scores 80, and the role
  // of number 1 adds 30.
  expect(plan({ allies: [holder] })).toMatchObject({
    strategy: 1,
    score: 110,
    command: 'advance',
    goal: anchor,
  });
  expect(plan({ members: [{ hp: 5, maxHp: 10 }] })).toMatchObject({ strategy: 4, goal: { x: 830, y: 400 } });
  const commander = ally({ officerId: 6, goal: { x: 1500, y: 1000 } });
  const escort = { allies: [commander], enabled: Array(6).fill(true), number: 2 };
  // With no alliedCenter given, the commander's goal stands in for his place: 125 behind 1500, and
  // 230 to the left for the even number 2.
  expect(plan(escort)).toMatchObject({ strategy: 6, command: 'advance', goal: { x: 1375, y: 770 } });
});

describe('formations that plan together', () => {
  const intent: OfficerIntent = { goal: { x: 2500, y: 900 }, command: 'rush', strategy: 5, at: 100 };
  // At 111 the intent from 100 is 11 seconds old, the last whole second at which it is still
  // followed.
  const group = { cooperation: 5, enabled: Array(5).fill(true), number: 3, now: 111 };

  test('follow a fresh intent of their leader, side by side', () => {
    const leader = ally({ officerAI: true, number: 1, officerIntent: intent });
    const followed = plan({ ...group, allies: [leader] });
    // Number 3 has the middle slot of five and so no sideways shift, just 50 ahead of the focus.
    // Number 5 is two places further, 2 * 150 = 300 to the side.
    expect(followed).toMatchObject({ strategy: 5, focus: { x: 2500, y: 900 }, goal: { x: 2550, y: 900 } });
    expect(plan({ ...group, number: 5, allies: [leader] })?.goal).toEqual({ x: 2550, y: 1200 });
  });

  // Each case breaks one condition alone; the first is exactly 12 seconds old, which is already
  // too old.
  test.each([
    ['old', { ...intent, at: 99 }],
    ['defending', { ...intent, command: 'defend' as const }],
    ['a retreat', { ...intent, strategy: 4 }],
  ])('go their own way when the intent is %s', (_, officerIntent) => {
    // A leader without officerAI is found by his officerId instead of his number.
    const leader = ally({ officerId: 1, officerIntent });
    expect(plan({ ...group, allies: [leader] })?.strategy).toBe(3);
  });
});

test('only the two highest levels manoeuvre, and a level 5 officer only cuts off', () => {
  const attack = { enabled: [true], cooperation: 1 };
  const kinds = [4, 5, 6].map((level) => plan({ ...attack, level })?.maneuver?.kind);
  expect(kinds).toEqual([undefined, 'cutoff', 'snake']);
  // The first waypoint of a cutoff lies 260 before the focus and 340 to the side, while focus
  // keeps the place of the enemy himself.
  expect(plan({ ...attack, level: 5 })).toMatchObject({
    focus: { x: 2000, y: 1000 },
    goal: { x: 1740, y: 1340 },
    tactic: 'pincer',
  });
  const gun = { ...rifleman, type: 'artillery' } as const;
  expect(plan({ ...attack, level: 6, enemies: [gun] })?.maneuver?.kind).toBe('cutoff');
  // 240 is the least research that counts as ripe. The rifleman remains the target, since a victim
  // goes before a laboratory.
  const ripe = { ...hostileLab, research: 240 };
  expect(plan({ ...attack, level: 6, labs: [ripe], cooperation: 5 })?.maneuver?.kind).toBe('relief');
});
