import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import type { BattlePage } from '../page/pageState';
import type { BattleState } from '../records/battleTypes';

/** The battle on display makes room for another one, or has just done so; hosting keeps what it has. */
export function releaseShown(page: BattlePage, battle: BattleState): void {
  if (!page.hosting?.matches.includes(battle)) disposeState(page, battle);
}

/** Releases a battle that is no longer shown and that nobody keeps. */
export function disposeState(page: BattlePage, battle: BattleState): void {
  if (!battle.localSession) {
    OrvaneRiVoDesignModel.dispose(battle);
    return;
  }
  // The drill disposes of the battle below its view, but the recording belongs to the view.
  finishRecording(page, battle);
  battle.localSession.dispose();
}

export function finishRecording(page: BattlePage, battle: BattleState): void {
  try {
    page.historyUI?.archive.finish(battle);
  } catch (error) {
    console.warn('回看保存未完成', error);
  }
}
