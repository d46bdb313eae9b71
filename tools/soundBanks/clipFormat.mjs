import { highpass, RATE, rms } from './waves.mjs';

// The mix of the game assumes clips that sound equally loud. Ears judge by the loudest moment and care little for the
// deepest tones; the level of the whole clip stays within narrow bounds all the same.
const LOUDNESS = 0.105;
const MOMENT = 0.2;
const HEARD_FROM = 160;
const LEVELS = [0.052, 0.098];
const PEAK = 0.7;

/** A clip ends where it has become so quiet, in parts of its loudest moment. */
const GONE = 0.009;
const STEP = 0.01;
const LAST_FADE = 0.05;

/** A clip as the game reads it: its rate, and 16-bit samples in base64. */
export function toClip(samples, { rate, loops = false }) {
  const clip = resample(atLevel(loops ? samples : trimmed(highpass(samples, 22))), rate, loops);
  const bytes = Buffer.alloc(2 * clip.length);
  for (let i = 0; i < clip.length; i++) bytes.writeInt16LE(Math.round(32_767 * clip[i]), 2 * i);
  return { rate, pcm: bytes.toString('base64') };
}

function trimmed(samples) {
  const moments = loudness(samples, STEP);
  const quiet = GONE * Math.max(...moments);
  const last = moments.findLastIndex((moment) => moment > quiet) + 1;
  const kept = samples.slice(0, Math.round(last * STEP * RATE));
  const fade = LAST_FADE * RATE;
  return kept.map((sample, i) => sample * Math.min(1, (kept.length - 1 - i) / fade));
}

function atLevel(samples) {
  const heard = Math.max(...loudness(highpass(samples, HEARD_FROM), Math.min(MOMENT, samples.length / RATE)));
  const [least, most] = LEVELS;
  const wanted = Math.max(least, Math.min(most, (rms(samples) * LOUDNESS) / heard));
  const clip = samples.slice();
  // Rounding off the highest peaks costs a little level, which the next round gives back.
  for (let round = 0; round < 5; round++) {
    const gain = wanted / rms(clip);
    for (let i = 0; i < clip.length; i++) clip[i] = roundOff(gain * clip[i]);
  }
  return clip;
}

function roundOff(sample) {
  const knee = 0.6 * PEAK;
  const over = Math.abs(sample) - knee;
  return over <= 0 ? sample : Math.sign(sample) * (knee + (PEAK - knee) * Math.tanh(over / (PEAK - knee)));
}

/** The levels of the moments that begin every `STEP`. */
function loudness(samples, seconds) {
  const sums = new Float64Array(samples.length + 1);
  for (let i = 0; i < samples.length; i++) sums[i + 1] = sums[i] + samples[i] * samples[i];
  const length = Math.floor(seconds * RATE);
  const moments = [];
  for (let from = 0; from + length <= samples.length; from += STEP * RATE) {
    moments.push(Math.sqrt((sums[from + length] - sums[from]) / length));
  }
  return moments;
}

/** Samples on either side from which a value at another rate is computed. */
const REACH = 12;
const STEPS = 256;

/** Keeps what the new rate can hold. A loop is read round and round, so that its seam stays smooth. */
function resample(samples, rate, loops) {
  const clip = new Float32Array(Math.round((samples.length * rate) / RATE));
  const step = samples.length / clip.length;
  const kept = Math.min(1, 0.95 / step);
  const weights = sincTable(kept);
  const reach = Math.ceil(REACH / kept);
  const { length } = samples;
  for (let i = 0; i < clip.length; i++) {
    const at = i * step;
    const middle = Math.floor(at);
    let sum = 0;
    for (let j = middle - reach + 1; j <= middle + reach; j++) {
      if (!loops && (j < 0 || j >= length)) continue;
      sum += samples[(j + length) % length] * weights[Math.round(Math.abs(at - j) * kept * STEPS)];
    }
    clip[i] = sum;
  }
  return clip;
}

function sincTable(kept) {
  const weights = new Float32Array((REACH + 2) * STEPS);
  for (let i = 0; i < REACH * STEPS; i++) {
    const angle = (Math.PI * i) / STEPS;
    weights[i] = kept * (i === 0 ? 1 : Math.sin(angle) / angle) * (0.5 + 0.5 * Math.cos(angle / REACH));
  }
  return weights;
}
