import type { TimedRenderer } from '../../page/handles/frameHandles';

/** ms from one measurement to the next. */
const PERIOD = 250;
const MOST_QUERIES = 4;

/** The members of the timer extension that the library's types leave out. */
interface TimerExtension {
  readonly TIME_ELAPSED_EXT: number;
  readonly GPU_DISJOINT_EXT: number;
}

/** Asks the graphics card how long it took for a frame, and reads the answers without waiting for them. */
export class GpuTimer {
  /** Of the last measured frame; null without a valid measurement. */
  ms: number | null = null;
  /** Ended queries whose result is still to come, oldest first. */
  private readonly queries: WebGLQuery[] = [];
  private open: WebGLQuery | null = null;
  private context: WebGL2RenderingContext | null = null;
  private extension: TimerExtension | null = null;
  private nextAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly clock: () => number) {}

  begin(renderer: TimedRenderer | null): void {
    const now = this.clock();
    if (!renderer || now < this.nextAt) return;
    this.nextAt = now + PERIOD;
    this.follow(renderer.getContext() as WebGL2RenderingContext);
    const { context, extension } = this;
    if (!context || !extension || context.isContextLost()) return;
    this.readResults(context, extension);
    if (this.open || this.queries.length >= MOST_QUERIES) return;
    this.open = context.createQuery();
    if (this.open) context.beginQuery(extension.TIME_ELAPSED_EXT, this.open);
  }

  end(): void {
    const { context, extension, open } = this;
    if (!context || !extension || !open) return;
    context.endQuery(extension.TIME_ELAPSED_EXT);
    this.queries.push(open);
    this.open = null;
  }

  dispose(): void {
    this.end();
    for (const query of this.queries) this.context?.deleteQuery(query);
    this.queries.length = 0;
    this.context = null;
    this.extension = null;
    this.ms = null;
  }

  /** A view that was made anew has a context of its own; queries of the old one went with it. */
  private follow(context: WebGL2RenderingContext): void {
    if (context === this.context) return;
    this.queries.length = 0;
    this.open = null;
    this.context = context;
    this.extension = context.getExtension('EXT_disjoint_timer_query_webgl2');
  }

  private readResults(context: WebGL2RenderingContext, extension: TimerExtension): void {
    const disjoint: boolean = context.getParameter(extension.GPU_DISJOINT_EXT);
    while (this.queries.length > 0) {
      const [query] = this.queries;
      if (!context.getQueryParameter(query, context.QUERY_RESULT_AVAILABLE)) break;
      if (!disjoint) this.ms = context.getQueryParameter(query, context.QUERY_RESULT) / 1e6;
      context.deleteQuery(query);
      this.queries.shift();
    }
    if (disjoint) this.ms = null;
  }
}
