/*
 * Builds the set of buffers the engine plays from. Recorded clips are merged and decoded first,
 * computed sounds then fill gaps, aliases lend a sound to kinds that still have none, and at last
 * the shared blasts are added to each kind of explosion. The steps depend on this order, since
 * each looks at what the earlier ones left empty. A clip that fails is noted by name in
 * `invalidClips` and skipped, so loading goes on.
 */
import { reasonOf } from '../rules/reasonOf';
import { BLASTS, type BlastKind, isKind, type SoundKind } from './soundKinds';
import { bufferOf, type SoundBuffer, type SoundOutput } from './soundOutput';
import { make, makeEngineLoop, RATE, standIns } from './synthesis';

export interface SoundClip {
  /** Samples per second. */
  rate: number;
  /** Base64 of signed 16-bit samples, the low byte first. */
  pcm: string;
}

/** Of several clips of a kind, each play picks one. */
export type ClipBank = Record<string, SoundClip[]>;

declare global {
  var OrvaneRiVoRecordings: ClipBank | undefined;
  var OrvaneRiVoModernRecordings: ClipBank | undefined;
  var OrvaneRiVoDetailRecordings: ClipBank | undefined;
  var OrvaneRiVoCinematicRecordings: ClipBank | undefined;
  var OrvaneRiVoDefenseRecordings: ClipBank | undefined;
  /** Blasts that all kinds of explosions share. */
  var OrvaneRiVoExplosionRecordings: SoundClip[] | undefined;
}

/** What the engine plays from. */
export interface SoundBank {
  /**
   * One buffer for each kind, the first valid clip or its replacement. `variants` has the full
   * choice, but no entry for a kind that only borrows or is computed, apart from blasts and the
   * engine.
   */
  bank: Partial<Record<SoundKind, SoundBuffer>>;
  variants: Partial<Record<SoundKind, SoundBuffer[]>>;
  /**
   * Factors for the shared blasts, separate for each kind because the same buffer must match kinds
   * of different loudness.
   */
  authoredGains: Partial<Record<BlastKind, Map<SoundBuffer, number>>>;
  recorded: number;
  invalidClips: string[];
}

/** A kind without a clip of its own borrows one. */
const ALIASES: readonly [SoundKind, SoundKind][] = [
  ['labCiws', 'ciws'],
  ['labCannon', 'cannon'],
  ['labMetal', 'metal'],
  ['labEarth', 'impact'],
  ['labReload', 'reload'],
  ['autocannon', 'rifle'],
  ['heavyGun', 'rifle'],
  ['vehicleGun', 'rifle'],
  ['earthBlast', 'explosion'],
  ['artilleryBlast', 'explosion'],
  ['barrage', 'explosion'],
  ['destruction', 'explosion'],
  ['rocketFlyby', 'rocket'],
];
const AUTHORED_BLASTS = 4;
const LOUDEST_MATCH = 2;
const SLOWEST_RATE = 8000;
/**
 * Less than one step of a 16-bit sample (about 0.00003), so only a clip made wholly of zeros
 * counts as silent.
 */
const SILENT = 0.00001;

/** Decodes the clips that the page has loaded, and computes what none of them holds. */
export function loadSounds(output: SoundOutput): SoundBank {
  const sounds: SoundBank = { bank: {}, variants: {}, authoredGains: {}, recorded: 0, invalidClips: [] };
  for (const [kind, clips] of mergedBanks()) decodeKind(output, sounds, kind, clips);
  // Counted before the engine loop and the shared blasts add entries of their own to `variants`.
  sounds.recorded = Object.keys(sounds.variants).length;
  const { bank, variants } = sounds;
  for (const kind of standIns)
    bank[kind] ??= bufferOf(output, make(kind, output.sampleRate), output.sampleRate);
  bank.engine = bufferOf(output, makeEngineLoop(), RATE);
  variants.engine = [bank.engine];
  // One pass is enough, as no lender in the list is itself a borrower. It must come before
  // `shareBlasts`, which skips kinds without a buffer.
  for (const [kind, fallback] of ALIASES) bank[kind] ??= bank[fallback];
  shareBlasts(output, sounds);
  return sounds;
}

/** A later bank replaces what an earlier one holds of a kind. */
function mergedBanks(): Map<SoundKind, SoundClip[]> {
  const merged = new Map<SoundKind, SoundClip[]>();
  const banks = [
    globalThis.OrvaneRiVoRecordings,
    globalThis.OrvaneRiVoModernRecordings,
    globalThis.OrvaneRiVoDetailRecordings,
    globalThis.OrvaneRiVoCinematicRecordings,
    globalThis.OrvaneRiVoDefenseRecordings,
  ];
  for (const bank of banks) {
    // The whole list of clips is replaced, not extended. If the later list turns out to be
    // entirely invalid, the earlier one does not come back.
    for (const [kind, clips] of Object.entries(bank ?? {})) if (isKind(kind)) merged.set(kind, clips);
  }
  return merged;
}

function decodeKind(output: SoundOutput, sounds: SoundBank, kind: SoundKind, clips: SoundClip[]): void {
  const valid: SoundBuffer[] = [];
  // The index in the error name is the place in the bank's list, counting the clips that failed.
  clips.forEach((clip, index) => {
    const buffer = attempt(sounds, `${kind}:${index}`, () =>
      bufferOf(output, checkedSamples(clip), clip.rate),
    );
    if (buffer) valid.push(buffer);
  });
  if (valid.length === 0) return;
  sounds.variants[kind] = valid;
  sounds.bank[kind] = valid[0];
}

function attempt(sounds: SoundBank, name: string, decode: () => SoundBuffer): SoundBuffer | null {
  try {
    return decode();
  } catch (error) {
    sounds.invalidClips.push(`${name}:${reasonOf(error)}`);
    return null;
  }
}

function checkedSamples({ rate, pcm }: SoundClip): Float32Array<ArrayBuffer> {
  const bytes = atob(pcm);
  // Written as a negated range so that a rate of NaN is refused too. An odd number of bytes would
  // cut the last sample in half.
  if (!(rate >= SLOWEST_RATE && rate < Infinity) || bytes.length === 0 || bytes.length % 2 === 1) {
    throw new Error('Invalid PCM');
  }
  const samples = samplesOf(bytes);
  if (samples.every((sample) => Math.abs(sample) < SILENT)) throw new Error('Silent PCM');
  return samples;
}

function samplesOf(bytes: string): Float32Array<ArrayBuffer> {
  const samples = new Float32Array(bytes.length >> 1);
  for (let i = 0; i < samples.length; i++) {
    const pair = bytes.charCodeAt(2 * i) | (bytes.charCodeAt(2 * i + 1) << 8);
    // Subtracts 65536 when the sign bit is set. The bytes 00 C0 give 49152, then −16384, and so
    // −0.5.
    samples[i] = (pair - ((pair & 0x8000) << 1)) / 0x8000;
  }
  return samples;
}

/** Every kind of blast picks among its own clips and those that all share, each as loud as its own. */
function shareBlasts(output: SoundOutput, sounds: SoundBank): void {
  const { bank, variants, authoredGains } = sounds;
  const authored: SoundBuffer[] = [];
  for (let index = 0; index < AUTHORED_BLASTS; index++) {
    const buffer = attempt(sounds, `authoredBlast:${index}`, () => makeExplosion(output, index));
    if (buffer) authored.push(buffer);
  }
  // The lower limit keeps a silent blast from causing a division by zero.
  const levels = authored.map((buffer) => Math.max(0.001, level(buffer)));
  for (const kind of BLASTS) {
    const own = bank[kind];
    if (!own) continue;
    const wanted = level(own);
    // With an own level of 0.2, a blast of 0.4 is halved, and one of 0.05 is doubled instead of
    // raised fourfold.
    authoredGains[kind] = new Map(
      authored.map((buffer, i) => [buffer, Math.min(LOUDEST_MATCH, wanted / levels[i])]),
    );
    // A kind that borrowed its sound has no variants yet, so the borrowed buffer becomes the first
    // of them.
    variants[kind] = [...(variants[kind] ?? [own]), ...authored];
  }
}

function makeExplosion(output: SoundOutput, index: number): SoundBuffer {
  const clip = globalThis.OrvaneRiVoExplosionRecordings?.[index];
  if (!clip) throw new Error('Missing clip');
  return bufferOf(output, samplesOf(atob(clip.pcm)), clip.rate);
}

/**
 * The root mean square over the first channel, a measure of average loudness that a single peak
 * hardly moves.
 */
function level(buffer: SoundBuffer): number {
  const samples = buffer.getChannelData(0);
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  return Math.sqrt(sum / samples.length);
}
