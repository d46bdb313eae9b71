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
  ringMix,
  shape,
  thump,
} from './waves.mjs';

const TURN = 2 * Math.PI;

// A shot is a jump of pressure, a crack above it and a body of moved air below. Then the classroom answers.
const NEAR_WALLS = [
  [0.007, 0.3, 6000],
  [0.013, 0.26, 4600],
  [0.022, 0.22, 3400],
  [0.037, 0.15, 2400],
  [0.055, 0.1, 1700],
];
const FAR_WALLS = [
  [0.017, 0.3, 3600],
  [0.031, 0.28, 2600],
  [0.049, 0.24, 1900],
  [0.079, 0.2, 1300],
  [0.127, 0.14, 800],
];

/** The last of it: far walls, heard all at once. */
function rolling(seed, deep, dark) {
  return mix(6 * deep, [
    [0, 1, burst(seed, deep, 45, 220, 0.03)],
    [0, 0.7, burst(seed + 1, 0.62 * deep, 220, dark, 0.02)],
  ]);
}

export function rifle(seed) {
  const shot = mix(0.4, [
    [0, 1.5, pressure(0.0004)],
    [0, 0.34, burst(seed, 0.0035, 2400, 15_000)],
    [0.0005, 0.2, burst(seed + 1, 0.012, 500, 4200)],
    [0.0005, 0.14, burst(seed + 2, 0.014, 200, 520)],
    [0.009, 0.07, plate(seed + 3, 2300, 0.008, 8)],
    [0.006, 0.07, burst(seed + 4, 0.075, 300, 3800, 0.01)],
  ]);
  return press(echoes(shot, NEAR_WALLS), 1.5);
}

/** Heavier rounds, and a belt that rattles through the lock. */
export function heavyGun(seed) {
  const shot = mix(0.42, [
    [0, 1.2, pressure(0.0012)],
    [0, 0.26, burst(seed, 0.005, 1500, 11_000)],
    [0.0005, 0.34, burst(seed + 1, 0.022, 220, 1500)],
    [0.0005, 0.4, burst(seed + 2, 0.026, 70, 240)],
    [0.0005, 0.5, thump(210, 90, 0.012, 0.018)],
    [0.042, 0.5, plate(seed + 3, 1150, 0.012, 14)],
    [0.01, 0.09, burst(seed + 4, 0.085, 150, 1800, 0.012)],
  ]);
  return press(echoes(shot, NEAR_WALLS), 1.8);
}

/** Five rounds from inside a hull, whose plates hum along. */
export function vehicleGun(seed) {
  const rounds = [0, 1, 2, 3, 4].map((round) => [
    0.057 * round,
    1 - 0.08 * round,
    mix(0.2, [
      [0, 0.8, pressure(0.0009)],
      [0, 0.24, burst(seed + round, 0.011, 350, 2600)],
      [0, 0.24, plate(seed + 9, 290, 0.026, 19)],
    ]),
  ]);
  return press(echoes(mix(0.42, rounds), NEAR_WALLS), 1.6);
}

export function autocannon(seed) {
  const shot = mix(0.5, [
    [0, 1.2, pressure(0.0024)],
    [0, 0.3, burst(seed, 0.006, 1200, 10_000)],
    [0.001, 0.8, thump(190, 62, 0.016, 0.032)],
    [0.001, 0.42, burst(seed + 1, 0.035, 140, 1000)],
    [0.002, 0.34, burst(seed + 2, 0.05, 45, 160)],
    [0.003, 0.1, plate(seed + 3, 640, 0.035, 13)],
    // The gun runs forward again.
    [0.095, 0.26, plate(seed + 4, 880, 0.014, 13)],
    [0.095, 0.2, thump(150, 90, 0.01, 0.016)],
    [0.02, 0.1, rolling(seed + 5, 0.1, 1600)],
  ]);
  return press(echoes(shot, NEAR_WALLS), 1.9);
}

/** What all tank guns share. `width` is the size of the charge, `more` what makes one of them special. */
function gun(seed, { width, crack, body, weight, roll, drive, more = [] }) {
  const shot = mix(1.15, [
    [0, 2.6, pressure(width)],
    [0, crack, burst(seed, 0.007, 1300, 12_000)],
    [0.001, 1.3, thump(0.75 / width, 0.25 / width, 0.02, 0.045)],
    [0.001, body, burst(seed + 1, 0.045, 130, 1300)],
    [0.002, weight, burst(seed + 2, 0.13, 32, 120, 0.005)],
    [0.03, roll, rolling(seed + 3, 0.25, 1700)],
    ...more,
  ]);
  return press(echoes(shot, FAR_WALLS), drive);
}

export function cannon(seed) {
  return gun(seed, { width: 0.0045, crack: 0.7, body: 0.8, weight: 0.55, roll: 0.26, drive: 1.9 });
}

/** Each faction of 2030 has found its own way to throw a shell. */
export const factionCannons = {
  // Two charges, one right behind the other.
  china: (seed) =>
    gun(seed, {
      ...{ width: 0.0026, crack: 0.5, body: 0.2, weight: 0.08, roll: 0.09, drive: 1.8 },
      more: [
        [0.105, 2.6, pressure(0.0034)],
        [0.105, 0.9, burst(seed + 5, 0.008, 1100, 12_000)],
        [0.106, 0.8, burst(seed + 6, 0.05, 110, 900)],
        [0.106, 0.6, burst(seed + 7, 0.11, 35, 120, 0.004)],
      ],
    }),
  // Hard and dry, with a long barrel that rings.
  usa: (seed) =>
    gun(seed, {
      ...{ width: 0.0022, crack: 1.1, body: 0.35, weight: 0.25, roll: 0.03, drive: 1.7 },
      more: [[0.003, 0.5, plate(seed + 5, 930, 0.16, 19)]],
    }),
  // The biggest charge: dark, torn, and slow to fade.
  soviet: (seed) => {
    const torn = shape(burst(seed + 5, 0.2, 90, 620, 0.012), (t) => 1 + 0.95 * Math.sin(TURN * 21 * t));
    return gun(seed, {
      ...{ width: 0.0085, crack: 0.5, body: 0.8, weight: 0.6, roll: 0.15, drive: 2.4 },
      more: [[0.02, 0.75, torn]],
    });
  },
  // A drum of brass.
  india: (seed) =>
    gun(seed, {
      ...{ width: 0.0042, crack: 0.3, body: 0.25, weight: 0.2, roll: 0.05, drive: 1.7 },
      more: [
        [0.001, 1.9, thump(360, 152, 0.03, 0.08)],
        [0.004, 0.7, plate(seed + 5, 244, 0.17, 14)],
      ],
    }),
  // A rail under current: the arc dies with a crackle.
  europe: (seed) =>
    gun(seed, {
      ...{ width: 0.0019, crack: 0.8, body: 0.2, weight: 0.35, roll: 0.05, drive: 1.7 },
      more: [
        [0, 0.5, thump(3800, 300, 0.03, 0.06)],
        [
          0.01,
          0.6,
          grains(
            seed + 5,
            0.4,
            44,
            (chance) => chance ** 1.8,
            (next, grain) => burst(grain, 0.001 + 0.002 * next(), 2600, 12_000),
          ),
        ],
      ],
    }),
  // Open desert: one blow, and the dunes give it back three times.
  middle_east: (seed) =>
    gun(seed, {
      ...{ width: 0.0052, crack: 0.55, body: 0.55, weight: 0.35, roll: 0.03, drive: 1.8 },
      more: [0.17, 0.31, 0.45].map((delay, i) => [
        delay,
        0.8 - 0.2 * i,
        burst(seed + 6 + i, 0.03, 90, 1700 - 450 * i, 0.008),
      ]),
    }),
};

/** The shot, the hill behind the battery, and the shell on its way. */
export function artillery(seed) {
  const shot = mix(1.4, [
    [0, 3, pressure(0.0095)],
    [0, 0.5, burst(seed, 0.012, 700, 7000)],
    [0.002, 1.8, thump(96, 34, 0.04, 0.07)],
    [0.003, 0.7, burst(seed + 1, 0.16, 28, 100, 0.006)],
    [0.003, 0.7, burst(seed + 2, 0.045, 90, 700, 0.003)],
    [0.2, 0.42, burst(seed + 4, 0.13, 40, 360, 0.03)],
    [0.08, 0.9, departing(seed + 3, 1.2)],
  ]);
  return press(echoes(shot, FAR_WALLS.slice(0, 3)), 2);
}

/** The air behind a heavy shell. */
function departing(seed, seconds) {
  const air = shape(noise(seed, seconds, 80, 9000), (t) => Math.min(1, t / 0.04) * (1 - t / seconds) ** 1.6);
  return filter(air, (t) => 240 + 1900 * Math.exp((-3 * t) / seconds), 'band', 0.3);
}

/** Coils load with a rising hum, and let go. */
export function artillery2030(seed) {
  const loading = draw(0.17, (t) => {
    const hum = TURN * (210 * t + 3600 * t * t);
    return (Math.sin(hum) + 0.5 * Math.sin(2 * hum) + 0.3 * Math.sin(3 * hum)) * (t / 0.17) ** 2.5;
  });
  const shot = mix(1.35, [
    [0, 0.32, loading],
    [0.165, 1.8, pressure(0.0034)],
    [0.165, 0.75, burst(seed, 0.008, 1800, 13_000)],
    [0.166, 1, thump(260, 42, 0.02, 0.06)],
    [0.167, 0.85, burst(seed + 1, 0.17, 30, 110, 0.004)],
    [0.167, 0.4, burst(seed + 2, 0.06, 120, 1100)],
    [0.17, 0.3, plate(seed + 3, 366, 0.14, 18)],
    [0.19, 0.2, rolling(seed + 4, 0.2, 2000)],
  ]);
  return press(echoes(shot, FAR_WALLS), 2.1);
}

/** A gun in a concrete turret: shorter than a tank's, and its mount clatters. */
export function labCannon(seed) {
  const shot = mix(0.6, [
    [0, 1.4, pressure(0.003)],
    [0, 0.36, burst(seed, 0.006, 1500, 10_000)],
    [0.001, 0.4, burst(seed + 1, 0.035, 170, 1300)],
    [0.001, 0.4, burst(seed + 2, 0.05, 55, 170)],
    [0.002, 0.7, plate(seed + 3, 395, 0.07, 18)],
    [0.17, 1.2, plate(seed + 4, 205, 0.03, 19)],
    [0.02, 0.08, rolling(seed + 5, 0.08, 1900)],
  ]);
  return press(echoes(shot, NEAR_WALLS), 1.9);
}

/** One of the rounds that follow each other so closely that they become a tone. */
function quickRound(seed) {
  return mix(0.05, [
    [0, 1.2, pressure(0.0007)],
    [0, 0.3, burst(seed, 0.0045, 900, 9000)],
    [0, 0.3, burst(seed + 1, 0.006, 120, 700)],
  ]);
}

export function labCiws(seed) {
  const rounds = [0, 1, 2, 3].map((i) => [0.021 * i, 1 - 0.08 * i, quickRound(seed + 2 * i)]);
  return press(echoes(mix(0.3, [...rounds, [0.088, 0.12, plate(seed + 9, 860, 0.03, 14)]]), NEAR_WALLS), 1.5);
}

/** A gun of six barrels that fires on. */
export function ciws(seed) {
  const seconds = 0.8;
  const rounds = 52;
  const firing = Array.from({ length: rounds }, (_, i) => {
    const round = quickRound(seed + 2 * i);
    const at = (i * seconds) / rounds;
    const loudness = i % 6 ? 0.85 : 1.15;
    return [
      [at, loudness, round],
      ...NEAR_WALLS.map(([delay, gain]) => [at + delay, loudness * gain, round]),
    ];
  });
  const barrels = draw(seconds, (t) => Math.sin(TURN * 455 * t) + 0.6 * Math.sin(TURN * 1365 * t + 1));
  return press(ringMix(seconds, [...firing.flat(), [0, 0.07, barrels]]), 1.4);
}

/** A needle faster than sound: first its crack, then far walls, one after the other. */
export function machineSniper(seed) {
  const shot = mix(0.8, [
    [0, 1.8, pressure(0.00026)],
    [0, 0.45, burst(seed, 0.0028, 3500, 15_500)],
    [0.0005, 0.26, thump(4600, 700, 0.012, 0.02)],
    [0.001, 0.36, burst(seed + 1, 0.03, 70, 320)],
    [0.001, 0.2, burst(seed + 2, 0.03, 700, 5000)],
    ...[0.14, 0.25, 0.39].map((delay, i) => [
      delay,
      0.17 - 0.045 * i,
      burst(seed + 3 + i, 0.032, 350, 3600 - 900 * i, 0.007),
    ]),
  ]);
  return press(shot, 1.5);
}

/** Two blunt rounds from a barrel that hangs between legs. */
export function crawlerGun(seed) {
  const round = mix(0.25, [
    [0, 1.1, pressure(0.0016)],
    [0, 0.2, burst(seed, 0.008, 700, 5000)],
    [0, 0.4, plate(seed + 1, 470, 0.022, 13)],
    [0, 0.3, burst(seed + 2, 0.02, 90, 350)],
  ]);
  return press(
    echoes(
      mix(0.34, [
        [0, 1, round],
        [0.058, 0.85, round],
      ]),
      NEAR_WALLS,
    ),
    1.7,
  );
}

/** Compressed air pushes something soft out of a tube. */
export function stickyLaunch(seed) {
  return press(
    mix(0.34, [
      [0, 0.8, thump(150, 360, 0.03, 0.03, 0.004)],
      [0, 0.55, filter(burst(seed, 0.04, 150, 2500, 0.005), (t) => 300 + 3500 * t, 'band', 0.35)],
      [0, 0.2, burst(seed + 1, 0.006, 800, 5000)],
      [0.02, 0.2, burst(seed + 2, 0.06, 2600, 10_000, 0.02)],
    ]),
    1.3,
  );
}

/** A small motor catches fire and hurries off, whistling. */
export function microLaunch(seed) {
  const seconds = 0.65;
  const leaving = (t) => Math.min(1, t / 0.04) * (1 - t / seconds) ** 2;
  const air = filter(noise(seed, seconds, 500, 13_000), (t) => 1500 + 6000 * t, 'band', 0.8);
  const whistle = filter(
    noise(seed + 1, seconds, 500, 8000),
    (t) => 1700 + 2600 * (t / seconds) ** 0.7,
    'band',
    0.03,
  );
  return press(
    mix(seconds, [
      [0, 0.9, pressure(0.0014)],
      [0, 0.5, burst(seed + 2, 0.012, 300, 3500)],
      [0.008, 0.4, shape(air, leaving)],
      [0.008, 2.4, shape(whistle, leaving)],
    ]),
    1.3,
  );
}

/** Still on its rail: a blow, then fire that opens up and flies away. */
export function rocket(seed) {
  const seconds = 1.15;
  const flicker = noise(seed + 1, seconds, 12, 60);
  const fire = noise(seed, seconds, 60, 10_000).map((sample, i) => sample * (1 + 0.3 * flicker[i]));
  const burning = shape(
    fire,
    (t) => Math.min(1, t / 0.05) * Math.exp(-3 * Math.max(0, t - 0.16)) * (1 - t / seconds),
  );
  return press(
    mix(seconds, [
      [0, 1.2, pressure(0.005)],
      [0, 0.5, burst(seed + 2, 0.05, 60, 300)],
      [
        0.015,
        0.7,
        filter(burning, (t) => 500 + 5200 * Math.exp(-(((t - 0.17) / 0.14) ** 2)) + 500 * t, 'low'),
      ],
    ]),
    1.7,
  );
}
