// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattlePage } from './pageState';

/** Suspends the battle on display: every dialog does so first. Only `activateBattle` ends it. */
export function quietBattle(page: BattlePage): void {
  page.battleQuiet = true;
  page.paused = true;
  page.accumulator = 0;
  page.framePump.stop();
}
