/*
 * Starts, moves and ends single sounds. `play` checks whether a sound may be heard and whether
 * there is room, then builds a chain of source, gain, optional envelope and pan, and enters the
 * voice in the engine's lists and counts. `position` later adjusts gain and pan to the place. A
 * clip that runs out, `retireVoice` and `endVoice` all lead to `releaseVoice`, which undoes the
 * entries once and lets waiting special weapons start.
 */
import type { FlyoverWave, Projectile } from '../records/battleTypes';
import { clamp } from '../rules/clamp';
import { isNumber } from '../rules/outsideRecord';
import type { AudioEngine } from './audioEngine';
import type { Mix, SoundPlace } from './mixingLaw';
import { BLASTS, type BlastKind, type SoundKind } from './soundKinds';
import {
  automate,
  type GainStage,
  isPageHidden,
  type Panner,
  type SoundBuffer,
  type SoundOutput,
  type SoundSource,
} from './soundOutput';
import type { WeaponClass } from './specialWeapons';

/** Seconds are those of the output's clock, unless a battle time is meant. */
export interface PlayOptions {
  delay?: number;
  /** Whom the sound follows; takes the place of the position. */
  actor?: SoundPlace;
  level?: number;
  gainScale?: number;
  loop?: boolean;
  duration?: number;
  /** Where in the clip to begin. */
  offset?: number;
  projectile?: Projectile;
  airshow?: FlyoverWave;
  specialClass?: WeaponClass;
  /**
   * With false the voice takes no room from others, but it still needs a free voice itself and
   * counts among the recent starts.
   */
  countsTowardBudget?: boolean;
}

/** One playing sound. */
export interface Voice {
  readonly source: SoundSource;
  readonly gain: GainStage;
  /** Fades loops and cut sounds in and out; others need none. */
  readonly envelope: GainStage | null;
  readonly pan: Panner;
  readonly kind: SoundKind;
  /** Where it is; a place with an id is that of an actor. */
  p: SoundPlace;
  /**
   * Already includes the authored gain of the chosen clip.
   */
  readonly level: number;
  readonly gainScale: number;
  readonly loop: boolean;
  readonly createdAt: number;
  /**
   * Infinite for a loop without a duration. Retiring does not change it.
   */
  readonly endsAt: number;
  projectile: Projectile | null;
  readonly airshow: FlyoverWave | null;
  loudness: number;
  readonly specialClass: WeaponClass | null;
  readonly countsTowardBudget: boolean;
  ended: boolean;
  /** On its way out. */
  retiring: boolean;
  /**
   * The mix last sent to the nodes, which is not always the latest one computed.
   */
  lastMix: Mix;
}

const FADE_IN = 0.08;
const FADE_OUT = 0.16;
const RETIRE_FADE = 0.09;
const RETIRED_AFTER = 0.4;
/** Of a clip that begins late, so much is left at least. */
const SHORTEST_REST = 0.01;

/** Starts a sound if there is room for one more; null when it stays unheard. */
export function play(
  engine: AudioEngine,
  kind: SoundKind,
  position?: SoundPlace | null,
  options: PlayOptions = {},
): Voice | null {
  const { context: output, master, stats } = engine;
  if (!output || !master || !mayBeHeard(engine, output)) return null;
  const buffer = pickBuffer(engine, kind);
  if (!buffer?.length) {
    stats.errors++;
    return null;
  }
  const at = output.currentTime + (options.delay ?? 0);
  const p = options.actor ?? position ?? engine.camera;
  const mix = engine.mix(kind, p);
  // These begin unheard and come up as the view or the flight changes.
  const mayBeginSilent = options.loop || options.airshow;
  // Comes before the limits, so a sound out of earshot is not counted as dropped.
  if (mix.gain === 0 && !mayBeginSilent) return null;
  if (!hasFreeVoice(engine, output.currentTime) || !mayStartAt(engine, at)) {
    stats.dropped++;
    return null;
  }
  const voice = makeVoice(engine, output, { kind, p, mix, buffer, at, options });
  voice.pan.connect(master);
  engine.voices.push(voice);
  engine.recentStarts.push(at);
  // Taken back in `releaseVoice`; the two must stay in step, or the special weapons run out of
  // places.
  if (voice.specialClass) engine.specialActive[voice.specialClass]++;
  startSource(engine, voice, buffer, options);

  stats.played++;
  stats.byKind[kind] = (stats.byKind[kind] ?? 0) + 1;
  stats.peakVoices = Math.max(stats.peakVoices, engine.voices.length);
  return voice;
}

function mayBeHeard({ enabled, sleeping, paused, faded }: AudioEngine, output: SoundOutput): boolean {
  return enabled && !sleeping && !paused && !faded && output.state === 'running' && !isPageHidden();
}

/**
 * An empty list of variants falls through to the single clip, and a kind without one borrows the
 * clip of `impact`.
 */
function pickBuffer(engine: AudioEngine, kind: SoundKind): SoundBuffer | undefined {
  const variants = engine.variants[kind];
  if (variants?.length) return variants[Math.floor(engine.random() * variants.length)];
  return engine.bank[kind] ?? engine.bank.impact;
}

/** Loops without an end count until they are released. */
function hasFreeVoice({ voices, maxConcurrentVoices }: AudioEngine, now: number): boolean {
  let playing = 0;
  // Goes by the planned end, so a voice whose time is over frees its place even before `onended`
  // arrives.
  for (const voice of voices) if (!voice.ended && voice.countsTowardBudget && voice.endsAt > now) playing++;
  return playing < maxConcurrentVoices;
}

/** A sound that was put off is the newest start, and keeps others from beginning before it. */
function mayStartAt(engine: AudioEngine, at: number): boolean {
  // The second is counted back from the planned start, not from now: for a sound at 11.2, a start
  // at 10.0 drops out and one at 10.4 still counts.
  engine.recentStarts = engine.recentStarts.filter((start) => start >= at - 1);
  const { recentStarts, maxStartsPerSecond, minStartGap } = engine;
  if (recentStarts.length >= maxStartsPerSecond) return false;
  const newest = recentStarts.at(-1);
  return newest === undefined || at - newest >= minStartGap;
}

interface Start {
  kind: SoundKind;
  p: SoundPlace;
  mix: Mix;
  buffer: SoundBuffer;
  at: number;
  options: PlayOptions;
}

function makeVoice(engine: AudioEngine, output: SoundOutput, start: Start): Voice {
  const { kind, p, mix, buffer, at, options } = start;
  const { loop = false, gainScale = 1, projectile = null, airshow = null, specialClass = null } = options;
  const level = (options.level ?? 1) * authoredGain(engine, kind, buffer);
  const length = soundingTime(buffer, options);
  const loudness = mix.gain * level * gainScale;

  const source = output.createBufferSource();
  source.buffer = buffer;
  source.loop = loop;
  const gain = output.createGain();
  gain.gain.automationRate = 'k-rate';
  gain.gain.value = loudness;
  const pan = output.createStereoPanner();
  pan.pan.automationRate = 'k-rate';
  pan.pan.value = mix.pan;
  // The fades need a stage of their own: `position` replaces the whole schedule of `gain`, and
  // would wipe out a fade planned there.
  const envelope = loop || isNumber(options.duration) ? output.createGain() : null;
  if (envelope) shapeEnvelope(envelope, at, length, loop);

  source.connect(gain);
  gain.connect(envelope ?? pan);
  envelope?.connect(pan);
  return {
    ...{ source, gain, envelope, pan, kind, p, level, gainScale, loop, projectile, airshow, loudness },
    ...{ specialClass, createdAt: output.currentTime, endsAt: at + length, lastMix: mix },
    ...{ countsTowardBudget: options.countsTowardBudget ?? true, ended: false, retiring: false },
  };
}

/**
 * Looked up by the buffer itself, so variants of one blast can differ; 1 for other kinds and for
 * clips without an entry.
 */
function authoredGain({ authoredGains }: AudioEngine, kind: SoundKind, buffer: SoundBuffer): number {
  return isBlast(kind) ? (authoredGains[kind]?.get(buffer) ?? 1) : 1;
}

function isBlast(kind: SoundKind): kind is BlastKind {
  return (BLASTS as readonly string[]).includes(kind);
}

function soundingTime(
  buffer: SoundBuffer,
  { loop, duration = Number.POSITIVE_INFINITY, offset }: PlayOptions,
) {
  // A loop ignores the length of its clip. Otherwise the shorter one counts: a 2 s clip from 0.5
  // with a duration of 3 sounds for 1.5 s.
  return loop ? duration : Math.min(buffer.duration - beginning(buffer, offset), duration);
}

function beginning(buffer: SoundBuffer, offset = 0): number {
  // An offset of 5 in a 1 s clip becomes 0.99. A clip shorter than the rest begins at 0.
  return clamp(offset, 0, Math.max(0, buffer.duration - SHORTEST_REST));
}

function shapeEnvelope({ gain }: GainStage, at: number, length: number, loop: boolean): void {
  gain.setValueAtTime(loop ? 0 : 1, at);
  if (loop) gain.linearRampToValueAtTime(1, at + FADE_IN);
  if (!isNumber(length)) return;
  // A loop of 2 s from 10 is up at 10.08, holds until 11.84 and is silent at 12. For a length of
  // 0.1 the fade starts at 0.08, so that it does not overlap the rise.
  gain.setValueAtTime(1, at + Math.max(FADE_IN, length - FADE_OUT));
  gain.linearRampToValueAtTime(0, at + length);
}

function startSource(engine: AudioEngine, voice: Voice, buffer: SoundBuffer, options: PlayOptions): void {
  const { source } = voice;
  const at = voice.createdAt + (options.delay ?? 0);
  source.onended = () => engine.releaseVoice(voice);
  source.start(at, beginning(buffer, options.offset));
  if (isNumber(options.duration)) source.stop(at + options.duration);
}

/** Follows the place of a voice and the view. */
export function position(engine: AudioEngine, voice: Voice): void {
  const { context: output } = engine;
  // A retiring voice is left alone: without an envelope its fade runs on `gain`, and a new ramp
  // would bring it back.
  if (!output || voice.ended || voice.retiring) return;
  const mix = engine.mix(voice.kind, voice.p);
  voice.loudness = mix.gain * voice.level * voice.gainScale;
  const { lastMix } = voice;
  // Compared with what was last sent, so slow drift adds up until it is worth a ramp.
  if (Math.abs(mix.gain - lastMix.gain) < 0.00001 && Math.abs(mix.pan - lastMix.pan) < 0.0001) return;
  voice.lastMix = mix;
  automate(output, voice.gain.gain, voice.loudness, 0.35);
  automate(output, voice.pan.pan, mix.pan);
}

export function endVoice(engine: AudioEngine, voice: Voice): void {
  try {
    // Throws on a source that was not started; the voice is released all the same.
    voice.source.stop();
  } catch (error) {
    engine.fail(error);
  }
  engine.releaseVoice(voice);
}

/** Lets a loop fade out. */
export function retireVoice({ context: output }: AudioEngine, voice: Voice): void {
  if (!output || voice.ended || voice.retiring) return;
  voice.retiring = true;
  automate(output, (voice.envelope ?? voice.gain).gain, 0, RETIRE_FADE);
  // Stops well after the fade of 0.09 s. Until `onended` comes, the voice stays in the list and
  // may still count toward the limit.
  voice.source.stop(output.currentTime + RETIRED_AFTER);
}

export function releaseVoice(engine: AudioEngine, voice: Voice): void {
  // After `endVoice` the source's own `onended` still arrives; without this check the special
  // count would go down twice.
  if (voice.ended) return;
  voice.ended = true;
  for (const node of [voice.source, voice.gain, voice.envelope, voice.pan]) node?.disconnect();
  // A new list instead of a removal in place, so a loop over the old one skips nobody.
  engine.voices = engine.voices.filter((other) => other !== voice);
  const { specialClass } = voice;
  if (!specialClass) return;
  engine.specialActive[specialClass] = Math.max(0, engine.specialActive[specialClass] - 1);
  // Only after the count is lowered, since the queue is checked against it. This may call `play`
  // again at once.
  engine.drainSpecialWeapons();
}
