/*
 * Follows flyovers from their scheduling through the course they fly to the light they cast and
 * the planes a viewer sees. Scheduling only appends waves with a start time to the state; pose,
 * light and planes are then worked out from the elapsed time, so the tests set the clock and ask
 * again.
 */
import { describe, expect, test } from 'vitest';
import type { Base, BattleState } from '../../records/battleTypes';
import { flightPose, illuminated, planes, skyTrails } from './flightCourse';
import { scheduleFlyover, updateFlyovers } from './flyoverSchedule';

const WIDTH = 4000;
const HEIGHT = 2000;

function battle(data: Partial<BattleState> = {}): BattleState {
  // The cast lets a handful of fields stand in for a whole state, so code that reads others finds
  // them undefined.
  return { phase: 'running', elapsed: 12, matchEnabled: true, faction: 'china', ...data } as BattleState;
}

function waveIds(s: BattleState): string[] {
  return s.airshow?.waves.map(({ id }) => id) ?? [];
}

describe('a flyover', () => {
  test('opens the battle for each side at 12 seconds, once, with the aircraft of 1970', () => {
    const s = battle({ elapsed: 11.9, enemyFaction: 'usa' });
    updateFlyovers(s);
    expect(waveIds(s)).toEqual([]);
    s.elapsed = 12.1;
    updateFlyovers(s);
    updateFlyovers(s);
    expect(waveIds(s)).toEqual(['0-1970-0', '0-1970-1', '1-1970-0', '1-1970-1']);
    // Starts are counted from 12 and not from the 12.1 at which the update ran; the second wave
    // follows 2.5 later.
    expect(s.airshow?.waves.map(({ start }) => start)).toEqual([12, 14.5, 12, 14.5]);
    // The lane is computed from faction, era and wave number without chance, so it can be pinned
    // to a figure.
    expect(s.airshow?.waves[0].latitude).toBeCloseTo(0.4509, 4);
    expect(s.airshow?.waves[3]).toMatchObject({ faction: 'usa', direction: -1 });
  });

  test('comes only for the player when he has no opponent', () => {
    const s = battle({ matchEnabled: false });
    updateFlyovers(s);
    expect(waveIds(s)).toEqual(['0-1970-0', '0-1970-1']);
  });

  test('comes again with the first wave of 2030', () => {
    const s = battle();
    scheduleFlyover(s, '2030', 300, 1);
    // The flag for this side and era is already set, so the later time is ignored.
    scheduleFlyover(s, '2030', 400, 1);
    expect(waveIds(s)).toEqual(['1-2030-0', '1-2030-1']);
    expect(s.airshow).toMatchObject({ modern: false, modernEnemy: true });
  });
});

test('a wave converges on the middle of the map, climbs away and is gone; the other side’s mirrors it', () => {
  const wave = { direction: 1, latitude: 0.4 } as const;
  // A negative age counts as 0: the wave waits 230 outside the map, at 0.4 × 2000 = 800.
  expect(flightPose(wave, -1, WIDTH, HEIGHT)).toEqual({ x: -230, y: 800, z: 150, climb: 0, opacity: 1 });
  const level = flightPose(wave, 7, WIDTH, HEIGHT);
  // Level flight ends after 7 seconds, at -230 + 3902.5 = 3672.5, with the height halfway up the
  // map.
  expect(level).toMatchObject({ x: -230 + (7 / 8) * 4460, y: 1000, climb: 0 });
  const gone = flightPose(wave, 11, WIDTH, HEIGHT);
  // The climb adds 80 to the way and 2400 to the height of 150, while the opacity falls to 0.
  expect(gone).toMatchObject({ x: level.x + 80, y: 1000, z: 2550, opacity: 0 });
  expect(flightPose({ ...wave, direction: -1 }, 11, WIDTH, HEIGHT).x).toBe(WIDTH - gone.x);
});

// Places lie a quarter of a second apart on the first 7 seconds of the course, and each stays lit
// for 10. At age 12 those from index 4 × 2 = 8 to 28 remain, which makes 21; at 17 only index 28
// is left.
test.each([
  [-0.1, 0],
  [0.1, 1],
  [12, 21],
  [17, 1],
  [17.1, 0],
])('%f seconds after its start a wave lights the ground from %i places', (age, places) => {
  const s = battle();
  scheduleFlyover(s, '1970', 12);
  // Without its second wave the flyover gives the places of a single course.
  s.airshow?.waves.pop();
  s.elapsed = 12 + age;
  expect(skyTrails(s, WIDTH, HEIGHT).length).toBe(places);
  expect(skyTrails(s, WIDTH, HEIGHT, 1)).toEqual([]);
});

test('the light reaches 380 from the course, for the side that flies, and moves with time', () => {
  const s = battle();
  scheduleFlyover(s, '1970', 12);
  const [entry] = skyTrails(s, WIDTH, HEIGHT);
  expect(illuminated(s, { x: entry.x + 380, y: entry.y }, WIDTH, HEIGHT)).toBe(true);
  expect(illuminated(s, { x: entry.x + 381, y: entry.y }, WIDTH, HEIGHT)).toBe(false);
  expect(illuminated(s, entry, WIDTH, HEIGHT, 1)).toBe(false);
  // A second later the course has reached x = -230 + 4460 / 8 = 327.5, and the new time makes the
  // stored list be built afresh.
  s.elapsed += 1;
  expect(illuminated(s, { x: entry.x + 381, y: entry.y }, WIDTH, HEIGHT)).toBe(true);
});

test('a viewer sees the three planes of each of his side’s waves, a spectator everybody’s', () => {
  // At 13 the first wave of each side is aloft and the second, due at 14.5, is not: three planes a
  // side.
  const s = battle({ enemyFaction: 'europe', elapsed: 13 });
  updateFlyovers(s);
  const seen = () => planes(s, WIDTH, HEIGHT).map(({ id, model }) => `${id} ${model}`);
  expect(seen()).toEqual(['0-1970-0-0 J-7', '0-1970-0-1 J-7', '0-1970-0-2 J-7']);
  s.network = { team: 1 };
  expect(seen()[0]).toBe('1-1970-0-0 Mirage F1');
  s.network = { team: 1, spectator: true };
  expect(seen().length).toBe(6);
  // A recording of the player on the right shows his barracks as his own, and those of nobody else.
  s.network = undefined;
  s.isReplay = true;
  s.bases = [1, 0].map((team) => ({ team, x: team === 0 ? 4000 : 0 }) as Base);
  expect(seen()[0]).toBe('1-1970-0-0 Mirage F1');
  // The second wave is now exactly 11 seconds old, the age at which a wave no longer counts.
  s.elapsed = 12 + 2.5 + 11;
  expect(seen()).toEqual([]);
});
