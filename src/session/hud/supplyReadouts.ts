/*
 * Tells the player when support arrives and how many waves remain. Two functions return texts for
 * different places, each with its own clock and wording; the third compares wave counts between
 * passes, remembered on the page, and raises a notice when one has been added.
 */
import { supplyAvailable, supplyEra } from '../../battle/research/supplyEra';
import { reinforcementInterval } from '../../battle/state/battleTables';
import { time } from '../../page/clockText';
import { showBattleNotice } from '../../page/notices';
import type { BattlePage } from '../../page/pageState';
import { supplyRemaining } from '../../page/presentation/viewerTeams';
import type { BattleState } from '../../records/battleTypes';

/** Under the battle clock: when the next wave comes; empty while no battle runs. */
export function supplyCountdown(state: BattleState): string {
  if (state.phase !== 'running') return '';
  if (!supplyAvailable(state)) return '军援已用完';
  const clock = state.reinforcementClocks?.[0] ?? 0;
  const interval = reinforcementInterval(supplyEra(state, 0));
  // The clock runs from 0 to 100 percent of the interval: at 75 with an interval of 60 seconds, 15
  // are left. A missing clock counts as 0, the whole interval.
  const seconds = Math.max(0, Math.ceil(((100 - clock) * interval) / 100));
  return `${supplyRemaining(state)}次 · 军援 ${seconds}s`;
}

/** In the command panel. */
export function supplyClock(state: BattleState): string {
  if (!supplyAvailable(state)) return '军援已发完';
  const seconds = Math.ceil(state.nextReinforcement - state.elapsed);
  return `${supplyRemaining(state)}次 · ${time(seconds)}`;
}

/** Says after each wave how many are left. */
export function noticeSupply(page: BattlePage): void {
  const { state } = page;
  if (state.phase !== 'running' || state.isReplay || state.network?.spectator) return;
  // The era choice of team 0 decides which counter holds its waves; a missing counter is 0.
  const waves = (state.eraChoices?.[0] === '1970' ? state.batchId : state.modernBatches?.[0]) ?? 0;
  // For a state object not seen before, the present count is just stored, so joining a battle late
  // announces no old waves.
  if (page.supplyNoticeState !== state) {
    page.supplyNoticeState = state;
    page.supplyNoticeBatch = waves;
    return;
  }
  // A missing limit becomes -1, which suppresses the notice.
  const limit = state.deploymentLimits?.modernWaves ?? -1;
  if (waves <= page.supplyNoticeBatch || limit < 0) return;
  page.supplyNoticeBatch = waves;
  // With a limit of 5, the second wave announces 3 more.
  showBattleNotice(page, `你还有${Math.max(0, limit - waves)}次军援`, 'supply');
}
