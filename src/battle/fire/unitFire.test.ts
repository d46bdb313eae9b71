/*
 * Steps `unitFire` through time in twentieths of a second and reads the rhythm of fire from the
 * start times of the shots. No projectile pass runs, so shots neither strike nor leave the list,
 * and `s.projectiles` remains a full record.
 */
import { describe, expect, it } from 'vitest';
import type { ActorData, BattleState } from '../../records/battleTypes';
import { emptyMatch, field } from '../testing/smallMatch';
import { unitFire } from './unitFire';

/** Times at which a unit fires at a soldier before it. */
function shotTimes(data: Partial<ActorData>, seconds: number): { s: BattleState; times: number[] } {
  const s = emptyMatch();
  const a = field(s, 0, { ...data, x: 2000, y: 1200, grenades: 0 });
  const enemy = field(s, 1, { x: 2150, y: 1200 });
  // The shooter's side has to know of the enemy before it can be a target. Neither side has
  // grenades, which leaves only gunfire to be timed.
  enemy.known = true;
  enemy.grenades = 0;
  a.grenades = 0;
  a.targetId = enemy.id;
  while (s.elapsed < seconds) {
    s.elapsed += 0.05;
    unitFire(s);
  }
  return { s, times: s.projectiles.filter((p) => p.unitId === a.id).map((p) => p.start) };
}

describe('unit fire', () => {
  it('gives light vehicles bursts of five rounds and then a pause', () => {
    const { s, times } = shotTimes({ type: 'vehicle', role: 'ifv' }, 12);
    const pauses = times.slice(1).map((time, i) => time - times[i]);
    const [a] = s.units;
    const bursts = pauses.map((pause) => (pause > 0.5 ? '-' : '.')).join('');
    // Five rounds have four short gaps between them, so every fifth gap is the long one, and
    // `pauses[4]` is the first of these.
    expect(bursts.startsWith('....-....-')).toBe(true);
    expect(pauses[4]).toBeGreaterThanOrEqual(0.4 + a.reloadSeconds - 1e-9);
  });

  it('gives machine gunners bursts of three to six seconds', () => {
    const { times } = shotTimes({ role: 'machinegun' }, 30);
    // A gap of more than a second marks the start of a new burst.
    const starts = times.filter((time, i) => i === 0 || time - times[i - 1] > 1);
    const burst = times.filter((time) => time < starts[1]);
    const length = burst[burst.length - 1] - burst[0];
    expect(length).toBeGreaterThan(2.8);
    expect(length).toBeLessThan(6.1);
    // Asks for a shot at least about every 0.21 seconds: a burst of 4.2 seconds needs more than
    // 20.
    expect(burst.length).toBeGreaterThan(length / 0.21);
  });

  it('stays silent at armour, and in vehicles that evade', () => {
    const s = emptyMatch();
    const rifleman = field(s, 0, { x: 2000, y: 1200 });
    const tank = field(s, 0, { type: 'vehicle', role: 'tank', x: 2000, y: 1220 });
    const enemy = field(s, 1, { type: 'vehicle', role: 'tank', x: 2150, y: 1210 });
    enemy.known = true;
    rifleman.targetId = tank.targetId = enemy.id;
    // Lasts beyond the ten seconds of the first run, so the tank is evading throughout.
    tank.reaction = { until: 99, resumeGoal: { x: 2000, y: 1220 } };
    const fireFor = (seconds: number) => {
      for (const end = s.elapsed + seconds; s.elapsed < end; s.elapsed += 0.05) unitFire(s);
      return s.projectiles.map((p) => p.unitId);
    };
    expect(fireFor(10)).toEqual([]);
    tank.reaction = null;
    // The shots of both runs add up in the list, and the set reduces them to who fired: the tank,
    // but still not the rifleman.
    expect(new Set(fireFor(10))).toEqual(new Set([tank.id]));
  });
});
