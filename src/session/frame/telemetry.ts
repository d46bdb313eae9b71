import type { TelemetryHandle, TelemetryValue, TimedRenderer } from '../../page/handles/frameHandles';
import { GpuTimer } from './gpuTimer';

const WINDOW = 1000;
const SAMPLES = 240;

/** Measures how much time the frames take, in windows of a second. */
export class Telemetry implements TelemetryHandle {
  value: TelemetryValue = { fps: 0, cpuMs: 0, p95: 0, gpuMs: null };
  private readonly gpu: GpuTimer;
  /** The last frame times in a ring; `next` is the place of the oldest once it is full. */
  private readonly samples = new Float64Array(SAMPLES);
  private sampled = 0;
  private next = 0;
  private windowAt: number;
  private frames = 0;
  private cpu = 0;
  private count = 0;

  constructor(private readonly clock = () => performance.now()) {
    this.gpu = new GpuTimer(clock);
    this.windowAt = clock();
  }

  rendered(): void {
    this.frames++;
  }

  /** Adds the time of a frame. True when a window of a second has closed and `value` is fresh. */
  record(ms: number): boolean {
    this.cpu += ms;
    this.count++;
    this.samples[this.next] = ms;
    this.next = (this.next + 1) % SAMPLES;
    this.sampled = Math.min(SAMPLES, this.sampled + 1);
    const now = this.clock();
    const length = now - this.windowAt;
    if (length < WINDOW) return false;
    this.value = {
      fps: Math.round((this.frames * 1000) / length),
      cpuMs: this.cpu / Math.max(1, this.count),
      p95: this.percentile(),
      gpuMs: this.gpu.ms,
    };
    this.startWindow(now);
    return true;
  }

  /** Starts afresh; the last published values stay until the next window closes. */
  restart(): void {
    this.sampled = 0;
    this.next = 0;
    this.startWindow(this.clock());
  }

  beginGPU(renderer: TimedRenderer | null): void {
    this.gpu.begin(renderer);
    this.value.gpuMs = this.gpu.ms;
  }

  endGPU(): void {
    this.gpu.end();
  }

  disposeGPU(): void {
    this.gpu.dispose();
    this.value.gpuMs = null;
  }

  private startWindow(now: number): void {
    this.windowAt = now;
    this.frames = 0;
    this.cpu = 0;
    this.count = 0;
  }

  private percentile(): number {
    const sorted = this.samples.slice(0, this.sampled).sort();
    return sorted[Math.floor(sorted.length * 0.95)] ?? 0;
  }
}
