import type { FramePumpHandle, FramePumpStats } from '../../page/handles/frameHandles';

export interface FramePumpOptions {
  /** Nobody sees the page: nothing is scheduled, and only `wake` starts the loop again. */
  hidden?: () => boolean;
  /** Page ms. */
  clock?: () => number;
  raf?: (run: () => void) => number;
  caf?: (handle: number) => void;
  timer?: (run: () => void, ms: number) => unknown;
  clear?: (handle: unknown) => void;
  /** Hears of a failure once, however many frames repeat it. */
  onError?: (error: unknown) => void;
}

/** ms from one frame to the next when the browser delivers no animation frames. */
const FALLBACK = 40;
const SHORTEST_WAIT = 8;
/** ms between two looks at a page on which nothing moves. */
const IDLE_POLL = 250;

/**
 * The one loop of the page. Some web views stop sending animation frames while the page is visible and the
 * pointer rests, so each frame is asked for twice, from the browser and from a timer; the first one to come
 * drops the other.
 */
export class FramePump implements FramePumpHandle {
  readonly stats: FramePumpStats = {
    frames: 0,
    fallbacks: 0,
    errors: 0,
    lastError: '',
    maxGap: 0,
    lastFrame: 0,
  };
  private readonly options: Required<FramePumpOptions>;
  /** Names the schedule in force: a callback that carries an older number does nothing. */
  private token = 0;
  private pending = false;
  private active = false;
  private frameHandle: number | null = null;
  private timerHandle: unknown = null;

  /** `frame` answers false when nothing moves any more. */
  constructor(
    private readonly frame: (now: number) => boolean | undefined,
    options: FramePumpOptions = {},
  ) {
    this.options = { ...platform, ...options };
  }

  wake(): void {
    if (this.pending && !this.active) this.stop();
    this.schedule(true);
  }

  stop(): void {
    if (this.frameHandle !== null) this.options.caf(this.frameHandle);
    if (this.timerHandle !== null) this.options.clear(this.timerHandle);
    this.frameHandle = null;
    this.timerHandle = null;
    this.pending = false;
    this.token++;
  }

  private schedule(active: boolean): void {
    if (this.pending || this.options.hidden()) return;
    this.pending = true;
    this.active = active;
    const token = ++this.token;
    if (active) this.frameHandle = this.options.raf(() => this.run(token, false));
    this.timerHandle = this.options.timer(() => this.run(token, active), active ? this.wait() : IDLE_POLL);
  }

  private wait(): number {
    const { frames, lastFrame } = this.stats;
    const since = frames === 0 ? 0 : this.options.clock() - lastFrame;
    return Math.max(SHORTEST_WAIT, FALLBACK - since);
  }

  private run(token: number, fallback: boolean): void {
    if (token !== this.token) return;
    this.stop();
    if (this.options.hidden()) return;
    const now = this.options.clock();
    this.count(now, fallback);
    let active = true;
    try {
      active = this.frame(now) !== false;
    } catch (error) {
      this.fail(error);
    }
    this.schedule(active);
  }

  private count(now: number, fallback: boolean): void {
    const { stats } = this;
    if (stats.frames > 0) stats.maxGap = Math.max(stats.maxGap, now - stats.lastFrame);
    stats.lastFrame = now;
    stats.frames++;
    if (fallback) stats.fallbacks++;
  }

  private fail(error: unknown): void {
    const { stats } = this;
    const text = String((error instanceof Error && error.stack) || error);
    stats.errors++;
    if (text !== stats.lastError) this.options.onError(error);
    stats.lastError = text;
  }
}

const platform: Required<FramePumpOptions> = {
  hidden: () => document.hidden,
  clock: () => performance.now(),
  raf: (run) => requestAnimationFrame(run),
  caf: (handle) => cancelAnimationFrame(handle),
  timer: (run, ms) => setTimeout(run, ms),
  clear: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
  onError: (error) => console.error(error),
};
