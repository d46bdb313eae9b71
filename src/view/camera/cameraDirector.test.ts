/*
 * Checks the shots a director plans from a camera snapshot, a target and the field size, and how
 * it plays them frame by frame. Planning is tested on the finished shot, playing on what each
 * update returns. The sequence number picks the mode, so the tests set it before starting a shot.
 */
import { expect, test } from 'vitest';
import { Director, MODES } from './cameraDirector';
import type { CameraSnapshot } from './cameraTypes';

const FIELD = { width: 4500, height: 2300 };

function view(values: Partial<CameraSnapshot> = {}): CameraSnapshot {
  return {
    x: 2000,
    y: 1000,
    zoom: 3,
    pitch: 40,
    yaw: 20,
    focalLength: 40,
    filmGauge: 36,
    projection: 'perspective',
    ...values,
  };
}

/**
 * Matches the snapshot a camera gives in its overview: straight down, zoom 1, orthographic.
 */
const WHOLE_MAP = view({ zoom: 1, pitch: 90, yaw: 0, projection: 'orthographic' });

function shot(sequence: number, from: CameraSnapshot, options = {}) {
  const director = new Director();
  director.sequence = sequence;
  director.start(from, { x: 2300, y: 1400 }, { ...FIELD, ...options });
  return director.shot;
}

// The seven modes repeat, and the second round goes to the other side: shot 2 turns from 20 to 44
// and shot 9 to -4, while the arc of 105 in shot 3 becomes -105 in shot 10.
test.each([
  { sequence: 0, from: view(), end: { zoom: 4.5, pitch: 40, yaw: 20 }, arc: 0 },
  { sequence: 1, from: WHOLE_MAP, end: { zoom: 2.6, pitch: 28, yaw: -90 }, arc: 0 },
  { sequence: 2, from: view(), end: { zoom: 3.5, pitch: 40, yaw: 44 }, arc: 0 },
  { sequence: 2, from: WHOLE_MAP, end: { zoom: 3.5, pitch: 28, yaw: -66 }, arc: 0 },
  { sequence: 3, from: view(), end: { yaw: 20 }, arc: 105 },
  { sequence: 4, from: view(), end: { yaw: 82 }, arc: 105 },
  { sequence: 5, from: WHOLE_MAP, end: { pitch: 50 }, arc: 0 },
  { sequence: 6, from: WHOLE_MAP, end: { pitch: 10 }, arc: 0 },
  { sequence: 9, from: view(), end: { yaw: -4 }, arc: 0 },
  { sequence: 10, from: view(), end: { yaw: 20 }, arc: -105 },
])('shot $sequence from zoom $from.zoom', ({ sequence, from, end, arc }) => {
  const planned = shot(sequence, from);
  expect(planned).toMatchObject({ mode: MODES[sequence % 7], end });
  expect(planned?.arc).toBeCloseTo(arc);
});

test('reduced motion keeps a shot plain', () => {
  // Shot 4 would otherwise turn by 62 degrees and fly an arc.
  const planned = shot(4, view({ zoom: 9, pitch: 80 }), { reducedMotion: true });
  expect(planned).toMatchObject({ end: { zoom: 7, pitch: 65, yaw: 20 }, arc: 0 });
});

// End angles are not wrapped: 350 to 10 ends at 370, a turn of 20. An exact half turn goes
// downwards, as from -10 to -190.
test.each([
  { from: 350, heading: 10, end: 370 },
  { from: 350, heading: 170, end: 170 },
  { from: -10, heading: 170, end: -190 },
])('turns the short way from $from to $heading', ({ from, heading, end }) => {
  expect(shot(0, view({ zoom: 1, yaw: from }), { heading })?.end.yaw).toBe(end);
});

test('plays a tenth of a second a frame at most, and ends exactly at its end', () => {
  const director = new Director();
  director.start(view(), { x: 9999, y: 1000 }, FIELD);
  // The target is pulled back to the field's edge at 4500, which leaves 2500 units to travel.
  expect(director.shot?.duration).toBeCloseTo(3.2 + 2500 / 1800);
  director.start(view(), { x: 2000, y: 1000 }, FIELD);
  director.update(Number.NaN);
  expect(director.snapshot()?.progress).toBe(0);
  // Each 0.5 counts as 0.1, so 3.2 seconds take 32 frames: 31 here and the last one below.
  for (let frame = 1; frame < 32; frame++) expect(director.update(0.5)?.done).toBe(false);
  expect(director.update(0.5)).toEqual({ x: 2000, y: 1000, zoom: 2.6, pitch: 40, yaw: 20, done: true });
  expect(director.update(0.5)).toBeNull();
});

test('a tracking shot to where the camera stands bows out and back', () => {
  const director = new Director();
  director.sequence = 3;
  director.start(view(), { x: 2000, y: 1000 }, FIELD);
  const path = Array.from({ length: 32 }, () => director.update(0.1)?.y ?? 0);
  expect(Math.max(...path)).toBeCloseTo(1065);
  expect(path.at(-1)).toBe(1000);
});

test('a target without a place changes nothing', () => {
  const director = new Director();
  director.start(view(), { x: 100, y: 100 }, FIELD);
  const running = director.shot;
  // A refused start returns false, keeps the running shot and does not advance the sequence.
  expect(director.start(view(), { x: Number.NaN, y: 0 }, FIELD)).toBe(false);
  expect(director.shot).toBe(running);
  expect(director.sequence).toBe(1);
});
