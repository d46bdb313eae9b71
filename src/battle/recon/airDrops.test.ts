/*
 * Follows an air drop from the call to the landing, on a fresh running battle for each test. Time
 * moves in steps of a twentieth of a second, and the tests look at the moments when something
 * changes hands: the drop after 8 seconds, the aircraft's exit after 15, and the scouts on the
 * ground by 23.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { BattleState } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { create } from '../state/createBattle';
import { callAirDrop, rechargeRecon, scatterPoints, updateFlights } from './airDrops';

const point = { x: 2000, y: 1000 };
let s: BattleState;

beforeEach(() => {
  s = create();
  s.phase = 'running';
});

function fly(seconds: number): void {
  for (let i = 0; i < Math.round(seconds * 20); i++) {
    // Both clocks have to move: the aircraft counts its own flight time from the step, while
    // landings are measured against the time of the battle.
    s.elapsed += 0.05;
    updateFlights(s, 0.05);
  }
}

it('gives a call back every 200 seconds, counted from the first one', () => {
  const charges: number[] = [];
  for (const time of [10, 50, 209, 210, 409, 410, 1000]) {
    s.elapsed = time;
    if (time <= 50) callAirDrop(s, point);
    rechargeRecon(s);
    charges.push(s.reconSupport.charges);
  }
  // The call at 10 sets the clock to 210, and the one at 50 leaves it running. The second call
  // therefore returns at 410, not at 250, and after that the store is full.
  expect(charges).toEqual([1, 0, 0, 1, 1, 2, 2]);
});

// The changes are wrapped in functions because this table is built before the setup has made a
// battle.
it.each<[string, () => void]>([
  ['without a charge', () => Object.assign(s.reconSupport, { charges: 0 })],
  ['before the battle', () => Object.assign(s, { phase: 'targeting' })],
])('refuses a call %s', (_, prepare) => {
  prepare();
  expect(callAirDrop(s, point)).toBe(false);
  expect(s.flights).toEqual([]);
});

describe.each([0, 1] as const)('an aircraft of team %i', (team) => {
  it('crosses the map and drops scouts, who see only once they have landed', () => {
    const flight = callAirDrop(s, point, team);
    if (!flight) throw new Error('No aircraft came');
    expect(flight.x).toBe(team === 0 ? -200 : WIDTH + 200);
    fly(8);
    expect(flight).toMatchObject({ x: expect.closeTo(point.x), y: point.y, passengers: 0 });
    expect(s.airborneTeams).toHaveLength(20);
    expect(s.airborneTeams.every((scout) => scout.airborne && scout.visionRange === 0)).toBe(true);
    expect(Math.sign(s.airborneTeams[0].releaseVelocity ?? 0)).toBe(team === 0 ? 1 : -1);
    fly(7);
    // After 15 seconds the aircraft is gone from the list and the index, but the scouts are still
    // in the air.
    expect([s.flights, s.actorIndex.has(flight.id), s.scouts]).toEqual([[], false, []]);
    fly(8);
    expect([s.airborneTeams.length, s.scouts.length]).toEqual([0, 20]);
    const [scout] = s.scouts;
    expect(scout.visionRange).toBeGreaterThan(0);
    expect(scout.goal).toEqual(scout.home);
  });
});

it('keeps the landing spots apart and on the map, even in a corner', () => {
  for (const center of [point, { x: 60, y: HEIGHT - 60 }]) {
    const spots = scatterPoints(center);
    // Many candidates in a corner are pushed back to the same edge and rejected, so fewer than the
    // full twenty are accepted here.
    expect(spots.length).toBeGreaterThan(5);
    for (const a of spots) {
      expect(a.x > 0 && a.x < WIDTH && a.y > 0 && a.y < HEIGHT).toBe(true);
      for (const b of spots)
        if (a !== b) expect(Math.hypot(a.x - b.x, a.y - b.y)).toBeGreaterThanOrEqual(210);
    }
  }
});
