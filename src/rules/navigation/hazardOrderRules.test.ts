/*
 * Checks how the places noted by `recordOrder` change what `hazards` returns, and that nothing
 * changes while the rule is off. The footprints in `list` are made once and shared, because halved
 * copies are remembered by the footprint object.
 */
import { expect, test } from 'vitest';
import type { Actor, BattleState, DangerZone } from '../../records/battleTypes';
import { footprint } from '../battlefield/zoneFootprints';
import { hazards, recordOrder } from './hazardOrderRules';

const zoneAt = (id: string, x: number) => ({ id, x, y: 0, radius: 100 }) as DangerZone;
const here = zoneAt('here', 0);
const there = zoneAt('there', 500);
const later = zoneAt('later', 900);
const list = [here, there, later].map((zone) => footprint(zone));

/**
 * At x = 10 the unit is 10 from the centre of `here` and 490 from that of `there`, so with radius
 * 100 it is noted inside one and outside the other. `later` isn't passed and gets no note.
 */
function order(s: Partial<BattleState>): Actor {
  const unit = { x: 10, y: 0 } as Actor;
  recordOrder(s as BattleState, unit, [here, there], (_, zone) => footprint(zone));
  return unit;
}

test('a unit crosses the zone it stood in, shuns the middle of others and the whole of later ones', () => {
  const s = { navigationTests: { dangerRadius: true } } as BattleState;
  const unit = order(s);
  const honoured = hazards(s, unit, list);
  expect(honoured.map((zone) => [zone.id, zone.radius])).toEqual([
    ['there', 50],
    ['later', 100],
  ]);
  expect(honoured[0]).toMatchObject({ maxRadius: list[1].maxRadius / 2, halfRadiusRule: true });
  expect(honoured[0].radii[5]).toBe(list[1].radii[5] / 2);
  // A second call must hand back the same halved object, not an equal one.
  expect(hazards(s, unit, list)[0]).toBe(honoured[0]);
});

test.each([
  { navigationTests: { dangerRadius: false } },
  { navigationTests: { dangerRadius: true }, navigationProfile: 'mobile-reserved' as const },
])('without the rule every zone counts in full: %o', (s) => {
  const unit = order(s);
  expect(unit.testHazardOrder).toBeUndefined();
  // Notes set by hand get past the check for empty notes, so the switch alone must keep `here` in
  // the list.
  unit.testHazardOrder = new Map([['here', 'inside']]);
  expect(hazards(s as BattleState, unit, list)).toBe(list);
});
