/**
 * What the engine needs of the platform's sound output. The browser's own classes fit as they are; tests hand over
 * an output that nobody hears. Times are seconds of the output's clock.
 */
export interface SoundOutput {
  readonly state: string;
  readonly currentTime: number;
  readonly sampleRate: number;
  readonly destination: SoundNode;
  onstatechange: ((event: Event) => unknown) | null;
  resume(): Promise<void>;
  suspend(): Promise<void>;
  createBuffer(channels: number, length: number, sampleRate: number): SoundBuffer;
  createBufferSource(): SoundSource;
  createGain(): GainStage;
  createStereoPanner(): Panner;
  createOscillator(): Tone;
}

export interface SoundNode {
  connect(target: SoundNode): unknown;
  disconnect(): void;
}

export interface SoundParam {
  value: number;
  automationRate: string;
  setValueAtTime(value: number, time: number): unknown;
  linearRampToValueAtTime(value: number, time: number): unknown;
  exponentialRampToValueAtTime(value: number, time: number): unknown;
  cancelScheduledValues(time: number): unknown;
}

export interface SoundBuffer {
  readonly length: number;
  readonly duration: number;
  readonly sampleRate: number;
  getChannelData(channel: number): Float32Array;
  copyToChannel(samples: Float32Array<ArrayBuffer>, channel: number): void;
}

export interface GainStage extends SoundNode {
  readonly gain: SoundParam;
}

export interface Panner extends SoundNode {
  readonly pan: SoundParam;
}

interface Playable extends SoundNode {
  onended: ((event: Event) => unknown) | null;
  start(time?: number, offset?: number): void;
  stop(time?: number): void;
}

export interface SoundSource extends Playable {
  buffer: SoundBuffer | null;
  loop: boolean;
}

export interface Tone extends Playable {
  readonly frequency: SoundParam;
}

/** Null where the platform has none: the game is silent there. */
export function openOutput(): SoundOutput | null {
  const { AudioContext: Output } = globalThis as { AudioContext?: typeof AudioContext };
  return Output ? new Output({ latencyHint: 'interactive' }) : null;
}

export function isPageHidden(): boolean {
  return globalThis.document?.hidden === true;
}

/**
 * Replaces whatever was planned for the value, so that its schedule never grows. The browser's own way to hold a value
 * (`cancelAndHoldAtTime`) leaves a value that is at rest without a beginning: the ramp after it would be a jump.
 */
export function automate(output: SoundOutput, param: SoundParam, value: number, seconds = 0.08): void {
  if (!Number.isFinite(value)) return;
  const now = output.currentTime;
  const { value: current } = param;
  param.cancelScheduledValues(0);
  param.setValueAtTime(current, now);
  param.linearRampToValueAtTime(value, now + seconds);
}

export function bufferOf(output: SoundOutput, samples: Float32Array<ArrayBuffer>, rate: number): SoundBuffer {
  const buffer = output.createBuffer(1, samples.length, rate);
  buffer.copyToChannel(samples, 0);
  return buffer;
}
