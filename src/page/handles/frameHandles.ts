/** The one loop of the page. */
export interface FramePumpHandle {
  readonly stats: FramePumpStats;
  /** Asks for a frame soon, also in the middle of an idle wait. */
  wake(): void;
  stop(): void;
}

export interface FramePumpStats {
  frames: number;
  /** Frames that a timer had to start because the browser sent none. */
  fallbacks: number;
  errors: number;
  lastError: string;
  /** Longest time between the starts of two frames, ms. */
  maxGap: number;
  /** Page time at which the last frame started. */
  lastFrame: number;
}

export interface TelemetryValue {
  /** Rendered frames a second. */
  fps: number;
  cpuMs: number;
  /** 95 of 100 frames take no longer than so many ms. */
  p95: number;
  /** Null without a valid measurement. */
  gpuMs: number | null;
}

export interface TimedRenderer {
  getContext(): unknown;
}

/** Measures how much time the frames take. */
export interface TelemetryHandle {
  readonly value: TelemetryValue;
  rendered(): void;
  /** Adds the time of a frame. True when `value` is fresh. */
  record(ms: number): boolean;
  restart(): void;
  beginGPU(renderer: TimedRenderer | null): void;
  endGPU(): void;
  disposeGPU(): void;
}
