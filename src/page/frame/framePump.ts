// @ts-nocheck Skeleton: the members are agreed, the code is being written. Runs on animation frames alone.

export interface FramePumpOptions {
  hidden?: () => boolean;
  clock?: () => number;
  raf?: (run: () => void) => number;
  caf?: (handle: number) => void;
  timer?: (run: () => void, ms: number) => unknown;
  clear?: (handle: unknown) => void;
  onError?: (error: unknown) => void;
}

export interface FramePumpStats {
  frames: number;
  fallbacks: number;
  errors: number;
  lastError: string;
  maxGap: number;
  lastFrame: number;
}

export class FramePump {
  stats: FramePumpStats = { frames: 0, fallbacks: 0, errors: 0, lastError: '', maxGap: 0, lastFrame: 0 };
  handle = 0;
  constructor(
    readonly frame: (now: number) => boolean | undefined,
    readonly options: FramePumpOptions = {},
  ) {}
  /**
   * Keeps at most one frame requested. While the page counts as hidden it requests none, so the
   * loop then rests until somebody calls this again.
   */
  wake(): void {
    if (!this.handle && !this.options.hidden?.()) this.handle = requestAnimationFrame(() => this.run());
  }
  stop(): void {
    cancelAnimationFrame(this.handle);
    this.handle = 0;
  }
  run(): void {
    // Cleared first, or the wake at the end would take this frame for a pending one and request no
    // other.
    this.handle = 0;
    try {
      this.stats.frames++;
      this.frame(performance.now());
    } catch (error) {
      this.stats.errors++;
      const text = String(error?.stack ?? error);
      // An error that repeats frame after frame is logged once, until a different one comes
      // between.
      if (text !== this.stats.lastError) console.error(error);
      this.stats.lastError = text;
    }
    // Reached after a failed frame too, so an error does not end the loop.
    this.wake();
  }
}
