/*
 * Passes a frame's time to at most one driver, chosen by the kind of battle. Drills and local
 * battles turn uneven frame times into equal steps: `page.accumulator` collects the time and
 * carries what is left into the next frame.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import type { BattlePage } from '../../page/pageState';
import { renderNetworkOpening } from '../openingCue';
import { finishRecording } from '../releaseBattle';

/** Battle seconds of one step. */
export const BATTLE_STEP = 0.05;

/** Moves on whatever drives the battle on display. `dt` in seconds, `now` in page ms. */
export function advanceBattle(page: BattlePage, dt: number, now: number): void {
  // A replay is asked for first, and it alone runs on without regard to `paused`.
  const { state, paused } = page;
  if (state.isReplay) {
    page.historyUI?.tick(dt);
  } else if (state.localSession) {
    if (!paused && !state.result) tickDrill(page, dt);
  } else if (state.network) {
    if (!paused) page.networkMotion.tick(now);
  } else if (!paused && state.phase === 'running') {
    stepLocalBattle(page, dt);
  }
}

function tickDrill(page: BattlePage, dt: number): void {
  page.accumulator += dt;
  while (page.accumulator >= BATTLE_STEP) {
    page.accumulator -= BATTLE_STEP;
    page.state.localSession?.tick(BATTLE_STEP);
  }
  // Drawn once per frame, even when the time did not suffice for a step.
  renderNetworkOpening(page);
}

function stepLocalBattle(page: BattlePage, dt: number): void {
  const { state } = page;
  page.accumulator += dt;
  while (page.accumulator >= BATTLE_STEP) {
    page.accumulator -= BATTLE_STEP;
    if (state.delegated) OrvaneRiVoDesignModel.stepDelegated(state, BATTLE_STEP);
    else OrvaneRiVoDesignModel.step(state, BATTLE_STEP);
    page.historyUI?.archive.sample(state);
    // Looked at after sampling, so the deciding step is still in the recording.
    if (state.result) {
      finishRecording(page, state);
      return;
    }
  }
}
