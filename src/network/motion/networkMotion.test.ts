/*
 * Drives the motion of a page by hand: the tests feed in poses and forecasts with page times in
 * ms, then look at where the actors stand after a tick. `scene` ties the battle's second 5 to ms
 * 1000, so ms 1500 is second 5.5, where the forecast has x at 5. Each test makes its own motion,
 * since glides, confirmed poses and the last revision stay in it between calls.
 */
import { expect, test } from 'vitest';
import type { ActorValues } from '../../page/handles/sessionHandles';
import type { Actor } from '../../records/battleTypes';
import { createNetworkMotion } from './networkMotion';

const STILL = { x: 0, y: 0, z: 0, heading: 0, aimHeading: 0 };

function actor(id: string, fields: object = {}): Actor {
  return { id, alive: true, ...STILL, ...fields } as Actor;
}

test('actors glide to each new pose from where they are shown, and turn the short way', () => {
  const motion = createNetworkMotion();
  const a = actor('a', { heading: 3.1 });
  // The way from 3.1 to -3.1 is -6.2, which wraps to about 0.083, so after half the time he has
  // turned 0.0416 past 3.1.
  motion.receive(a, { ...STILL, x: 10, heading: -3.1, hp: 5 }, 1000);
  expect(a).toMatchObject({ x: 0, heading: 3.1, hp: 5 });
  motion.tick(1050);
  expect(a.x).toBeCloseTo(5);
  expect(a.heading).toBeCloseTo(3.1 + 0.0416, 3);
  // Comes in the middle of a glide: the new one starts from the shown 5, so after half of its 100
  // ms x is 5 + 20 / 2 = 15.
  motion.receive(a, { ...STILL, x: 25, heading: -3.1 }, 1050);
  motion.tick(1100);
  expect(a.x).toBeCloseTo(15);
  motion.tick(1150);
  expect(a).toMatchObject({ x: 25, heading: -3.1 });
  motion.receive(a, { ...STILL, x: 30, heading: -3.1 }, 1200);
  // Telling the shown x again leaves no distance to go, which stops the glide to 30 that began at
  // 1200.
  motion.receive(a, { x: a.x, aimHeading: null }, 1210);
  motion.tick(1250);
  expect(a).toMatchObject({ x: 25, aimHeading: null });
});

test('rare poses take their time, while the aim and everything else keep up', () => {
  const motion = createNetworkMotion();
  const a = actor('a');
  // The 200 ms are for x; the aim has 100 ms of its own, so at 100 it has arrived while x is
  // halfway.
  motion.receiveSparse(a, { x: 10, aimHeading: 1, hp: 5 }, 0, 200);
  motion.tick(100);
  expect(a).toMatchObject({ x: 5, aimHeading: 1, hp: 5 });
  // The dead stay where they are shown, even when the time for their way is over.
  a.alive = false;
  motion.tick(200);
  expect(a.x).toBe(5);
});

/** Two actors that a forecast takes 10 units along x in a second, beginning with the battle's second 5. */
function forecast(changes: object = {}) {
  const rows = [
    [5, 0, 0, 0, 0],
    [6, 10, 0, 0, 0],
  ];
  return {
    type: 'battle.forecast',
    epoch: 'e',
    revision: 1,
    base: 5,
    until: 6,
    tracks: [['a', rows]],
    ...changes,
  };
}

function scene() {
  const motion = createNetworkMotion();
  const actors = new Map(['a', 'b'].map((id) => [id, actor(id)]));
  motion.confirm(5, 1000);
  const install = (changes?: object) => motion.installForecast(forecast(changes), actors, 1000);
  return { motion, install, a: actors.get('a') as Actor, actors };
}

test('a forecast takes over from what is shown, and gives back to what has been confirmed', () => {
  const { motion, install, a } = scene();
  a.x = -4;
  expect(install()).toBe(true);
  motion.tick(1000);
  expect(a.x).toBe(-4);
  motion.tick(1075);
  // At second 5.075 the rows lead to 0.75, and half of the 4 units that he was behind at the start
  // is still left.
  expect(a.x).toBeCloseTo(0.75 - 2);
  // This doesn't show while the forecast plays; it changes the place to return to from 0 to 3.
  motion.receive(a, { ...STILL, x: 3 }, 1100);
  motion.tick(1500);
  expect(a.x).toBeCloseTo(5);
  // It ends with the battle's second 6.
  motion.tick(2001);
  expect(motion.getPlaybackStats()).toMatchObject({
    active: false,
    installed: 1,
    corrections: 1,
    samples: 2,
  });
  // The way back takes a glide's 100 ms, counted from the tick that ended the forecast.
  motion.tick(2101);
  expect(a.x).toBe(3);
});

test('a forecast is no longer believed when frames fail to come, unless it tells the rest of the battle', () => {
  for (const untilResult of [false, true]) {
    const { motion, install, a } = scene();
    const rows = [
      [6, 0, 0, 0, 0],
      [8, 20, 0, 0, 0],
    ];
    install({ base: 6, until: 8, tracks: [['a', rows]], untilResult });
    motion.tick(2900);
    expect(a.x).toBeCloseTo(9);
    // The confirmed time is 2100 ms old here. The short forecast ends and he is back at 0 by 3200;
    // the other goes on, and second 7.2 is 12 units along.
    motion.tick(3100);
    motion.tick(3200);
    expect(a.x).toBeCloseTo(untilResult ? 12 : 0);
  }
});

test('after a command only newer forecasts count, once the server has taken the old ones back', () => {
  const { motion, install, a } = scene();
  install();
  motion.tick(1500);
  motion.invalidateForecast();
  // No time was given above, so the way back counts from 0 and is over at this tick.
  motion.tick(1500);
  expect(a.x).toBe(0);
  expect(install({ revision: 2 })).toBe(false);
  const takenBack = { type: 'battle.forecast.invalidate', epoch: 'e', revision: 1 };
  motion.invalidateForecast({ ...takenBack, epoch: 'other' });
  expect(install({ revision: 2 })).toBe(false);
  motion.invalidateForecast(takenBack, 1600);
  expect(install({ revision: 1 })).toBe(false);
  expect(install({ revision: 2 })).toBe(true);
  expect(install({ revision: 2, epoch: 'other' })).toBe(false);
  // Clearing isn't enough for a new epoch: a battle time must be confirmed again, and then even
  // revision 0 counts.
  motion.clear();
  expect(install({ revision: 2, epoch: 'other' })).toBe(false);
  motion.confirm(5, 1000);
  expect(install({ revision: 0, epoch: 'other' })).toBe(true);
});

test('a command leaves those alone whom only a refused forecast named', () => {
  const { motion, install, actors } = scene();
  const b = actors.get('b') as Actor;
  install();
  expect(
    install({
      tracks: [
        ['b', forecast().tracks[0][1]],
        ['nobody', []],
      ],
    }),
  ).toBe(false);
  // If the refused forecast had left a pose of b behind, ending the running one could send him
  // from 8 back to 0.
  motion.receiveSparse(b, { x: 8 }, 1000, 200);
  motion.tick(1200);
  motion.invalidateForecast(undefined, 1200);
  motion.tick(1300);
  expect(b.x).toBe(8);
});

const ROW = [5, 0, 0, 0, 0];

test.each<[what: string, changes: object]>([
  ['an epoch that is no text', { epoch: 5 }],
  ['no revision', { revision: 1.5 }],
  ['an end in the past', { until: 5 }],
  ['too long a time', { until: 7.5 }],
  ['more tracks than actors', { tracks: Array(3).fill(forecast().tracks[0]) }],
  ['an actor twice', { tracks: [forecast().tracks[0], forecast().tracks[0]] }],
  ['somebody dead', { tracks: [forecast().tracks[0], ['b', forecast().tracks[0][1]]] }],
  ['somebody unknown', { tracks: [['c', forecast().tracks[0][1]]] }],
  ['a single row', { tracks: [['a', [ROW]]] }],
  ['too many rows', { tracks: [['a', Array.from({ length: 22 }, (_, i) => [5 + i / 100, 0, 0, 0, 0])]] }],
  ['times that stand still', { tracks: [['a', [ROW, ROW]]] }],
  ['times after the end', { tracks: [['a', [ROW, [6.1, 0, 0, 0, 0]]]] }],
  ['rows that are too short', { tracks: [['a', [ROW, [6, 0, 0]]]] }],
  ['a place that is no number', { tracks: [['a', [ROW, [6, null, 0, 0, 0]]]] }],
])('a forecast with %s is refused, and nobody moves', (_, changes) => {
  const { motion, install, a, actors } = scene();
  (actors.get('b') as Actor).alive = false;
  expect(install(changes)).toBe(false);
  // What the refused one has looked at doesn't come back later.
  const values: ActorValues = { ...STILL, x: 8 };
  motion.receive(a, values, 1000);
  motion.tick(1100);
  expect(install()).toBe(true);
  // Ends the good forecast, which must return him to 8; a pose kept from the refused one would
  // take him to 0.
  motion.invalidateForecast();
  motion.tick(1200);
  expect(a.x).toBe(8);
  expect(motion.getPlaybackStats()).toMatchObject({ rejected: 1, installed: 1 });
});
