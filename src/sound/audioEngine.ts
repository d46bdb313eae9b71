import { deviceStorage, type TextStorage } from '../page/deviceStorage';
import type { SoundHandle } from '../page/handles/sceneHandles';
import type { BattleEvent } from '../records/battleEvents';
import type { Actor, BattleState, Point3 } from '../records/battleTypes';
import { clamp } from '../rules/clamp';
import { reasonOf } from '../rules/reasonOf';
import type { Camera } from '../view/camera/camera';
import { defenseSounds, detailSounds, type Motor } from './battleLoops';
import { event } from './battleSounds';
import { endChirps, isCuePlaying, markerCue, startCue } from './cues';
import { fadeIn, fadeOut, followFocus, followMasterLevel, leaveMoment, USUAL_VOLUME } from './masterGain';
import { type Hearing, type Mix, mix, type SoundPlace, type Subject } from './mixingLaw';
import { sleep, unlock } from './outputLife';
import { seamless } from './seamless';
import { type BlastKind, MIX, type SoundKind } from './soundKinds';
import { type GainStage, isPageHidden, type SoundBuffer, type SoundOutput, type Tone } from './soundOutput';
import { pump } from './soundPump';
import { drainSpecialWeapons, playSpecial, type WaitingSound, type WeaponClass } from './specialWeapons';
import { analyseView } from './viewAnalysis';
import { endVoice, type PlayOptions, play, position, releaseVoice, retireVoice, type Voice } from './voices';

type Timer = ReturnType<typeof setTimeout>;
type Transition = 'created' | 'context' | 'pause' | 'continue' | 'fade-out' | 'fade-in' | 'user-toggle';

/** For the page's diagnostic record. */
export interface SoundStats extends Record<string, unknown> {
  played: number;
  dropped: number;
  errors: number;
  byKind: Partial<Record<SoundKind, number>>;
  /** Kinds with a recorded clip. */
  recorded: number;
  invalidClips: string[];
  transitions: { at: number; reason: Transition; state?: string; enabled: boolean; paused: boolean }[];
  backend?: string;
  peakVoices: number;
  lastError?: string;
}

const VOLUME_KEY = 'orv-master-volume';
/** A jet lets the battle come back over the last seconds of its clip. */
const JET_LEAVES = 1.2;
const KEPT_TRANSITIONS = 32;

/**
 * Turns the battle on display into stereo sound, heard from where the camera looks. It reads the battle and never
 * changes it. What a page, a tool or a test may call stands here; how it works stands in the files around.
 */
export class AudioEngine implements SoundHandle, Hearing {
  static readonly MIX = MIX;

  enabled = true;
  paused = false;
  sleeping = false;
  /** The master is faded out, or on its way there. */
  faded = false;
  focused: boolean | undefined;
  masterVolume: number;

  readonly cueNodes = new Set<Tone>();
  /** Grows whenever whatever is still being prepared is no longer wanted. */
  cueEpoch = 0;
  voices: Voice[] = [];
  recentStarts: number[] = [];
  maxConcurrentVoices = 15;
  maxStartsPerSecond = 15;
  /** Seconds. */
  minStartGap = 0.05;
  seed = 971;
  readonly stats: SoundStats = {
    ...{ played: 0, dropped: 0, errors: 0, byKind: {}, recorded: 0 },
    ...{ invalidClips: [], transitions: [], peakVoices: 0 },
  };
  readonly disabledKinds = new Set<string>();

  view = { global: true, gain: 0.2 };
  listener: Point3 | null = null;
  subjects: ReadonlyMap<string, Subject> = new Map();
  subject: Actor | null = null;
  backgroundLevel = 1;
  airLevel = 1;

  /** The last event that was turned into sound. */
  cursor = 0;
  readonly motors = new Map<string, Motor>();
  readonly details = new Map<string, Voice>();
  readonly defenseVoices = new Map<string, Voice>();
  readonly jetWaves = new Map<string, Voice>();
  readonly flybys = new Set<number>();
  /** Battle time. */
  nextMotorScan = 0;
  /** Page ms. */
  nextViewAt = 0;
  nextSpatialAt = 0;
  readonly specialQueue: WaitingSound[] = [];
  readonly specialActive: Record<WeaponClass, number> = { near: 0, far: 0 };

  context: SoundOutput | null = null;
  master: GainStage | null = null;
  focusGain: GainStage | null = null;
  bank: Partial<Record<SoundKind, SoundBuffer>> = {};
  variants: Partial<Record<SoundKind, SoundBuffer[]>> = {};
  /** What brings a blast that several kinds share to the loudness of each. */
  authoredGains: Partial<Record<BlastKind, Map<SoundBuffer, number>>> = {};
  audioTimer: Timer | undefined;
  fadeTimer: Timer | undefined;
  /** What still plays belongs to a moment of the battle that was left. */
  momentLeft = false;
  resumeRequest: Promise<void> | undefined;
  sleepRequest: Promise<void> | undefined;

  constructor(
    readonly camera: Camera,
    readonly getState: () => BattleState,
    private readonly storage: TextStorage = deviceStorage,
  ) {
    this.masterVolume = readVolume(storage);
  }

  activate(): void {
    this.sleeping = false;
    this.paused = false;
    this.forgetEvents();
    // The clock of another battle may stand anywhere.
    this.nextMotorScan = 0;
    this.wakeUp();
  }

  unlock(): Promise<void> {
    return unlock(this);
  }

  /** For those who can't wait for it. */
  wakeUp(): void {
    unlock(this).catch((error) => this.fail(error));
  }

  update(paused: boolean): void {
    if (paused === this.paused) return;
    this.paused = paused;
    this.note(paused ? 'pause' : 'continue');
    if (!paused) {
      if (!this.enabled || isPageHidden()) return;
      this.resume();
      this.wakeUp();
    } else if (isCuePlaying(this)) {
      // The drum goes on while the battle waits for its goals.
      this.retireVoices('startCue');
    } else {
      this.stop();
    }
  }

  sleep(): void {
    sleep(this);
  }

  stop(): void {
    fadeOut(this);
  }

  resume(): void {
    fadeIn(this);
  }

  reset(): void {
    leaveMoment(this);
    this.cursor = 0;
    this.flybys.clear();
    this.jetWaves.clear();
    this.nextMotorScan = 0;
    this.cueEpoch++;
  }

  toggle(): boolean {
    this.enabled = !this.enabled;
    this.note('user-toggle');
    if (this.enabled) this.wakeUp();
    else this.stop();
    return this.enabled;
  }

  setFocused(focused: boolean): void {
    if (focused === this.focused) return;
    this.focused = focused;
    followFocus(this);
  }

  setMasterVolume(value: number): number {
    if (!Number.isFinite(value)) return this.masterVolume;
    this.masterVolume = clamp(value, 0, 1);
    try {
      this.storage.setItem(VOLUME_KEY, String(this.masterVolume));
    } catch {
      // The volume then holds until the page is closed.
    }
    followMasterLevel(this, 0.08);
    return this.masterVolume;
  }

  setKindEnabled(kind: string, enabled: boolean): void {
    if (enabled) this.disabledKinds.delete(kind);
    else this.disabledKinds.add(kind);
    for (const voice of this.voices) if (voice.kind === kind) this.position(voice);
  }

  activeCount(): number {
    return this.voices.filter(({ ended, retiring, loudness }) => !ended && !retiring && loudness > 0.00001)
      .length;
  }

  async startCue(): Promise<void> {
    try {
      await startCue(this);
    } catch (error) {
      this.fail(error);
    }
  }

  markerCue(kind: string): void {
    markerCue(this, kind);
  }

  endChirps(): void {
    endChirps(this);
  }

  pump(): void {
    pump(this);
  }

  event(e: BattleEvent, s: BattleState): void {
    event(this, e, s);
  }

  detailSounds(s: BattleState): void {
    detailSounds(this, s);
  }

  defenseSounds(s: BattleState): void {
    defenseSounds(this, s);
  }

  /** What happened so far is never heard. */
  forgetEvents(): void {
    this.cursor = this.getState().eventSequence ?? 0;
  }

  updateView(): void {
    Object.assign(this, analyseView(this.camera, this.getState().actorIndex.values()));
    followMasterLevel(this, 0.2);
    this.airLevel = this.roomBesideJets();
  }

  mix(kind: string, place: SoundPlace): Mix {
    return mix(this, kind, place);
  }

  play(kind: SoundKind, place?: SoundPlace | null, options?: PlayOptions): Voice | null {
    return play(this, kind, place, options);
  }

  playSpecial(kind: SoundKind, place: SoundPlace | null, options?: PlayOptions): Voice | null {
    return playSpecial(this, kind, place, options);
  }

  drainSpecialWeapons(): void {
    drainSpecialWeapons(this);
  }

  position(voice: Voice): void {
    position(this, voice);
  }

  retireVoice(voice: Voice): void {
    retireVoice(this, voice);
  }

  releaseVoice(voice: Voice): void {
    releaseVoice(this, voice);
  }

  clearVoices(): void {
    this.forgetLoops();
    for (const voice of this.voices) endVoice(this, voice);
  }

  /** The same without a click, for as long as others are heard. */
  retireVoices(except?: SoundKind): void {
    this.forgetLoops();
    for (const voice of this.voices) if (voice.kind !== except) this.retireVoice(voice);
  }

  seamless(buffer: SoundBuffer): SoundBuffer {
    return this.context ? seamless(this.context, buffer) : buffer;
  }

  /** From 0 on, below 1. The battle's own generator is never touched. */
  random(): number {
    this.seed = (Math.imul(this.seed, 1664525) + 1013904223) >>> 0;
    return this.seed / 2 ** 32;
  }

  note(reason: Transition): void {
    const { context, enabled, paused, stats } = this;
    stats.transitions.push({ at: performance.now(), reason, state: context?.state, enabled, paused });
    if (stats.transitions.length > KEPT_TRANSITIONS) stats.transitions.shift();
  }

  fail(error: unknown): void {
    this.stats.errors++;
    this.stats.lastError = reasonOf(error);
  }

  private forgetLoops(): void {
    for (const loops of [this.motors, this.details, this.defenseVoices, this.jetWaves]) loops.clear();
  }

  /** A jet drowns everything but other jets, until it flies away. */
  private roomBesideJets(): number {
    const now = this.context?.currentTime ?? 0;
    let room = 1;
    for (const { ended, kind, endsAt } of this.jetWaves.values()) {
      if (ended || this.disabledKinds.has(kind)) continue;
      room = Math.min(room, clamp((now - (endsAt - JET_LEAVES)) / JET_LEAVES, 0, 1));
    }
    return room;
  }
}

function readVolume(storage: Pick<Storage, 'getItem'>): number {
  const text = storage.getItem(VOLUME_KEY);
  const volume = text?.trim() ? Number(text) : Number.NaN;
  return Number.isFinite(volume) ? clamp(volume, 0, 1) : USUAL_VOLUME;
}
