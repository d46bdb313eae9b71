/*
 * Fires made-up projectiles at small matches and checks which ground counts as dangerous, and
 * when. `warnOfLaunch` and `countImpact` write the zones into the match, and `respectedZones`
 * reads them back at the match's `elapsed`. The tests move that clock by hand, so nothing here
 * waits or runs a battle.
 */
import { expect, test } from 'vitest';
import { tacticalApi } from '../../battle/serviceTables';
import { emptyMatch, field } from '../../battle/testing/smallMatch';
import type { BattleState, DangerZone, Projectile } from '../../records/battleTypes';
import { dropExpiredZones, respectedZones } from './dangerZones';
import { factor } from './hazards';
import { countImpact, warnOfLaunch } from './impacts';

const api = tacticalApi;

function shot(data: Partial<Projectile> = {}): Projectile {
  // `area` and `target` share this object unless `data` replaces one of them; replacing one leaves
  // the other at the default place.
  const area = { x: 2000, y: 1000, radius: data.kind === 'rocket' ? 390 : 95 };
  return {
    id: 1,
    unitId: 'gun',
    team: 1,
    sourceKnown: false,
    kind: 'artillery',
    area,
    target: area,
    from: { x: 4000, y: 1000 },
    start: 0,
    duration: 3,
    impacted: false,
    ...data,
  };
}

function land(s: BattleState, time: number, p: Projectile): void {
  // The clock is set first, because the zones are judged by `elapsed`, not by the projectile's own
  // times.
  s.elapsed = time;
  countImpact(s, p, api);
}

/** From when to when, in whole seconds, the ground is dangerous. */
function dangerTimes(s: BattleState, from: number): number[] {
  const times: number[] = [];
  for (let time = from; time < from + 30; time++) {
    s.elapsed = time;
    if (respectedZones(s).length > 0) times.push(time);
  }
  // Only the first and last dangerous second are returned, so a gap between them would go
  // unnoticed. The clock stays at `from + 29`.
  return [times[0], times[times.length - 1]];
}

test('a single shell makes the ground dangerous after a while, a second one at once', () => {
  const single = emptyMatch();
  land(single, 10, shot());
  expect(dangerTimes(single, 10)).toEqual([14, 17]);

  const twice = emptyMatch();
  land(twice, 10, shot());
  land(twice, 13, shot({ id: 2 }));
  expect(dangerTimes(twice, 13)).toEqual([13, 20]);
  expect(twice.dangerZones).toHaveLength(1);
});

test('a salvo is dangerous from its tenth rocket until five seconds after its last one', () => {
  const s = emptyMatch();
  const rocket = shot({ kind: 'rocket', salvoId: 'salvo_1', hazardUntil: 35 });
  for (let i = 0; i < 9; i++) land(s, 10, rocket);
  expect(respectedZones(s)).toEqual([]);
  land(s, 11, rocket);
  // The last second is 34 although `hazardUntil` is 35: a zone no longer counts at the very moment
  // it expires.
  expect(dangerTimes(s, 11)).toEqual([11, 34]);
});

test('only the forces of 2030 hear of a launch, and respect the ground once', () => {
  const s = emptyMatch();
  const crew = field(s, 0);
  warnOfLaunch(s, shot());
  expect(respectedZones(s, crew)).toEqual([]);
  crew.era = '2030';
  expect(respectedZones(s, crew)).toMatchObject([{ launchWarning: true, expiresAt: 11 }]);

  s.elapsed = 2;
  warnOfLaunch(s, shot());
  expect(s.launchWarnings).toMatchObject([{ expiresAt: 13 }]);
  land(s, 3, shot());
  land(s, 3, shot());
  // The warning still runs until 13, yet one entry is expected: the zone with two hits takes the
  // place of its warning.
  expect(respectedZones(s, crew)).toMatchObject([{ hits: 2 }]);

  // Exactly the warning's `expiresAt`, which already counts as expired.
  s.elapsed = 13;
  dropExpiredZones(s);
  expect([s.dangerZones, s.launchWarnings]).toEqual([[], []]);
});

test('point defence, aimed shots and shells on a barracks leave no danger', () => {
  const s = emptyMatch();
  const { x, y } = s.bases[0];
  warnOfLaunch(s, shot({ target: { x: x + 199, y } }));
  for (const p of [shot({ automatic: true }), shot({ area: null }), shot({ kind: 'grenade' })]) {
    warnOfLaunch(s, p);
    countImpact(s, p, api);
  }
  expect([s.dangerZones ?? [], s.launchWarnings ?? []]).toEqual([[], []]);
});

test.each<[DangerZone['kind'], number, number, number]>([
  ['artillery', 1, 2, 2],
  ['artillery', 2, 1.05, 0.7],
  ['rocket', 0, 0.84, 0.64],
])('%s with %i hits reaches %f times as far, %f on the march', (kind, hits, standing, marching) => {
  const zone: DangerZone = { id: '', kind, hits, team: 0, active: true, expiresAt: 9, x: 0, y: 0, radius: 1 };
  expect(factor(zone)).toBeCloseTo(standing);
  expect(factor(zone, true)).toBeCloseTo(marching);
});
