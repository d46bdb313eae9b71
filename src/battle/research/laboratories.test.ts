/*
 * These tests drive one laboratory of the player through its cycle of travelling, building,
 * research, knock-out and replacement of the engineer. The setup starts a battle, keeps a single
 * site and puts its engineer on the way there. Time then moves through the two pass helpers, which
 * step the laboratories and nothing else of the battle. The helpers and the tests share the battle
 * and the laboratory set before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import type { BattleState, Lab } from '../../records/battleTypes';
import { damageUnit } from '../damage/damageUnit';
import { actor } from '../state/actorFactory';
import { BASES, LAB_HEALTH, RESEARCH_SECONDS } from '../state/battleTables';
import { create } from '../state/createBattle';
import { damageResearch, teamProgress, updateLaboratories } from './laboratories';

let s: BattleState;
let lab: Lab;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  s.research = s.research.filter((site) => site.id === 'west_1');
  [lab] = s.research;
  lab.status = 'travelling';
  // The path ends 55 from the site, inside the working distance of 60, so building can begin
  // there.
  lab.engineer.path = [{ x: lab.x - 55, y: lab.y }];
});

function pass(seconds: number): void {
  for (let i = 0; i < seconds * 10; i++) {
    s.elapsed += 0.1;
    updateLaboratories(s, 0.1);
  }
}

function passUntil(status: Lab['status']): void {
  // The status is looked at once a second, so up to a second of the new stage may have passed on
  // return.
  for (let i = 0; i < 200 && lab.status !== status; i++) pass(1);
  expect(lab.status).toBe(status);
}

it('builds a laboratory that is knocked out again, and goes on with its research', () => {
  passUntil('building');
  damageResearch(s, lab.id, 100);
  pass(30);
  expect(lab).toMatchObject({ status: 'researching', owner: 0, health: LAB_HEALTH });
  pass(200);
  const { research } = lab;
  expect(research).toBeGreaterThan(199);
  expect(teamProgress(s, 0)).toBe(research);

  expect(damageResearch(s, lab.id, LAB_HEALTH)).toBe(true);
  expect(lab).toMatchObject({ status: 'travelling', owner: null, build: 0, research });
  expect(lab.engineer).toMatchObject({ x: BASES[0].x, y: BASES[0].y });
  expect(s.researchLost).toEqual([true, false]);
  passUntil('researching');
  // The margin of 2 leaves room for the second that may pass before the status is seen; research
  // begun again from nothing would also stay below it, hence the check of the kept amount above.
  expect(lab.research).toBeLessThan(research + 2);
});

it('loses a complete laboratory for good', () => {
  Object.assign(lab, { status: 'researching', owner: 0, research: RESEARCH_SECONDS });
  damageResearch(s, lab.id, LAB_HEALTH + 1);
  expect(lab).toMatchObject({ status: 'destroyed', health: 0 });
  expect(damageResearch(s, lab.id)).toBe(false);
});

it('keeps the engineer at home while enemies stand around the barracks', () => {
  Object.assign(lab, { status: 'researching', owner: 0, build: 30 });
  const enemy = actor(s, { id: 'enemy_1', type: 'infantry', team: 1, x: BASES[0].x + 250, y: BASES[0].y });
  s.enemies.push(enemy);
  damageResearch(s, lab.id, LAB_HEALTH);
  pass(5);
  expect(lab.status).toBe('engineer_waiting');
  enemy.alive = false;
  pass(1);
  expect(lab.status).toBe('travelling');
});

it('replaces a fallen engineer after ten seconds', () => {
  passUntil('building');
  pass(10);
  const { engineer } = lab;
  damageUnit(s, engineer, 1000, { kind: 'rocket', sourceTeam: 1 });
  expect(lab).toMatchObject({ status: 'engineer_lost', build: 0 });
  // 9.5 seconds fall short of the ten and 10.5 go beyond them, so the pair encloses the delay.
  pass(9.5);
  expect(lab.status).toBe('engineer_lost');
  pass(1);
  expect(lab.status).toBe('travelling');
  expect(lab.engineer.id).not.toBe(engineer.id);
});

// NaN needs a check of its own, since it is not below or equal to 0. The status is set first so
// that a refusal can come from the damage alone.
it.each([0, -5, Number.NaN, Number.POSITIVE_INFINITY])('refuses a damage of %d', (damage) => {
  lab.status = 'researching';
  expect(damageResearch(s, lab.id, damage)).toBe(false);
  expect(lab.health).toBe(LAB_HEALTH);
});
