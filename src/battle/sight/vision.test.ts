/*
 * These tests cover what the sides see, both through direct questions about a point and through
 * the marks that a vision update leaves on units. Small matches are set up by hand, and changes to
 * units or time show in the marks after the next update.
 */
import { describe, expect, it } from 'vitest';
import { random } from '../state/battleRandom';
import { BASES, RESEARCH_SECONDS } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { labVisionRange, observed, updateVision, visibilityQuery } from './vision';

describe('sight', () => {
  it('answers the same for single points as for many', () => {
    const s = emptyMatch();
    for (let i = 0; i < 40; i++) {
      const a = field(s, 0, { x: 300 + 3900 * random(s), y: 200 + 1900 * random(s) });
      // Every fifth unit is blind, so observers without a range are covered as well.
      a.visionRange = i % 5 === 0 ? 0 : 700 * random(s);
    }
    const sees = visibilityQuery(s);
    let seen = 0;
    for (let i = 0; i < 500; i++) {
      const point = { x: 4500 * random(s), y: 2300 * random(s) };
      expect(sees(point)).toBe(observed(s, point));
      if (sees(point)) seen++;
    }
    // Both answers must be frequent, or the comparison could pass with nearly all points seen or
    // nearly all unseen.
    expect(seen).toBeGreaterThan(50);
    expect(seen).toBeLessThan(450);
  });

  it('lasts until the next look, and of the fallen for two seconds', () => {
    const s = emptyMatch();
    const enemy = field(s, 1, { x: 2000, y: 1200 });
    // The scout stands at exactly its range, which still counts as seeing.
    const scout = field(s, 0, { x: 2000 - enemy.visionRange, y: 1200 });
    updateVision(s);
    expect([enemy.known, enemy.enemyKnown, scout.known, scout.enemyKnown]).toEqual([true, true, true, true]);

    const { x, y, team, type, visionRange } = scout;
    s.units = [];
    // With the scout gone, this record is what keeps the enemy known. At its expiry time, two
    // seconds later, it no longer counts.
    s.deathVision = [{ x, y, z: 0, team, type, visionRange, expiresAt: s.elapsed + 2 }];
    updateVision(s);
    expect(enemy.known).toBe(true);
    s.elapsed += 2;
    updateVision(s);
    expect(enemy.known).toBe(false);
  });

  it('misses a stealth machine until it shows itself', () => {
    const s = emptyMatch();
    const machine = field(s, 1, { x: BASES[0].x, y: BASES[0].y + 250 });
    // A distance of 10 rules out range as the reason why the machine stays unknown.
    field(s, 0, { x: BASES[0].x, y: BASES[0].y + 240 });
    machine.modernRole = 'helicopter';
    updateVision(s);
    expect([machine.known, machine.enemyKnown]).toEqual([false, true]);
    machine.revealedUntil = s.elapsed + 1;
    updateVision(s);
    expect(machine.known).toBe(true);
  });

  it('reaches further from a finished laboratory, and no way from one that is being built', () => {
    const s = emptyMatch();
    const [lab] = s.research;
    // The distance of 700 lies between the ranges of 600 and 780, so finishing the research alone
    // brings the point into sight.
    const point = { x: lab.x, y: lab.y + 700 };
    lab.status = 'researching';
    expect([labVisionRange(lab), visibilityQuery(s)(point)]).toEqual([600, false]);
    lab.research = RESEARCH_SECONDS;
    expect([labVisionRange(lab), visibilityQuery(s)(point)]).toEqual([780, true]);
    // The research is still complete here, so it is the status that takes the sight away.
    lab.status = 'building';
    expect(visibilityQuery(s)(point)).toBe(false);
  });
});
