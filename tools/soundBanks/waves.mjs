// What the clips are made of: noise, tones, filters. All sounds are arrays of samples at `RATE`; times are seconds.

export const RATE = 32_000;
const TURN = 2 * Math.PI;

/** From 0 on, below 1; the same numbers for the same seed. */
export function random(seed) {
  let state = Math.imul(seed + 1, 0x9e3779b1);
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A sound as a function of its time. */
export function draw(seconds, at) {
  const samples = new Float32Array(Math.round(seconds * RATE));
  for (let i = 0; i < samples.length; i++) samples[i] = at(i / RATE);
  return samples;
}

/** The same sound with a level that changes with its time. */
export function shape(samples, level) {
  const shaped = new Float32Array(samples.length);
  for (let i = 0; i < samples.length; i++) shaped[i] = samples[i] * level(i / RATE);
  return shaped;
}

/** Layers of `[start, gain, samples]` in one clip. */
export function mix(seconds, layers) {
  const clip = new Float32Array(Math.round(seconds * RATE));
  for (const [start, gain, samples] of layers) {
    const from = Math.round(start * RATE);
    const end = Math.min(clip.length, from + samples.length);
    for (let i = from; i < end; i++) clip[i] += gain * samples[i - from];
  }
  return clip;
}

/** Even noise between two frequencies, with a level (RMS) of 1. */
export function noise(seed, seconds, low, high) {
  const next = random(seed);
  const band = lowpass(
    highpass(
      draw(seconds, () => 2 * next() - 1),
      low,
    ),
    high,
  );
  const level = rms(band);
  return shape(band, () => 1 / level);
}

/** Loud after `attack`, then `decay` seconds to a third, and so on. */
function hit(decay, attack = 0.0004) {
  return (t) => (t < attack ? t / attack : Math.exp((attack - t) / decay));
}

/** Noise that dies away. */
export function burst(seed, decay, low, high, attack = 0.0004) {
  return shape(noise(seed, 7 * decay + attack, low, high), hit(decay, attack));
}

/** The pressure of an explosion: a jump, and then a longer, weaker pull. `width` sets how deep it is. */
export function pressure(width) {
  const wave = draw(12 * width, (t) => (1 - t / width) * Math.exp((-0.9 * t) / width));
  // Air needs a moment to jump; without it the clip would click.
  return lowpass(wave, Math.min(12_000, 22 / width));
}

/** A tone that glides from one pitch to another while it dies away. Short ones are blows, not notes. */
export function thump(from, to, glide, decay, attack = 0.001) {
  const level = hit(decay, attack);
  let turns = 0;
  return draw(7 * decay, (t) => {
    turns += (to + (from - to) * Math.exp(-t / glide)) / RATE;
    return Math.sin(TURN * turns) * level(t);
  });
}

/** Struck metal swings in many ways at once, so close and so little in tune that it clanks and never sings. */
export function plate(seed, lowest, decay, ways) {
  const next = random(seed);
  const sound = new Float32Array(Math.round(6 * decay * RATE));
  for (let way = 0; way < ways; way++) {
    const hz = lowest * (1 + 0.4 * way ** 1.15 * (0.8 + 0.4 * next()));
    const gain = (0.3 + 0.7 * next()) / (1 + 0.06 * way);
    const length = (decay * (0.5 + 0.5 * next())) / (1 + 0.1 * way);
    if (hz < 0.45 * RATE) swing(sound, hz, length, gain);
  }
  return sound;
}

/** Tones that were struck at once: `[Hz, decay, gain]`. */
export function ring(tones) {
  const sound = new Float32Array(Math.round(6 * Math.max(...tones.map(([, decay]) => decay)) * RATE));
  for (const [hz, decay, gain] of tones) swing(sound, hz, decay, gain);
  return sound;
}

/** Each swing follows from the two before it. */
function swing(sound, hz, decay, gain) {
  const kept = Math.exp(-1 / (decay * RATE));
  const angle = (TURN * hz) / RATE;
  const turn = 2 * kept * Math.cos(angle);
  let last = 0;
  let now = gain * Math.sin(angle);
  for (let i = 0; i < sound.length; i++) {
    sound[i] += last;
    const next = turn * now - kept * kept * last;
    last = now;
    now = next;
  }
}

/** Many small sounds: dirt that falls, splinters, drops. `when` turns chance into a part of the time. */
export function grains(seed, seconds, count, when, make) {
  const next = random(seed);
  const layers = [];
  for (let i = 0; i < count; i++) {
    layers.push([when(next()) * seconds, 0.3 + 0.7 * next(), make(next, seed + i)]);
  }
  return mix(seconds, layers);
}

/** What the classroom gives back: `[delay, gain, Hz that this wall lets return]`. */
export function echoes(samples, walls) {
  const last = Math.max(...walls.map(([delay]) => delay));
  const returned = walls.map(([delay, gain, high]) => [delay, gain, lowpass(samples, high)]);
  return mix(samples.length / RATE + last, [[0, 1, samples], ...returned]);
}

/** Loud parts grow dense instead of louder. */
export function press(samples, drive) {
  const most = peak(samples);
  const full = Math.tanh(drive);
  const pressed = new Float32Array(samples.length);
  for (let i = 0; i < samples.length; i++) pressed[i] = Math.tanh((drive * samples[i]) / most) / full;
  return pressed;
}

/** The end blended into the beginning, so that the sound can go round and round. */
export function looped(samples, blend) {
  const fade = Math.round(blend * RATE);
  const loop = samples.slice(0, samples.length - fade);
  for (let i = 0; i < fade; i++) {
    const angle = ((i / fade) * Math.PI) / 2;
    loop[i] = samples[i] * Math.sin(angle) + samples[loop.length + i] * Math.cos(angle);
  }
  return loop;
}

/** Layers that may sound beyond the end: there the loop has begun again. */
export function ringMix(seconds, layers) {
  const loop = new Float32Array(Math.round(seconds * RATE));
  for (const [start, gain, samples] of layers) {
    const from = Math.round(start * RATE);
    for (let i = 0; i < samples.length; i++) loop[(from + i) % loop.length] += gain * samples[i];
  }
  return loop;
}

export function rms(samples) {
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  return Math.sqrt(sum / samples.length);
}

function peak(samples) {
  let most = 0;
  for (const sample of samples) most = Math.max(most, Math.abs(sample));
  return most;
}

export function lowpass(samples, hz) {
  return filter(samples, () => hz, 'low');
}

export function highpass(samples, hz) {
  return filter(samples, () => hz, 'high');
}

/** `hz` may change with the time. A band sings when its damping is small. */
export function filter(samples, hz, type, damping = Math.SQRT2) {
  const filtered = new Float32Array(samples.length);
  let first = 0;
  let second = 0;
  let g = 0;
  let scale = 0;
  for (let i = 0; i < samples.length; i++) {
    if (i % 64 === 0) {
      g = Math.tan((Math.PI * Math.min(hz(i / RATE), 0.49 * RATE)) / RATE);
      scale = 1 / (1 + g * (g + damping));
    }
    const high = (samples[i] - (damping + g) * first - second) * scale;
    const band = g * high + first;
    const low = g * band + second;
    first = g * high + band;
    second = g * band + low;
    filtered[i] = type === 'low' ? low : type === 'high' ? high : damping * band;
  }
  return filtered;
}
