import { seededRandom } from '../rules/seededRandom';

/** Sounds that are computed on the device: what stands in for a missing clip, the motor of a vehicle, the war drum. */

const TURN = 2 * Math.PI;
/** Samples per second of the motor and the drum. */
export const RATE = 24_000;

/** Seconds that the stand-in for a clip lasts. */
const STAND_INS = {
  rifle: 0.24,
  cannon: 1.1,
  rocket: 1.5,
  impact: 0.48,
  metal: 0.55,
  explosion: 1.8,
  demolition: 1.3,
};
export type StandIn = keyof typeof STAND_INS;
export const standIns = Object.keys(STAND_INS) as StandIn[];

export function make(kind: StandIn, rate: number): Float32Array<ArrayBuffer> {
  const duration = STAND_INS[kind];
  const samples = new Float32Array(Math.ceil(rate * duration));
  const next = seededRandom(kind.length * 971);
  let low = 0;
  for (let i = 0; i < samples.length; i++) {
    const t = i / rate;
    const noise = next() * 2 - 1;
    low = 0.93 * low + 0.07 * noise;
    const decay = Math.exp(-t / (0.23 * duration));
    const snap = noise * Math.exp(-90 * t);
    const sub = Math.sin(TURN * (75 * t - 18 * t * t)) * decay;
    let value = 1.4 * low * decay + 0.32 * sub + 0.5 * snap;
    if (kind === 'rifle') value = 0.7 * snap + 0.2 * noise * Math.exp(-32 * t);
    if (kind === 'metal') value = (Math.sin(4900 * t) + Math.sin(7120 * t)) * 0.14 * decay + 0.25 * snap;
    if (kind === 'rocket') {
      const ignition = Math.sin((Math.min(1, t / 0.08) * Math.PI) / 2);
      value = 0.17 * noise * ignition * Math.exp(-2 * t) + 0.2 * sub;
    }
    if (t > 0.07) value += 0.2 * low * Math.exp(-4 * (t - 0.07));
    samples[i] = Math.tanh(value) * Math.min(1, 2000 * t);
  }
  return samples;
}

/** Every part of it swings in whole cycles within its three seconds, so that it joins without a seam. */
export function makeEngineLoop(): Float32Array<ArrayBuffer> {
  const seconds = 3;
  const samples = new Float32Array(seconds * RATE);
  for (let i = 0; i < samples.length; i++) {
    const t = i / RATE;
    const phase = TURN * 38 * t + 0.07 * Math.sin((TURN * t * 2) / seconds);
    const firing = Math.sin(phase) + 0.36 * Math.sin(2 * phase + 0.4) + 0.16 * Math.sin(4 * phase + 0.8);
    const intake = 0.13 * Math.sin(TURN * 83 * t) + 0.07 * Math.sin(TURN * 157 * t + 1.2);
    samples[i] = (firing * (0.72 + 0.04 * Math.sin((TURN * t) / seconds)) + intake) * 0.28;
  }
  return samples;
}

/** The walls that answer the drum: seconds after the stroke, and how loud. */
const ECHOES = [
  [0.041, 0.29],
  [0.073, -0.21],
  [0.119, 0.24],
  [0.193, 0.18],
  [0.307, -0.13],
  [0.461, 0.11],
  [0.659, 0.07],
];

export function makeWarDrum(): Float32Array<ArrayBuffer> {
  const stroke = drumStroke();
  const samples = new Float32Array(2 * RATE);
  samples.set(stroke);
  for (const [delay, gain] of ECHOES) {
    const from = Math.round(RATE * delay);
    for (let i = 0; i < stroke.length; i++) samples[from + i] += gain * stroke[i];
  }
  return samples;
}

function drumStroke(): Float32Array {
  const samples = new Float32Array(RATE);
  const next = seededRandom(371);
  let noise = 0;
  for (let i = 0; i < samples.length; i++) {
    const t = i / RATE;
    noise += 0.28 * (2 * next() - 1 - noise);
    const phase = TURN * (52 * t + 1.4 * (1 - Math.exp(-18 * t)));
    const skin =
      0.56 * Math.sin(phase) * Math.exp(-5.7 * t) +
      0.18 * Math.sin(1.52 * phase) * Math.exp(-8 * t) +
      0.12 * Math.sin(2.36 * phase) * Math.exp(-13 * t);
    const stick = 0.5 * noise * Math.exp(-52 * t);
    samples[i] = Math.min(1, 500 * t) * (skin + stick) * Math.min(1, 10 * (1 - t));
  }
  return samples;
}
