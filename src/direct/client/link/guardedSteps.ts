import type { NamedTimers } from '../namedTimers';

/** The link that waits. */
interface WaitingLink {
  readonly timers: NamedTimers;
  isClosed(): boolean;
  close(reason: string): void;
}

/** Lets a link wait for the browser, but neither for ever nor beyond its own end. */
export interface GuardedSteps {
  /** `ends`: a step that takes longer than `limit` ms ends the link. */
  run<Result>(
    work: () => Result | PromiseLike<Result>,
    limit: number,
    late: string,
    ends?: boolean,
  ): Promise<Result>;
  rejectAll(reason: string): void;
}

export function createSteps(link: WaitingLink): GuardedSteps {
  const waits = new Set<(error: Error) => void>();
  return {
    run(work, limit, late, ends = true) {
      if (link.isClosed()) return Promise.reject(new Error('RTC closed'));
      const name = Symbol(late);
      let stop: (error: Error) => void = () => {};
      const stopped = new Promise<never>((_, reject) => {
        stop = reject;
      });
      waits.add(stop);
      link.timers.start(name, limit, () => {
        stop(new Error(late));
        if (ends) link.close(late);
      });
      const done = new Promise<Awaited<ReturnType<typeof work>>>((resolve) => resolve(work() as never));
      return Promise.race([done, stopped]).finally(() => {
        waits.delete(stop);
        link.timers.stop(name);
      });
    },
    rejectAll(reason) {
      for (const stop of waits) stop(new Error(reason));
      waits.clear();
    },
  };
}
