/*
 * Holds every computed clip to two standards: evenly loud, and recognisable as its own kind. The
 * banks are made once, when the module loads, and gathered by kind in a map that both tests read.
 * The first test decodes the clips and measures them as they are; the second turns each into a
 * picture of levels by octave and moment and compares the pictures in pairs. Pictures are relative
 * to their own loudest level, so overall loudness plays no part in the second.
 */
import { expect, test } from 'vitest';
import type { SoundClip } from '../src/sound/clipBanks';
import { MIX } from '../src/sound/soundKinds';
import { soundBanks } from '../tools/soundBanks.mjs';

/** The game computes these two by itself. */
const COMPUTED = ['startCue', 'engine'];
/** dB between the pictures of two clips. */
const ALIKE = 3.9;
const FACTIONS = ['china', 'usa', 'soviet', 'india', 'europe', 'middle_east'];

const clips = new Map<string, SoundClip[]>();
let characters = 0;
for (const [, , bank] of soundBanks() as [string, string, Record<string, SoundClip[]> | SoundClip[]][]) {
  characters += JSON.stringify(bank).length;
  // A bank that is an array has no kinds, so it goes in under one name. In records, a kind that an
  // earlier bank also has is replaced: rifle ends up with the cinematic clips.
  if (Array.isArray(bank)) clips.set('shared blasts', bank);
  else for (const [kind, list] of Object.entries(bank)) clips.set(kind, list);
}

test('every kind of sound has clips of its own, all about equally loud, in a package that opens quickly', () => {
  const wanted = [...Object.keys(MIX), ...FACTIONS.map((faction) => `cannon2030_${faction}`)];
  // Equality asks for exactly these two, in the order of MIX: a further kind without clips fails,
  // and so does a clip for one of the two.
  expect(wanted.filter((kind) => !clips.has(kind))).toEqual(COMPUTED);
  expect(characters).toBeLessThan(3_200_000);
  const odd = [...clips].filter(([, list]) =>
    list.map(samplesOf).some((samples) => {
      const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
      const level = Math.sqrt(power(samples));
      // The level is the root mean square, so 0.05 to 0.1 leaves the clips at most 6 dB apart.
      return level < 0.05 || level > 0.1 || peak < 0.3 || peak > 0.8;
    }),
  );
  expect(odd.map(([kind]) => kind)).toEqual([]);
});

test('clips of one kind sound alike, those of two kinds never', () => {
  const pictures = [...clips]
    .filter(([kind]) => kind !== 'shared blasts')
    .flatMap(([kind, list]) => list.map((clip) => ({ kind, levels: pictureOf(samplesOf(clip), clip.rate) })));
  // Each clip meets only those before it, so no pair comes twice and none is compared with itself.
  const pairs = pictures.flatMap((one, i) =>
    pictures.slice(0, i).map((other) => ({
      kinds: [one.kind, other.kind],
      alike: distance(one.levels, other.levels) < ALIKE,
    })),
  );
  // A pair is listed if it is alike across two kinds, or unlike within one.
  expect(pairs.filter(({ kinds: [one, other], alike }) => alike !== (one === other))).toEqual([]);
});

function samplesOf({ pcm }: SoundClip): Float32Array {
  const bytes = Buffer.from(pcm, 'base64');
  return Float32Array.from({ length: bytes.length / 2 }, (_, i) => bytes.readInt16LE(2 * i) / 32_768);
}

function power(samples: Float32Array): number {
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  // A clip may end before a moment begins; its empty slice then has power 0 instead of NaN.
  return sum / Math.max(1, samples.length);
}

const OCTAVES = [6400, 3200, 1600, 800, 400, 200, 100];
const MOMENTS = [0, 0.03, 0.08, 0.16, 0.3, 0.5, 0.8, 1.2];

/** The level of each octave in each moment, in dB below the loudest. */
function pictureOf(samples: Float32Array, rate: number): number[] {
  const levels: number[] = [];
  let below = samples;
  // Each round takes what lies above hz out of the signal and hands the rest down. The closing 0
  // has nothing to hand on, so its band is everything left below 100 Hz: eight bands by seven
  // moments make 56 levels.
  for (const hz of [...OCTAVES, 0]) {
    const rest = hz > 0 ? lowpass(lowpass(below, hz, rate), hz, rate) : new Float32Array(below.length);
    const band = below.map((sample, i) => sample - rest[i]);
    for (let i = 1; i < MOMENTS.length; i++) {
      const moment = band.subarray(MOMENTS[i - 1] * rate, MOMENTS[i] * rate);
      // The small addend keeps silence at -90 dB, where the logarithm of 0 would be minus
      // infinity.
      levels.push(10 * Math.log10(power(moment) + 1e-9));
    }
    below = rest;
  }
  const loudest = Math.max(...levels);
  return levels.map((level) => Math.max(-36, level - loudest));
}

function lowpass(samples: Float32Array, hz: number, rate: number): Float32Array {
  const share = 1 - Math.exp((-2 * Math.PI * hz) / rate);
  let level = 0;
  return samples.map((sample) => {
    level += share * (sample - level);
    return level;
  });
}

function distance(a: number[], b: number[]): number {
  // Places where both clips lie at the floor of -36 would only dilute the difference. Each picture
  // has a 0 at its loudest place, so some pair remains to divide by.
  const heard = a.map((level, i) => [level, b[i]]).filter((pair) => Math.max(...pair) > -36);
  return Math.sqrt(heard.reduce((sum, [one, other]) => sum + (one - other) ** 2, 0) / heard.length);
}
