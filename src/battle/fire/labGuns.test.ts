/*
 * Runs the laboratory gun against a single enemy and reads its behaviour from the projectiles it
 * leaves behind. One helper sets the scene, another advances the clock in steps of 0.05 and
 * returns the start times of all shots. Nothing moves or removes projectiles here, so the list is
 * a full record of the firing.
 */
import { describe, expect, it } from 'vitest';
import type { ActorData, BattleState } from '../../records/battleTypes';
import { RESEARCH_SECONDS } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { fireLabBatteries } from './labGuns';

/** A laboratory of the left side with one enemy to its right. */
function besieged(research: number, distance: number, data: Partial<ActorData> = {}): BattleState {
  const s = emptyMatch();
  const lab = s.research[1];
  Object.assign(lab, { status: 'researching', research });
  field(s, 1, { ...data, x: lab.x + distance, y: lab.y });
  return s;
}

function fire(s: BattleState, seconds: number): number[] {
  // The small tolerance keeps rounding in the summed steps from adding one step too many.
  for (const end = s.elapsed + seconds; s.elapsed < end - 1e-9; ) {
    s.elapsed += 0.05;
    fireLabBatteries(s);
  }
  return s.projectiles.map((p) => p.start);
}

describe('the gun of a laboratory', () => {
  it('fires 25 rounds, reloads for three seconds and hits soldiers once in sixteen', () => {
    const s = besieged(0, 300);
    const times = fire(s, 40);
    const pauses = times.slice(1).map((time, i) => time - times[i]);
    // 25 rounds have 24 short pauses between them, at indices 0 to 23, so the reload shows at
    // index 24.
    expect(pauses.findIndex((pause) => pause > 1)).toBe(24);
    expect(pauses[24]).toBeGreaterThanOrEqual(3);
    // 48 rounds are three whole cycles of 16, each with one hit wherever its slot falls.
    expect(s.projectiles.slice(0, 48).filter((p) => p.accurate).length).toBe(3);
  });

  it('fires bursts of two and a half seconds once its research is complete, several rounds a step', () => {
    const s = besieged(RESEARCH_SECONDS, 700, { type: 'vehicle', role: 'tank' });
    const times = fire(s, 12);
    const burst = times.filter((time) => time < times[0] + 4);
    // One round every 0.01 s for 2.5 s makes about 250; the margin allows for rounding at both
    // ends.
    expect(burst.length).toBeGreaterThanOrEqual(245);
    expect(burst.length).toBeLessThanOrEqual(251);
    expect(times[burst.length] - times[0]).toBeCloseTo(7.5, 0);
    expect(s.events.some(({ type }) => type === 'lab_reload')).toBe(true);
  });

  it.each<[name: string, distance: number, data: Partial<ActorData>, fires: boolean]>([
    ['a soldier at its walls', 69, {}, false],
    ['a drone at its walls', 69, { type: 'scout', era: '2030' }, true],
    ['a tank at its walls', 69, { type: 'vehicle', role: 'tank' }, true],
    ['a soldier out of range', 601, {}, false],
    ['an aircraft', 300, { type: 'aircraft' }, false],
  ])('at %s', (_name, distance, data, fires) => {
    // Two seconds outlast the longest delay of 0.8 before a new target is fired at, so silence
    // means that the gun refused it.
    expect(fire(besieged(0, distance, data), 2).length > 0).toBe(fires);
  });
});
