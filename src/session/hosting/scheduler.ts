import type { BattleModel } from '../../battle/battleModel';
import type { BattleRecorder } from '../../page/handles/historyHandles';
import type { HostingHandle } from '../../page/handles/hostingHandles';
import type { BattleState } from '../../records/battleTypes';
import { reasonOf } from '../../rules/reasonOf';
import { BATTLE_STEP } from '../frame/stepBattle';

export interface SchedulerOptions {
  schedule?: (run: () => void) => unknown;
  cancel?: (handle: unknown) => void;
  /** Whether a battle can still be seen: one that ends while it is shown keeps its forces. */
  isShown?: (state: BattleState) => boolean;
}

/** ms from one step to the next. */
const PERIOD = 50;
/**
 * A battle that only waits for its player counts as handed over too. But officers would deal his army out anew, and he
 * is to find it as he left it.
 */
const WAITING = Object.freeze({ persona: '', nextOrder: Number.POSITIVE_INFINITY, level: 0 });

/**
 * Battles that go on without being shown, under the computer: one step of one battle at a time, in turn, so that
 * they never take more from the page than that. Members of the model are looked up at each call.
 */
export class Scheduler implements HostingHandle {
  readonly matches: BattleState[] = [];
  readonly running: BattleState[] = [];
  readonly paused = new WeakSet<BattleState>();
  closed = false;
  private cursor = 0;
  private timer: unknown = null;
  private readonly options: Required<SchedulerOptions>;

  constructor(
    private readonly model: BattleModel,
    private readonly archive: BattleRecorder | null,
    /** Hears of every change of the lists, and of a battle that had to be ended by a failure. */
    private readonly changed: (match?: BattleState, error?: string) => void,
    options: SchedulerOptions = {},
  ) {
    this.options = { ...platform, ...options };
  }

  add(state: BattleState, { paused = false } = {}): boolean {
    if (this.closed || state.phase !== 'running' || this.matches.includes(state)) return false;
    if (paused) state.delegated ??= WAITING;
    else this.model.delegate(state);
    state.hostedEver = true;
    this.archive?.resume(state);
    this.model.cleanup(state.localSession?.raw ?? state, true);
    this.matches.push(state);
    if (paused) this.paused.add(state);
    else this.running.push(state);
    this.changed();
    this.wake();
    return true;
  }

  /** Sees to it that the next step comes. */
  wake(): void {
    if (this.timer !== null || this.closed || this.running.length === 0) return;
    this.timer = this.options.schedule(() => {
      this.timer = null;
      this.tick();
      this.wake();
    });
  }

  tick(): void {
    if (this.closed || this.running.length === 0) return;
    this.cursor %= this.running.length;
    const state = this.running[this.cursor++];
    try {
      if (state.localSession) state.localSession.tick(BATTLE_STEP);
      else this.model.stepDelegated(state, BATTLE_STEP);
      this.archive?.sample(state);
      if (state.result || state.phase !== 'running') this.end(state);
    } catch (error) {
      this.end(state);
      this.changed(state, reasonOf(error));
    }
  }

  take(state: BattleState): BattleState {
    remove(this.matches, state);
    remove(this.running, state);
    this.paused.delete(state);
    if (state.delegated === WAITING) state.delegated = null;
    if (this.running.length === 0) this.cancelTask();
    this.changed();
    return state;
  }

  end(state: BattleState): void {
    this.take(state);
    try {
      this.archive?.finish(state);
    } catch (error) {
      // What broke the battle may break its recording too; the other battles go on.
      console.warn('回看保存未完成', error);
    }
    if (!this.options.isShown(state)) this.dispose(state);
    this.changed();
  }

  endAll(): void {
    for (const state of [...this.matches]) this.end(state);
  }

  close(): void {
    this.closed = true;
    this.endAll();
    this.cancelTask();
  }

  private dispose(state: BattleState): void {
    if (state.localSession) state.localSession.dispose();
    else this.model.dispose(state);
  }

  private cancelTask(): void {
    if (this.timer === null) return;
    this.options.cancel(this.timer);
    this.timer = null;
  }
}

const platform: Required<SchedulerOptions> = {
  schedule: (run) => setTimeout(run, PERIOD),
  cancel: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
  isShown: () => false,
};

function remove(list: BattleState[], state: BattleState): void {
  const index = list.indexOf(state);
  if (index >= 0) list.splice(index, 1);
}
