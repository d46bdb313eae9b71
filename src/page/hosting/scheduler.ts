// @ts-nocheck Skeleton: the members are agreed, the code is being written.
import type { BattleModel } from '../../battle/battleModel';
import type { BattleState } from '../../battle/state/battleTypes';
import type { BattleRecorder } from '../../replay/library/historyHandles';

/** Battles that go on without being shown. */
export class Scheduler {
  matches: BattleState[] = [];
  running: BattleState[] = [];
  paused = new WeakSet<BattleState>();
  closed = false;
  constructor(
    readonly model: BattleModel,
    readonly archive: BattleRecorder | null,
    readonly changed: (match?: BattleState, error?: unknown) => void,
    readonly options: object = {},
  ) {}
  /** Whether the battle was taken. */
  add(state: BattleState, options: { paused?: boolean } = {}): boolean {
    return false;
  }
  wake(): void {}
  take(state: BattleState): BattleState {
    return state;
  }
  end(state: BattleState): void {}
  endAll(): void {}
  close(): void {
    this.closed = true;
  }
}
