import {
  burst,
  draw,
  filter,
  grains,
  mix,
  noise,
  plate,
  press,
  RATE,
  ring,
  ringMix,
  shape,
  thump,
} from './waves.mjs';

const TURN = 2 * Math.PI;

// What one hears only beside somebody: weapons that are worked, things that fall, bodies and machines that move.

/** Two steel parts meet. */
function clack(seed, hz, decay, weight = 0.4) {
  return mix(0.2, [
    [0, 0.24, burst(seed, 0.25 * decay + 0.001, 1400, 9000)],
    [0, 0.8, plate(seed, hz, decay, 13)],
    [0, weight, thump(0.28 * hz, 0.16 * hz, 0.01, decay)],
  ]);
}

/** Steel slides on steel. */
function slide(seed, seconds, from, to) {
  const scrape = shape(noise(seed, seconds, 700, 8000), (t) => Math.sin((Math.PI * t) / seconds) ** 0.7);
  return filter(scrape, (t) => from + ((to - from) * t) / seconds, 'band', 0.6);
}

/** Something falls and jumps: every jump is shorter and softer. */
function bounces(first, sound) {
  const layers = [];
  for (let at = 0, pause = first, gain = 1; gain > 0.08; at += pause, pause *= 0.66, gain *= 0.6) {
    layers.push([at, gain, sound(layers.length)]);
  }
  return layers;
}

/** A magazine out, a new one in, and the bolt. */
export function reload(seed) {
  return mix(0.62, [
    [0, 0.5, clack(seed, 1150, 0.008)],
    [0.03, 0.16, slide(seed + 1, 0.12, 2600, 1500)],
    [0.23, 1, clack(seed + 2, 620, 0.014, 0.9)],
    [0.37, 0.22, slide(seed + 3, 0.06, 1800, 3600)],
    [0.43, 0.9, clack(seed + 4, 1480, 0.011)],
    [0.475, 0.7, clack(seed + 5, 1080, 0.012, 0.7)],
  ]);
}

/** The loader of a turret gun: a motor, a chain, and a heavy lock. */
export function labReload(seed) {
  let phase = 0;
  const motor = draw(0.6, (t) => {
    phase += (150 + 130 * Math.min(1, t / 0.2) - 60 * Math.max(0, t - 0.45)) / RATE;
    const tone =
      Math.sin(TURN * phase) + 0.6 * Math.sin(TURN * 2 * phase) + 0.45 * Math.sin(TURN * 5 * phase);
    return tone * Math.min(1, t / 0.04) * Math.min(1, (0.6 - t) / 0.05);
  });
  const chain = Array.from({ length: 7 }, (_, i) => [
    0.07 + 0.07 * i,
    0.32,
    clack(seed + i, 1650 + 90 * (i % 2), 0.006, 0.2),
  ]);
  return press(
    mix(0.82, [
      [0, 0.13, motor],
      ...chain,
      [0.6, 1.3, clack(seed + 9, 330, 0.045, 1.2)],
      [0.6, 0.5, burst(seed + 10, 0.03, 300, 2500)],
    ]),
    1.4,
  );
}

/** The bolt of a rifle runs back and forth. */
export function detailAction(seed) {
  return mix(0.2, [
    [0, 0.8, clack(seed, 1850, 0.006)],
    [0.006, 0.3, slide(seed + 1, 0.035, 3200, 5200)],
    [0.048, 1, clack(seed + 2, 1320, 0.009)],
    [
      0.05,
      0.14,
      ring([
        [5400, 0.02, 1],
        [6150, 0.016, 0.8],
      ]),
    ],
  ]);
}

/** A gun slides back on its cradle, breathes out and comes forward. */
export function detailHeavyAction(seed) {
  const oil = shape(noise(seed + 2, 0.3, 1500, 7000), (t) => Math.min(1, t / 0.05) * (1 - t / 0.3));
  return press(
    mix(0.62, [
      [0, 1, thump(92, 58, 0.02, 0.05)],
      [0, 0.8, clack(seed, 245, 0.04, 0.8)],
      [0.05, 0.2, oil],
      [0.06, 0.3, slide(seed + 1, 0.26, 420, 900)],
      [0.34, 1, clack(seed + 3, 388, 0.035, 1)],
    ]),
    1.6,
  );
}

export function detailBolt(seed) {
  return mix(0.17, [
    [0, 0.5, clack(seed, 2950, 0.005, 0.15)],
    [0.075, 1, clack(seed + 1, 2350, 0.007, 0.25)],
  ]);
}

/** Brass on stones. */
export function detailCasing(seed) {
  const brass = (i) =>
    mix(0.2, [
      [
        0,
        1,
        ring([
          [3450 + 70 * i, 0.024, 1],
          [4870, 0.02, 0.7],
          [5230 + 50 * i, 0.02, 0.8],
          [6900, 0.012, 0.6],
        ]),
      ],
      [0, 0.12, burst(seed + i, 0.0015, 2500, 9000)],
    ]);
  return mix(0.42, bounces(0.13, brass));
}

/** The case of a shell is a cracked bell. */
export function detailHeavyCasing(seed) {
  const bell = (i) =>
    mix(0.4, [
      [0, 1, plate(seed, 640 + 8 * i, 0.075, 18)],
      [0, 0.14, burst(seed + i, 0.004, 900, 7000)],
      [0, 0.3, thump(210, 130, 0.01, 0.016)],
    ]);
  return press(mix(0.62, bounces(0.18, bell)), 1.3);
}

/** A charge is pressed on, its lever is turned, and it answers. */
export function detailPlant(seed) {
  const answer = (t) => Math.min(1, t / 0.004) * Math.min(1, (0.075 - t) / 0.01);
  const tone = shape(
    draw(0.075, (t) => Math.sin(TURN * 1975 * t)),
    answer,
  );
  return mix(0.72, [
    [0, 0.9, thump(150, 88, 0.02, 0.04, 0.004)],
    [0, 0.35, burst(seed, 0.03, 400, 3000, 0.008)],
    ...[0.2, 0.245, 0.29, 0.335].map((at, i) => [at, 0.42, clack(seed + 1 + i, 2100, 0.004, 0.1)]),
    [0.5, 0.26, tone],
    [0.61, 0.26, tone],
  ]);
}

/** A latch opens, and something falls away through the air. */
export function detailRelease(seed) {
  let phase = 0;
  const fall = draw(0.5, (t) => {
    phase += (1650 - 1500 * t) / RATE;
    return Math.sin(TURN * phase) * Math.min(1, t / 0.08) * (1 - t / 0.5) ** 1.4;
  });
  const air = shape(noise(seed + 3, 0.5, 500, 5000), (t) => Math.min(1, t / 0.06) * (1 - t / 0.5) ** 2);
  return mix(0.56, [
    [0, 1, clack(seed, 870, 0.014, 0.6)],
    [0.035, 0.4, clack(seed + 1, 1740, 0.006, 0.2)],
    [0.05, 0.3, fall],
    [0.05, 0.16, air],
  ]);
}

// From here on: sounds that go round and round. Whatever sings in them finishes whole swings.

/** The joints of a machine: small motors under load, and the teeth of their gears. */
export function detailMotor(seed) {
  const seconds = 1;
  const joints = draw(seconds, (t) => {
    const load = TURN * 415 * t + 2.2 * Math.sin(TURN * 3 * t);
    const step = 0.6 + 0.4 * Math.sin(TURN * 3 * t);
    return step * (Math.sin(load) + 0.55 * Math.sin(3 * load) + 0.4 * Math.sin(7 * load + 1));
  });
  const teeth = Array.from({ length: 24 }, (_, i) => [
    i / 24,
    0.3 + 0.12 * (i % 3),
    burst(seed + (i % 6), 0.006, 900, 6500),
  ]);
  return mix(seconds, [[0, 0.22, joints], ...teeth]);
}

/** Track links fall on their wheels, and one of them wants oil. */
export function detailTracks(seed) {
  const seconds = 1.2;
  const links = 13;
  const falling = Array.from({ length: links }, (_, i) => [
    (i * seconds) / links,
    0.7 + (0.3 * ((i * 5) % links)) / links,
    mix(0.2, [
      [0, 0.7, thump(120, 70, 0.015, 0.028)],
      [0, 0.6, plate(seed + i, 520, 0.014, 16)],
      [0, 0.22, burst(seed + i, 0.012, 400, 5000)],
    ]),
  ]);
  const dry = filter(noise(seed + 50, 2 * seconds, 800, 6000), () => 1720, 'band', 0.02).slice(
    -seconds * RATE,
  );
  const squeal = shape(dry, (t) => Math.max(0, Math.sin((TURN * t) / seconds)) ** 3);
  return press(ringMix(seconds, [...falling, [0, 1, squeal]]), 1.5);
}

/** Blades chop the air, with a thin motor above. */
export function detailRotor(seed) {
  const seconds = 1;
  const blades = 17;
  const chops = Array.from({ length: blades }, (_, i) => [
    i / blades,
    i % 2 ? 0.85 : 1,
    mix(0.12, [
      [0, 0.8, thump(110, 62, 0.01, 0.014, 0.006)],
      [0, 0.4, burst(seed + i, 0.012, 200, 2200, 0.006)],
    ]),
  ]);
  const motor = draw(
    seconds,
    (t) => Math.sin(TURN * 408 * t) + 0.7 * Math.sin(TURN * 816 * t + 1) + 0.4 * Math.sin(TURN * 1641 * t),
  );
  return ringMix(seconds, [...chops, [0, 0.1, motor]]);
}

/** Boots on dry ground, and what hangs on a belt. */
export function detailSteps(seed) {
  const seconds = 1.9;
  const steps = [0.04, 0.52, 0.985, 1.47].map((at, i) => [
    at,
    i % 2 ? 0.85 : 1,
    mix(0.4, [
      [0, 1, thump(118 - 6 * (i % 2), 74, 0.015, 0.022, 0.003)],
      [0, 0.4, burst(seed + i, 0.018, 300, 2400, 0.003)],
      [
        0.03,
        0.5,
        grains(
          seed + 10 + i,
          0.13,
          16,
          (chance) => chance,
          (next, grain) => burst(grain, 0.003 + 0.003 * next(), 1400, 6500),
        ),
      ],
      [
        0.17,
        0.09,
        ring([
          [2900 + 310 * i, 0.014, 1],
          [4350, 0.01, 0.7],
        ]),
      ],
    ]),
  ]);
  return mix(seconds, steps);
}

/** In through the nose, out through the mouth. */
export function detailBreath(seed) {
  const seconds = 2.7;
  const breath = (from, length, rise) => (t) => {
    const part = (t - from) / length;
    return part <= 0 || part >= 1 ? 0 : Math.sin(Math.PI * part ** rise) ** 1.5;
  };
  const nose = shape(
    filter(noise(seed, seconds, 500, 5000), () => 2100, 'band', 0.7),
    breath(0.08, 1, 1.2),
  );
  const mouth = shape(
    filter(noise(seed + 1, seconds, 200, 4000), () => 820, 'band', 0.8),
    breath(1.25, 1.3, 0.7),
  );
  return mix(seconds, [
    [0, 0.9, nose],
    [0, 1, mouth],
  ]);
}
