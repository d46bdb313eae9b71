import { draw, filter, looped, lowpass, mix, noise, press, RATE, random, shape } from './waves.mjs';

const TURN = 2 * Math.PI;

/** Seconds that a jet is heard, and when it passes over the middle of the map. */
const FLIGHT = 11;
const PASSES = 4;
/** It climbs away from here on. */
const CLIMBS = 7;

/**
 * A jet as one hears it from below: its compressor whines ahead of it, its fire roars behind it, the pitch falls as it
 * passes, far air swallows the high tones, and the ground throws everything back a moment later.
 */
function flyover(seed, { speed, closeness, whine, roar, crackle }) {
  const way = (t) => (t - PASSES) / closeness;
  const away = curve((t) => Math.hypot(1, way(t)));
  /** 1 while it comes straight on, −1 when it is leaving. */
  const facing = curve((t) => -way(t) / away(t));
  const climb = (t) => Math.max(0, (t - CLIMBS) / (FLIGHT - CLIMBS));
  const leaving = curve((t) => Math.min(1, t / 0.25) * (1 - climb(t)) ** 0.8);
  const behind = curve((t) => 0.22 + Math.exp(-(((facing(t) + 0.45) / 0.55) ** 2)));
  const before = curve((t) => ((0.08 + ((1 + facing(t)) / 2) ** 1.6) * leaving(t)) / away(t) ** 0.9);

  const fire = shape(
    noise(seed, FLIGHT, roar.low, 7500),
    curve((t) => (behind(t) / away(t) ** 0.75) * leaving(t)),
  );
  const heard = filter(fire, (t) => roar.dark + roar.bright / away(t) ** 1.2, 'low');
  let turns = 0;
  const blades = draw(FLIGHT, (t) => {
    turns += whine.hz / (1 - speed * facing(t)) / RATE;
    let tone = 0;
    for (const [ratio, gain] of whine.partials) tone += gain * Math.sin(TURN * ratio * turns);
    return tone * before(t);
  });
  const torn = crackles(
    seed + 2,
    curve((t) => (behind(t) / away(t)) * leaving(t)),
  );
  const flight = mix(FLIGHT, [
    [0, 1, heard],
    [0, whine.gain, blades],
    [0, crackle, torn],
  ]);
  return press(
    groundEcho(flight, (t) => 0.0085 / away(t)),
    1.7,
  );
}

/** A level that changes slowly is computed a few hundred times a second, and read in between. */
function curve(level) {
  const perSecond = 250;
  const last = FLIGHT * perSecond;
  const points = Float64Array.from({ length: last + 1 }, (_, i) => level(i / perSecond));
  return (t) => {
    const at = t * perSecond;
    const before = Math.min(last - 1, Math.floor(at));
    return points[before] + (at - before) * (points[before + 1] - points[before]);
  };
}

/** Hot exhaust tears the air in single, steep blows. */
function crackles(seed, level) {
  const next = random(seed);
  let blow = 0;
  return lowpass(
    draw(FLIGHT, (t) => {
      if (next() < 0.006) blow = 2 + 5 * next() ** 3;
      blow *= 0.93;
      return blow * level(t);
    }),
    3800,
  );
}

/** The ground answers later the higher the jet stands above: its colour slides down and up again. */
function groundEcho(samples, delay) {
  return draw(samples.length / RATE, (t) => {
    const at = Math.max(0, t - delay(t)) * RATE;
    const before = Math.floor(at);
    const share = at - before;
    return (
      samples[Math.round(t * RATE)] + 0.62 * (samples[before] * (1 - share) + samples[before + 1] * share)
    );
  });
}

/** Turbojets: dark, rough, with a scream ahead of them. */
export function jet1970(seed) {
  return flyover(seed, {
    speed: 0.62,
    closeness: 1.1,
    whine: {
      hz: 1150,
      gain: 0.3,
      partials: [
        [1, 1],
        [1.013, 0.7],
        [2.02, 0.35],
      ],
    },
    roar: { low: 45, dark: 220, bright: 3600 },
    crackle: 0.55,
  });
}

/** Smooth and fast: a thin chord, air like torn silk, and little below. */
export function jet2030(seed) {
  return flyover(seed, {
    speed: 0.78,
    closeness: 0.8,
    whine: {
      hz: 620,
      gain: 0.42,
      partials: [
        [1, 0.6],
        [1.5, 0.8],
        [2.24, 0.9],
        [3.38, 0.5],
      ],
    },
    roar: { low: 190, dark: 420, bright: 6800 },
    crackle: 0.06,
  });
}

/** A rocket on its way: rough fire with a whistle in it. */
export function rocketFlyby(seed) {
  const seconds = 1.3;
  const fire = noise(seed, seconds, 130, 1500);
  const flicker = noise(seed + 1, seconds, 6, 30);
  const rough = fire.map((sample, i) => sample * (1 + 0.3 * flicker[i]));
  const whistle = filter(noise(seed + 2, seconds, 300, 3000), () => 930, 'band', 0.05);
  return looped(
    mix(seconds, [
      [0, 1, rough],
      [0, 2.2, whistle],
    ]),
    0.25,
  );
}

/** Its grandchild flies on a turbine. */
export function rocketJet2030(seed) {
  const seconds = 1;
  const air = looped(noise(seed, seconds + 0.2, 1400, 7000), 0.2);
  const turbine = draw(seconds, (t) => {
    const beat = 1 + 0.2 * Math.sin(TURN * 11 * t);
    return (
      beat *
      (Math.sin(TURN * 540 * t) + 0.8 * Math.sin(TURN * 1087 * t) + 0.5 * Math.sin(TURN * 2161 * t + 1))
    );
  });
  return mix(seconds, [
    [0, 0.6, air],
    [0, 0.55, turbine],
  ]);
}
