import { burst, echoes, filter, grains, mix, noise, plate, press, pressure, shape, thump } from './waves.mjs';

// A blast is heard in this order: the jump of pressure, the weight below 100 Hz, the fire, and what falls down again.
const WALLS = [
  [0.017, 0.34, 3600],
  [0.033, 0.3, 2600],
  [0.056, 0.26, 1800],
  [0.091, 0.2, 1200],
  [0.147, 0.14, 700],
];

/** Burning air: it swells, flickers and grows dark. */
function fire(seed, seconds, low, bright) {
  const flicker = noise(seed + 1, seconds, 5, 26);
  const air = noise(seed, seconds, low, 10_000).map(
    (sample, i) => sample * Math.max(0, 1 + 0.45 * flicker[i]),
  );
  const level = (t) => Math.min(1, t / 0.02) * (1 - t / seconds) ** 1.5 * Math.exp((-2.4 * t) / seconds);
  return filter(shape(air, level), (t) => 160 + bright * Math.exp((-5 * t) / seconds), 'low');
}

/** The weight of it: deep air that rolls. */
function rumble(seed, decay, high = 105) {
  return burst(seed, decay, 27, high, 0.006);
}

/** Clods, chips or stones that come down after a while. */
function debris(seed, seconds, count, low, high, decay) {
  const fallen = (chance) => 0.1 + 0.85 * chance ** 1.4;
  return grains(seed, seconds, count, fallen, (next, grain) =>
    burst(grain, decay * (0.5 + next()), low * (0.7 + 0.6 * next()), high),
  );
}

/** Most of it comes down at once. */
function falling(debris) {
  return shape(debris, (t) => Math.exp(-2.2 * t));
}

/** The first moment, louder than all that follows. `width` is the size of the charge. */
function blow(seed, width) {
  return mix(0.4, [
    [0, 3, pressure(width)],
    [0, 1.1, burst(seed, 0.009, 1200, 13_000)],
    [0.001, 1.3, thump(0.8 / width, 0.25 / width, 0.025, 0.05)],
    [0.002, 0.6, burst(seed + 1, 0.035, 110, 1300)],
  ]);
}

/** Fuel and powder: the fire is brighter than the blow is deep. */
export function explosion(seed) {
  const blast = mix(1.35, [
    [0, 1, blow(seed, 0.0062)],
    [0.003, 0.4, rumble(seed + 2, 0.16)],
    [0.05, 0.62, fire(seed + 3, 1.35, 300, 8000)],
  ]);
  return press(echoes(blast, WALLS), 1.9);
}

/** The ground takes the edge off and throws earth. */
export function earthBlast(seed) {
  const blast = mix(1.25, [
    [0, 1.7, pressure(0.012)],
    [0.002, 1.4, thump(88, 38, 0.04, 0.07, 0.004)],
    [0.003, 0.55, rumble(seed, 0.12, 130)],
    [0.004, 0.6, burst(seed + 1, 0.045, 110, 520, 0.006)],
    [0.09, 0.5, falling(debris(seed + 40, 1, 120, 330, 1900, 0.008))],
  ]);
  return press(echoes(blast, WALLS.slice(0, 2)), 1.8);
}

/** A shell from above: the hardest blow of all, a hail of splinters, and a few that whirr away. */
export function artilleryBlast(seed) {
  const hail = grains(
    seed + 40,
    0.7,
    110,
    (chance) => chance ** 2,
    (next, grain) => burst(grain, 0.001 + 0.003 * next(), 1800, 12_000),
  );
  const splinters = [0, 1, 2].map((i) => {
    const tumbling = (t) => 0.5 + 0.5 * Math.sin(2 * Math.PI * (47 + 13 * i) * t);
    const whirr = filter(noise(seed + 7 + i, 0.5, 400, 7000), (t) => 3000 - 600 * i - 3300 * t, 'band', 0.04);
    return [
      0.09 + 0.07 * i,
      3.4,
      shape(whirr, (t) => tumbling(t) * Math.min(1, t / 0.06) * (1 - t / 0.5) ** 2),
    ];
  });
  const blast = mix(1.4, [
    [0, 1.3, blow(seed, 0.0042)],
    [0.002, 0.7, rumble(seed + 2, 0.27)],
    [0.05, 0.32, hail],
    ...splinters,
  ]);
  return press(echoes(blast, WALLS), 2);
}

/** A rocket: the warhead, and the rest of its fuel right after. */
export function barrage(seed) {
  const blast = mix(1.25, [
    [0, 0.8, blow(seed, 0.0036)],
    [0.13, 1, blow(seed + 5, 0.008)],
    [0.132, 0.45, rumble(seed + 2, 0.14)],
    [0.14, 0.5, fire(seed + 3, 0.95, 170, 5000)],
  ]);
  return press(echoes(blast, WALLS.slice(0, 3)), 1.8);
}

/** A vehicle: what it was made of flies, falls and clangs. */
export function destruction(seed) {
  const plates = [
    [0.17, 1, 230],
    [0.39, 0.9, 350],
    [0.55, 0.65, 510],
    [0.8, 0.5, 290],
    [0.92, 0.3, 620],
  ].map(([at, gain, hz], i) => [
    at,
    gain,
    mix(0.4, [
      [0, 0.75, plate(seed + 11 + i, hz, 0.06, 21)],
      [0, 0.3, burst(seed + 21 + i, 0.006, 700, 8000)],
      [0, 0.3, thump(140, 80, 0.01, 0.02)],
    ]),
  ]);
  const blast = mix(1.45, [
    [0, 1, blow(seed, 0.0075)],
    [0.002, 0.45, rumble(seed + 2, 0.17)],
    [0.03, 0.4, fire(seed + 3, 1.4, 120, 2200)],
    ...plates,
  ]);
  return press(echoes(blast, WALLS.slice(0, 3)), 1.9);
}

/** A charge at a wall: short, and then the masonry comes down. */
export function demolition(seed) {
  const stones = [0.2, 0.29, 0.41, 0.5, 0.66, 0.84].map((at, i) => [
    at,
    0.9 - 0.1 * i,
    mix(0.2, [
      [0, 0.9, thump(210 - 14 * i, 95, 0.015, 0.022)],
      [0, 0.4, burst(seed + 21 + i, 0.016, 180, 2400)],
    ]),
  ]);
  const blast = mix(1.25, [
    [0, 1, blow(seed, 0.003)],
    ...stones,
    [0.13, 0.16, falling(debris(seed + 60, 0.95, 150, 700, 4600, 0.005))],
  ]);
  return press(echoes(blast, WALLS.slice(0, 2)), 1.8);
}

/** Four that every explosion of the battle may borrow. */
export const sharedBlasts = [close, distant, hollow, airburst];

function close(seed) {
  const blast = mix(1.3, [
    [0, 1.3, blow(seed, 0.0055)],
    [0.002, 0.65, rumble(seed + 2, 0.22)],
    [0.03, 0.45, fire(seed + 3, 0.9, 100, 5500)],
    [0.2, 0.13, falling(debris(seed + 50, 0.9, 70, 700, 5500, 0.005))],
  ]);
  return press(echoes(blast, WALLS), 2.1);
}

/** Behind a hill: no crack is left, only the roll. */
function distant(seed) {
  const blast = mix(1.6, [
    [0, 2, pressure(0.014)],
    [0.003, 0.7, rumble(seed, 0.2, 120)],
    [0.01, 0.55, burst(seed + 1, 0.11, 80, 620, 0.01)],
    [0.2, 0.42, burst(seed + 2, 0.17, 35, 380, 0.07)],
    [0.46, 0.3, burst(seed + 3, 0.17, 32, 280, 0.09)],
  ]);
  return press(echoes(blast, WALLS), 1.8);
}

/** Fuel that catches fire in the open: more wind than blow. */
function hollow(seed) {
  const blast = mix(1.35, [
    [0, 0.7, burst(seed, 0.03, 200, 2000, 0.01)],
    [0.012, 1.3, thump(52, 92, 0.07, 0.07, 0.02)],
    [0.015, 0.6, rumble(seed + 1, 0.16, 120)],
    [0.015, 1.1, fire(seed + 2, 1.25, 110, 3000)],
  ]);
  return press(echoes(blast, WALLS.slice(0, 3)), 1.8);
}

/** High above the ground: dry, and answered from all sides. */
function airburst(seed) {
  const answers = [0.09, 0.17, 0.28, 0.41].map((at, i) => [
    at,
    0.6 - 0.12 * i,
    burst(seed + 4 + i, 0.04, 70, 1900 - 400 * i, 0.01),
  ]);
  const blast = mix(1.1, [[0, 1.2, blow(seed, 0.0026)], [0.002, 0.5, rumble(seed + 2, 0.11)], ...answers]);
  return press(blast, 1.8);
}
