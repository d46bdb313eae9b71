import type { BattleState } from '../../records/battleTypes';

/** Battles that go on under the computer without being shown. */
export interface HostingHandle {
  /** In the order in which they came. */
  readonly matches: readonly BattleState[];
  /** Those that are stepped. */
  readonly running: readonly BattleState[];
  readonly paused: WeakSet<BattleState>;
  /** Whether the battle was taken. */
  add(state: BattleState, options?: { paused?: boolean }): boolean;
  /** Gives a battle back to whoever asks for it. */
  take(state: BattleState): BattleState;
  end(state: BattleState): void;
  endAll(): void;
  readonly closed: boolean;
  /** For good: it takes no battle any more. */
  close(): void;
}
