/*
 * These tests check which era a team is supplied with, what is announced when it changes, and when
 * its waves run out. The era is worked out afresh from the choice and the laboratories, whereas
 * unlocking records it in the battle. Several tests therefore change the research, ask for the
 * era, and unlock it as separate steps.
 */
import { describe, expect, it } from 'vitest';
import type { BattleState, EraChoice, Team } from '../../records/battleTypes';
import { actor } from '../state/actorFactory';
import { RESEARCH_SECONDS } from '../state/battleTables';
import { create } from '../state/createBattle';
import { supplyAvailable, supplyEra, techReadiness } from './supplyEra';
import { unlockEra } from './unlockEra';

function completeResearch(s: BattleState, team: Team): void {
  for (const lab of s.research) {
    // Readiness needs all of these together: status, owner, build time and research.
    if (lab.team === team)
      Object.assign(lab, { status: 'researching', owner: team, build: 30, research: RESEARCH_SECONDS });
  }
}

function announced(s: BattleState): string[] {
  // Other events of the battle are left out, so that the exact lists below depend on era changes
  // alone.
  return s.events
    .map((event) => event.type)
    .filter((type) => type.startsWith('era_') || type === 'support_upgraded');
}

describe('the era of a team', () => {
  it('changes when three laboratories are complete at once, and stays changed', () => {
    const s = create();
    s.eraChoices = ['cross', 'cross'];
    completeResearch(s, 0);
    const [lab] = s.research.filter((site) => site.team === 0);
    // Progress is that of the laboratory furthest behind: with two complete and one at 200 it is
    // 200, though all three count as built.
    lab.research = 200;
    expect(techReadiness(s, 0)).toEqual({ built: 3, required: 3, progress: 200, ready: false });
    expect(unlockEra(s, 0)).toBe('1970');
    lab.research = RESEARCH_SECONDS;
    expect(supplyEra(s, 0)).toBe('2030');
    // Asking for the era records nothing; the announcement comes with the unlocking that follows.
    expect(announced(s)).toEqual([]);
    unlockEra(s, 0);
    // With one laboratory gone the team is no longer ready, so the era now rests on the recorded
    // unlocking.
    lab.status = 'destroyed';
    expect([supplyEra(s, 0), supplyEra(s, 1)]).toEqual(['2030', '1970']);
    expect(announced(s)).toEqual(['era_unlocked']);
  });

  it('never changes for a team that chose 1970', () => {
    const s = create();
    s.eraChoices = ['1970', '2030'];
    completeResearch(s, 0);
    expect([supplyEra(s, 0), supplyEra(s, 1)]).toEqual(['1970', '2030']);
  });

  it('renews the guns that a team has, as damaged as they are', () => {
    const s = create();
    const gun = actor(s, { id: 'enemy_A1', type: 'artillery', team: 1, x: 3600, y: 1200 });
    // Half health must remain half of the new, larger maximum.
    gun.hp = gun.maxHp / 2;
    gun.aimHeading = 1;
    const before = gun.maxHp;
    s.enemies.push(gun);
    s.eraChoices = ['1970', '2030'];
    unlockEra(s, 1);
    expect(gun.maxHp).toBeGreaterThan(before);
    expect(gun).toMatchObject({ era: '2030', hp: gun.maxHp / 2, aimHeading: 1 });
    // The second call finds the era recorded and the gun renewed, so it adds no event.
    unlockEra(s, 1);
    expect(announced(s)).toEqual(['era_unlocked', 'support_upgraded']);
  });
});

describe('the supply of waves', () => {
  // The limit counts different things by era. A team that chose 1970 compares all its waves: 4 of
  // 5 leaves one, 5 of 5 none. In 2030 the modern waves alone count, so 9 waves with 5 modern ones
  // use up a limit of 5. A limit of -1 means none.
  it.each<[string, EraChoice, number, { batchId: number; modern: number }, boolean]>([
    ['1970: the last of five', '1970', 5, { batchId: 4, modern: 0 }, true],
    ['1970: five are out', '1970', 5, { batchId: 5, modern: 0 }, false],
    ['1970: no limit', '1970', -1, { batchId: 50, modern: 0 }, true],
    ['cross, before the change: no limit', 'cross', 5, { batchId: 50, modern: 0 }, true],
    ['2030: five are out', '2030', 5, { batchId: 9, modern: 5 }, false],
    ['2030: no limit', '2030', -1, { batchId: 9, modern: 9 }, true],
  ])('%s', (_, choice, cap, { batchId, modern }, expected) => {
    const s = create();
    s.eraChoices = [choice, choice];
    s.deploymentLimits.modernWaves = cap;
    s.batchId = batchId;
    s.modernBatches = [modern, 0];
    expect(supplyAvailable(s)).toBe(expected);
  });
});
