/*
 * Each exported function builds the clip for one struck surface, as samples at `RATE`. It makes
 * short blows, noises and tones, and places them with `mix` as `[start, gain, samples]`; `mix`
 * cuts off what runs past its length. `press` comes last and scales the loudest sample to 1, so
 * the gains only count against each other within a clip. Some of the metal clips pass through
 * `echoes` first, which lengthens them by the later wall's delay. The same seed gives the same
 * clip.
 */
import {
  burst,
  draw,
  echoes,
  filter,
  grains,
  mix,
  noise,
  plate,
  press,
  pressure,
  RATE,
  ring,
  shape,
  thump,
} from './waves.mjs';

const TURN = 2 * Math.PI;

// What a shot strikes can be heard: plates clang, water closes again, mud swallows.
const WALLS = [
  [0.009, 0.22, 5000],
  [0.021, 0.16, 3200],
];

export function impact(seed) {
  return press(
    mix(0.3, [
      [0, 0.9, pressure(0.0018)],
      [0, 0.6, thump(200, 85, 0.012, 0.018)],
      [0, 0.34, burst(seed, 0.014, 250, 2600)],
      [0, 0.3, burst(seed + 1, 0.02, 70, 260)],
      [
        0.03,
        0.12,
        grains(
          seed + 9,
          0.2,
          16,
          (chance) => chance ** 1.5,
          (next, grain) => burst(grain, 0.002 + 0.003 * next(), 800, 4500),
        ),
      ],
    ]),
    1.5,
  );
}

export function metal(seed) {
  const armor = mix(0.42, [
    [0, 0.9, pressure(0.0005)],
    [0, 0.3, burst(seed, 0.003, 2000, 14_000)],
    [0, 0.9, plate(seed + 2, 720, 0.06, 22)],
    [0, 0.3, thump(260, 120, 0.01, 0.016)],
  ]);
  // The echoes come before `press`, so its peak covers the returns too; added afterwards, they
  // could push samples beyond 1.
  return press(echoes(armor, WALLS), 1.4);
}

/** A round that glances off, tumbles and sings away. */
export function ricochet(seed) {
  const seconds = 0.5;
  // The phase bends with time, so the tumbling slows from 66 to 26 turns a second over the half
  // second.
  const tumbling = (t) => Math.sin(TURN * (66 - 40 * t) * t);
  let turns = 0;
  const song = draw(seconds, (t) => {
    // The pitch changes from sample to sample, so its turns are summed; this relies on `draw`
    // calling in order of time. The glide starts at 3300 Hz and is near 1005 Hz at the end.
    turns += ((800 + 2500 * Math.exp(-t / 0.2)) * (1 + 0.05 * tumbling(t))) / RATE;
    return Math.sin(TURN * turns) + 0.4 * Math.sin(TURN * 2 * turns) + 0.15 * Math.sin(TURN * 3 * turns);
  });
  // The narrow band follows the same glide as the song, so the noise whistles along with it.
  const air = filter(
    noise(seed + 3, seconds, 500, 9000),
    (t) => 800 + 2500 * Math.exp(-t / 0.2),
    'band',
    0.12,
  );
  const leaving = (t) => Math.min(1, t / 0.012) * Math.exp(-t / 0.13) * (0.6 + 0.4 * tumbling(t));
  // The extra 0.02 s holds the layers that start at 0.006 s and last the full 0.5 s.
  const shot = mix(seconds + 0.02, [
    [0, 1.2, pressure(0.0003)],
    [0, 0.4, burst(seed, 0.0025, 2500, 15_000)],
    [0, 0.5, plate(seed + 1, 1700, 0.02, 13)],
    [0.006, 0.34, shape(song, leaving)],
    [0.006, 0.8, shape(air, leaving)],
  ]);
  return press(echoes(shot, WALLS), 1.3);
}

/** A tall shield: deeper than armour, and it quivers. */
export function shieldMetal(seed) {
  const quiver = (t) => 0.7 + 0.3 * Math.sin(TURN * 21 * t);
  return press(
    mix(0.5, [
      [0, 0.6, pressure(0.0012)],
      [0, 0.3, burst(seed, 0.005, 800, 6000)],
      [0, 1, shape(plate(seed + 1, 228, 0.12, 19), quiver)],
      [0, 0.4, thump(150, 80, 0.015, 0.03)],
    ]),
    1.5,
  );
}

/** Short and bright: chips fly. */
export function stone(seed) {
  // Each grain takes its own seed from `seed + 9` upwards, clear of the burst below. The power
  // crowds the chips towards the start: a chance of 0.5 lands at about 0.06 s.
  const chips = grains(
    seed + 9,
    0.2,
    48,
    (chance) => chance ** 1.7,
    (next, grain) => burst(grain, 0.001 + 0.001 * next(), 2600, 13_000),
  );
  return press(
    mix(0.23, [
      [0, 1.2, pressure(0.0004)],
      [0, 0.45, burst(seed, 0.005, 1300, 10_000)],
      [
        0,
        0.4,
        ring([
          [1890, 0.006, 1],
          [2960, 0.005, 0.8],
          [820, 0.008, 0.8],
        ]),
      ],
      [0.012, 0.11, chips],
    ]),
    1.3,
  );
}

/** Soft ground closes over it. */
export function mud(seed) {
  // The squared sine is zero at 0 and at 0.16 s, so its 0.16 must match the length of the noise.
  const closing = shape(
    filter(noise(seed + 2, 0.16, 150, 3000), (t) => 300 + 4200 * t, 'band', 0.14),
    (t) => Math.sin((Math.PI * t) / 0.16) ** 2 * (0.6 + 0.4 * Math.sin(TURN * 48 * t)),
  );
  return press(
    mix(0.3, [
      [0, 0.9, thump(150, 62, 0.015, 0.03, 0.003)],
      [0, 0.5, burst(seed, 0.02, 90, 620, 0.003)],
      [0.05, 1.1, closing],
    ]),
    1.5,
  );
}

/** A slap, a column of spray, and bubbles that rise as the hole closes. */
export function water(seed) {
  // Start, gain, first and last pitch. The glide outlasts the tone: after 0.02 s the first bubble
  // is down to about a third and has only reached 557 Hz.
  const bubbles = [
    [0.075, 0.7, 400, 800],
    [0.115, 0.5, 640, 1200],
    [0.165, 0.42, 510, 1350],
    [0.24, 0.3, 880, 1750],
  ].map(([at, gain, from, to]) => [at, gain, thump(from, to, 0.04, 0.014, 0.006)]);
  const drops = grains(
    seed + 9,
    0.38,
    34,
    (chance) => chance,
    (next) => thump(1600 + 2200 * next(), 3000 + 2600 * next(), 0.01, 0.003, 0.001),
  );
  return press(
    mix(0.52, [
      [0, 0.4, burst(seed, 0.008, 500, 6000)],
      [0, 0.5, thump(180, 90, 0.015, 0.02)],
      [0.008, 0.5, burst(seed + 1, 0.08, 1500, 11_000, 0.03)],
      [0.008, 0.3, burst(seed + 2, 0.05, 350, 1500, 0.02)],
      ...bubbles,
      [0.12, 0.3, drops],
    ]),
    1.3,
  );
}

/** The turret gun strikes armour: heavier than a bullet, and sparks spray out of the hole. */
export function labMetal(seed) {
  const sparks = shape(
    noise(seed + 4, 0.3, 3000, 10_000),
    (t) => Math.exp(-t / 0.06) * Math.min(1, t / 0.015),
  );
  const armor = mix(0.46, [
    [0, 1.2, pressure(0.002)],
    [0, 0.36, burst(seed, 0.01, 700, 8000)],
    [0, 0.4, burst(seed + 1, 0.03, 60, 240)],
    [0, 0.8, plate(seed + 2, 300, 0.08, 24)],
    [0.03, 0.22, sparks],
  ]);
  // A higher drive lifts the quieter parts: at 1.7, a sample at half the peak comes out at about
  // 0.74.
  return press(echoes(armor, WALLS), 1.7);
}

/** The turret gun strikes the ground: a small fountain of earth. */
export function labEarth(seed) {
  // The factor 0.9 lets no grain start after 0.342 s, which leaves the last ones time to fade
  // before the cut at 0.38 s.
  const earth = grains(
    seed + 9,
    0.38,
    50,
    (chance) => 0.9 * chance ** 1.2,
    (next, grain) => burst(grain, 0.004 + 0.004 * next(), 350, 2400),
  );
  return press(
    mix(0.46, [
      [0, 1, pressure(0.0045)],
      [0, 0.7, thump(140, 52, 0.02, 0.035)],
      [0.003, 0.5, burst(seed, 0.03, 110, 900, 0.003)],
      [0.003, 0.5, burst(seed + 1, 0.04, 38, 130, 0.004)],
      [0.05, 0.2, earth],
    ]),
    1.6,
  );
}
