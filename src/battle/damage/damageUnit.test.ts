/*
 * Deals single blows to actors in an empty match and checks what is left of them and of the
 * records. The cases follow a blow through `damageUnit`: first what stops it or weakens it, then
 * cover, then the tallies, and last what a death sets off for wrecks, laboratories and escorts.
 * The clock stands at 50 s in all tests, so the deadlines expected below are 50 plus the duration
 * in question.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Actor, BattleState, DamageContext } from '../../records/battleTypes';
import { BASES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { damageUnit } from './damageUnit';

/**
 * Far more than the targets here can bear, so that a single blow kills and the test does not
 * depend on their hit points.
 */
const KILL = 100_000;
const tank = { type: 'vehicle', role: 'tank' } as const;

let s: BattleState;

// A new match for each test, as tallies, events and wrecks would otherwise add up from one test to
// the next.
beforeEach(() => {
  s = emptyMatch();
  s.elapsed = 50;
});

// A stealth machine is hidden from the moment `revealedUntil` is reached: without a value it
// counts as 0 and 50 is past it, while 51 still lies ahead and the blow lands. The raised shield
// lets 10 * 0.03 = 0.3 through. The last two rows differ only in the kind of blow, since a
// barracks protects from shelling but not from direct fire.
test.each([
  ['a stealth machine that has not shown itself', { modernRole: 'helicopter' }, 'direct', 0],
  ['a stealth machine that has', { modernRole: 'helicopter', revealedUntil: 51 }, 'direct', 10],
  ['a shield machine behind its shield', { modernRole: 'shield', shieldActive: true }, 'cannon', 0.3],
  ['a parachutist', { type: 'scout', airborne: true }, 'direct', 0],
  ['an aircraft', { type: 'aircraft' }, 'direct', 0],
  ['somebody in his barracks under artillery', BASES[0], 'artillery', 0],
  ['somebody in his barracks under direct fire', BASES[0], 'direct', 10],
] as [string, Partial<Actor>, DamageContext['kind'], number][])('%s', (_, data, kind, applied) => {
  // For the barracks rows this copies the fields of the base onto the actor, which puts him at its
  // position.
  const a = Object.assign(field(s, 0), data);
  expect(damageUnit(s, a, 10, { kind, sourceTeam: 1 }).applied).toBeCloseTo(applied);
});

// Every round takes a fresh soldier but the same battle, so the random draws go on from one to the
// next instead of repeating.
test('cover saves a soldier from seven hits in ten, and makes him crawl away from all of them', () => {
  let saved = 0;
  for (let i = 0; i < 500; i++) {
    const a = field(s, 0);
    const context = {
      kind: 'direct',
      sourceTeam: 1,
      allowCover: true,
      impact: { x: a.x - 9, y: a.y },
    } as const;
    const result = damageUnit(s, a, 1, context);
    // A covered blow does no harm at all; there is no partial protection.
    expect(result.applied).toBe(result.covered ? 0 : 1);
    // Holds for the hits that went through as well, because lying down and dodging come before the
    // random draw. Cover lasts until 50 + 6 = 56, and the shooter counts as unknown because the
    // context does not say otherwise.
    expect(a).toMatchObject({ posture: 'prone', coverState: { until: 56 }, reaction: { unknown: true } });
    if (result.covered) saved++;
  }
  // With one decimal the share may differ from 0.7 by less than 0.05, which means between 325 and
  // 375 saved out of 500.
  expect(saved / 500).toBeCloseTo(0.7, 1);
});

// The columns are the team of the victim, the team of the shooter, the number in each tally and
// the score held against the victim's side. A loss by one's own fire counts among the losses and
// the friendly losses but adds nothing to the score. A recon vehicle is scored as scouts, not as a
// vehicle.
test.each([
  ['own artillery', { ...tank }, 0, 0, { losses: 1, friendlyLosses: 1, enemyLosses: 0 }, {}],
  ['a tank', { ...tank }, 0, 1, { losses: 1, friendlyLosses: 0, enemyLosses: 0 }, { vehicles: 1 }],
  ['a recon vehicle', { ...tank, role: 'recon_vehicle' }, 1, 0, { enemyLosses: 1 }, { scoutPeople: 1 }],
  ['a special machine', { modernRole: 'ball' }, 1, 0, { enemyLosses: 1 }, { specialUnits: 1 }],
  ['a robot dog', { modernRole: 'dog' }, 1, 0, { enemyLosses: 1 }, { robots: 1 }],
] as const)('what killing %s counts for', (_, data, team, sourceTeam, tallies, score) => {
  const a = Object.assign(field(s, team, data), data);
  damageUnit(s, a, KILL, { kind: 'artillery', sourceTeam });
  for (const [tally, count] of Object.entries(tallies)) {
    const losses = s[tally as 'losses'];
    // Adds up all kinds of loss, so the row says how many were counted and not under which kind. A
    // loss entered twice would be noticed.
    expect(Object.values(losses).reduce((sum, n) => sum + n, 0)).toBe(count);
  }
  expect(s.defeatScoreLosses[team]).toEqual(score);
  // The side that did not lose the unit must not be charged for it.
  expect(s.defeatScoreLosses[team === 0 ? 1 : 0]).toEqual({});
});

// The wreck stays until 50 + 300 = 350 and the last sight until 50 + 2 = 52.
test('a dead launcher leaves a wreck and its last sight, and nothing asks for it any more', () => {
  const salvo = {
    id: 'salvo',
    start: 0,
    sent: 7,
    total: 50,
    duration: 5,
    area: { x: 0, y: 0, radius: 9 },
    nextShotAt: 0,
  };
  const a = Object.assign(field(s, 0, { type: 'rocket' }), { salvo });
  s.queued.add(a.id);
  damageUnit(s, a, KILL, { kind: 'cannon', sourceTeam: 1 });
  expect(s.actorIndex.has(a.id) || s.queued.has(a.id)).toBe(false);
  expect(a.salvo).toBeNull();
  expect(s.wrecks).toMatchObject([{ id: a.id, expiresAt: 350 }]);
  expect(s.deathVision).toMatchObject([{ x: a.x, team: 0, expiresAt: 52 }]);
  // The order matters: the damage is reported before the burial, and within the burial the broken
  // salvo comes before the destruction.
  expect(s.events.slice(-3).map((event) => event.type)).toEqual([
    'unit_damaged',
    'rocket_salvo_interrupted',
    'unit_destroyed',
  ]);
});

// The blow has no context at all, which shows that the consequences of a death do not depend on a
// known shooter. The successor is due at 50 + 10 = 60.
test('a laboratory waits ten seconds for the successor of its engineer', () => {
  const lab = s.research[0];
  Object.assign(lab, { status: 'building', build: 12 });
  damageUnit(s, lab.engineer, KILL);
  expect(lab).toMatchObject({ status: 'engineer_lost', build: 0, engineerRespawnAt: 60 });
});

// The two tanks stand 500 apart, and the one that is left is on its way from x 1500 to x 2500.
// That tells the two places apart: a station lies near its goal, a route leads to where it is now.
test('soldiers who lose their vehicle gather behind another of their formation', () => {
  const [lost, left] = [0, 500].map((dy) => field(s, 0, { ...tank, x: 1500, y: 1170 + dy }));
  left.goal = { x: 2500, y: left.y };
  const squad = Array.from({ length: 4 }, (_, i) => field(s, 0, { x: 1470, y: 1160 + i * 10 }));
  for (const a of s.units) Object.assign(a, { formationId: s.formations[0].id, escortId: null });
  for (const a of squad) Object.assign(a, { escortId: lost.id, patrolJob: {}, escortSlot: 0 });
  // Four states of the same squad: nothing to do, running from fire, in a fight and under a direct
  // order.
  const [free, evading, fighting, ordered] = squad;
  evading.reaction = { until: 60, resumeGoal: { x: 0, y: 0 } };
  fighting.combatUntil = 60;
  ordered.commandActive = true;
  damageUnit(s, lost, KILL, { kind: 'cannon', sourceTeam: 1 });
  for (const a of squad) {
    expect(a).toMatchObject({ escortId: left.id, escortRejoin: true, patrolJob: null });
    // Only the free soldier and the one under orders are sent off at once. The other two keep
    // their goals near y 1170, though they too have been given the new vehicle.
    expect(a.goal.y > 1500).toBe(a === free || a === ordered);
    expect(a.goal.x).toBeLessThan(left.x);
    expect(a.formationStation?.x).toBeGreaterThan(2400);
  }
  // The evading soldier gets the new place as the goal after his escape, instead of the old one at
  // 0, 0.
  expect(evading.reaction.resumeGoal).toEqual(evading.formationStation);
});
