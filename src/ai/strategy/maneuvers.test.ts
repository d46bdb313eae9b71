/*
 * Drives maneuverStep through whole manoeuvres with a direction of 0, so that along is x and
 * sideways is y. The stage and its times live only in the returned state, so walk hands each state
 * to the next call. Single calls then check restarts and the places in a ring.
 */
import { expect, test } from 'vitest';
import type { ManeuverState } from '../../records/battleTypes';
import { type ManeuverRequest, maneuverStep } from './maneuvers';

const focus = { x: 2000, y: 1000 };

function request(data: Partial<ManeuverRequest>): ManeuverRequest {
  return {
    kind: 'feint',
    center: { x: 1000, y: 1000 },
    focus,
    direction: 0,
    now: 0,
    strategy: 5,
    slot: 0,
    cooperation: 2,
    contact: false,
    ...data,
  };
}

/** Stage, command and goal at each time, every step building on the one before. */
function walk(times: readonly number[], data: Partial<ManeuverRequest>) {
  let previous: ManeuverState | null = null;
  return times.map((now) => {
    const step = maneuverStep(request({ ...data, now, previous }));
    previous = step.state;
    if (!step.goal) return [step.state.stage, 'rests'];
    return [
      step.state.stage,
      `${step.command} ${step.tactic}`,
      Math.round(step.goal.x),
      Math.round(step.goal.y),
    ];
  });
}

test('the leader of a feint is the bait while the other takes the flank', () => {
  const times = [0, 12, 24, 36, 48, 55, 60];
  // At 48 the last of four stages has ended and the manoeuvre is done. 55 falls within the 12
  // seconds of rest, while at 60 they are over and stage 0 begins again.
  expect(walk(times, { slot: 0 })).toEqual([
    [0, 'rush pincer', 1700, 1000],
    [1, 'advance retreat', 750, 1000],
    [2, 'rush counter', 2160, 1230],
    [3, 'rush counter', 2000, 1000],
    [4, 'rush counter', 2000, 1000],
    [4, 'rests'],
    [0, 'rush pincer', 1700, 1000],
  ]);
  expect(walk(times.slice(0, 3), { slot: 1 })).toEqual([
    [0, 'rush pincer', 1700, 660],
    [1, 'rush pincer', 2100, 640],
    [2, 'rush counter', 2160, 770],
  ]);
});

test('a stage ends early at its waypoint or, for the bait, on contact, but never within two seconds', () => {
  const center = { x: 1700, y: 1000 };
  expect(walk([0, 1, 2, 3, 4], { center, contact: true }).map(([stage]) => stage)).toEqual([0, 0, 1, 1, 2]);
  // Without contact the bait must reach 1450, 250 behind its anchor at 1700. That is beyond the
  // waypoint reach of 150, so stage 1 goes on.
  expect(walk([0, 1, 2, 3, 4], { center }).map(([stage]) => stage)).toEqual([0, 0, 1, 1, 1]);
});

test('a manoeuvre begins anew when its focus has moved away or its time is over', () => {
  const { state } = maneuverStep(request({ now: 0 }));
  // The stage is one second old and cannot end yet, so a 0 below can only come from a new
  // beginning.
  const later = (data: Partial<ManeuverRequest>) =>
    maneuverStep(request({ previous: { ...state, stage: 2, at: 80 }, now: 81, ...data })).state.stage;
  expect(later({})).toBe(2);
  expect(later({ focus: { x: 2800, y: 1000 } })).toBe(0);
  expect(later({ now: 90 })).toBe(0);
  expect(later({ strategy: 1 })).toBe(0);
});

test('a group surrounds its focus evenly, the leader on the side from which they come', () => {
  const places = [0, 1, 2, 3].map((slot) => {
    const { goal } = maneuverStep(request({ kind: 'encircle', slot, cooperation: 4 }));
    return [Math.round(goal?.x ?? 0), Math.round(goal?.y ?? 0)];
  });
  // The angle starts at half a turn and grows by a quarter for each slot, at a radius of 420: slot
  // 0 stands at 2000 - 420 = 1580.
  expect(places).toEqual([
    [1580, 1000],
    [2000, 580],
    [2420, 1000],
    [2000, 1420],
  ]);
});
