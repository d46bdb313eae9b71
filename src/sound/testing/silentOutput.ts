/*
 * Stands in for the platform's sound output in tests, keeping times and values instead of making
 * sound. `silentDevice` puts it where `openOutput` looks. Params and sources read the clock of
 * their output: a param works out its value when asked, and a started source waits in `sources`
 * until `play` moves the clock to its end and calls `onended`.
 */
import type { SoundBuffer, SoundNode, SoundOutput, SoundParam, SoundSource } from '../soundOutput';

/** A value with its schedule, as far as the engine uses one. */
class Param implements SoundParam {
  automationRate = 'a-rate';
  private changes: { time: number; value: number; ramp: boolean }[] = [];

  constructor(
    private readonly output: SilentOutput,
    private base: number,
  ) {}

  /**
   * Walks the changes in the order they were added, so they must be planned in order of time.
   * Within a ramp the value lies on the line from the change before: set to 1 at 2 s, then a ramp
   * to 0 at 4 s, gives 0.5 at 3 s.
   */
  get value(): number {
    const now = this.output.currentTime;
    let last = { time: 0, value: this.base };
    for (const change of this.changes) {
      if (change.time > now) {
        if (!change.ramp) return last.value;
        return last.value + ((change.value - last.value) * (now - last.time)) / (change.time - last.time);
      }
      last = change;
    }
    return last.value;
  }
  set value(value: number) {
    this.base = value;
  }

  setValueAtTime(value: number, time: number): void {
    this.changes.push({ time, value, ramp: false });
  }
  linearRampToValueAtTime(value: number, time: number): void {
    this.changes.push({ time, value, ramp: true });
  }
  exponentialRampToValueAtTime(value: number, time: number): void {
    this.linearRampToValueAtTime(value, time);
  }
  cancelScheduledValues(time: number): void {
    // Read before the changes go, so that a ramp cut halfway leaves its present value as the new
    // base.
    this.base = this.value;
    this.changes = this.changes.filter((change) => change.time < time);
  }
}

class Node implements SoundNode {
  connect(): void {}
  disconnect(): void {}
}

class Source extends Node implements SoundSource {
  buffer: SoundBuffer | null = null;
  loop = false;
  onended: ((event: Event) => unknown) | null = null;
  startedAt = Number.POSITIVE_INFINITY;
  endsAt = Number.POSITIVE_INFINITY;
  readonly frequency: Param;

  constructor(private readonly output: SilentOutput) {
    super();
    this.frequency = new Param(output, 440);
  }
  start(time = 0, offset = 0): void {
    this.startedAt = Math.max(time, this.output.currentTime);
    // A loop or a tone has no end until `stop`. A clip of 3 s started at 2 s with offset 0.5 ends
    // at 4.5.
    if (this.buffer && !this.loop) this.endsAt = this.startedAt + this.buffer.duration - offset;
    this.output.sources.add(this);
  }
  stop(time = 0): void {
    this.endsAt = Math.min(this.endsAt, Math.max(time, this.output.currentTime));
  }
}

/** An output that nobody hears. Its clock stands until `play` moves it. */
export class SilentOutput implements SoundOutput {
  state = 'running';
  currentTime = 0;
  readonly sampleRate = 8000;
  readonly destination = new Node();
  onstatechange: ((event: Event) => unknown) | null = null;
  readonly sources = new Set<Source>();

  /** Lets so many seconds pass. */
  play(seconds: number): void {
    if (this.state !== 'running') return;
    this.currentTime += seconds;
    for (const source of this.sources) {
      if (source.endsAt > this.currentTime) continue;
      // Removed before the call, so that `onended` comes once. A source started by the handler
      // joins the set and is still visited in this pass.
      this.sources.delete(source);
      source.onended?.(new Event('ended'));
    }
  }

  async resume(): Promise<void> {
    this.state = 'running';
  }
  async suspend(): Promise<void> {
    this.state = 'suspended';
  }
  createBuffer(_channels: number, length: number, sampleRate: number): SoundBuffer {
    const samples = new Float32Array(length);
    return {
      ...{ length, sampleRate, duration: length / sampleRate },
      getChannelData: () => samples,
      copyToChannel: (from) => samples.set(from),
    };
  }
  createBufferSource(): Source {
    return new Source(this);
  }
  createOscillator(): Source {
    return new Source(this);
  }
  createGain() {
    return Object.assign(new Node(), { gain: new Param(this, 1) });
  }
  createStereoPanner() {
    return Object.assign(new Node(), { pan: new Param(this, 0) });
  }
}

/** The output that the next engine finds on its device. */
export function silentDevice(): SilentOutput {
  const output = new SilentOutput();
  // Not an arrow function, which `new` refuses. Since it returns an object, `new` yields this same
  // output.
  const AudioContext = function open() {
    return output;
  };
  Object.assign(globalThis, { AudioContext });
  return output;
}
