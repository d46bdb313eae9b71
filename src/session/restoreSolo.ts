import type { Checkpoint } from '../battle/state/checkpoint';
import { drawCommands, formationUI } from '../map/commands/commandPanel';
import { terrain } from '../map/ground/battlefieldGround';
import { buildFacilities } from '../map/ground/facilityElements';
import { resetBattleView } from '../map/view/battleViewReset';
import { fullMap } from '../map/view/viewControls';
import { findElement, isOpen } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import type { BattleState } from '../records/battleTypes';
import { openDialogs, resumeLocalBattle } from './battleDialogs';
import { hostList } from './hosting/hostedLists';
import { switchHost } from './hosting/switchHostedBattle';
import { takeCommand } from './hosting/takeCommand';
import { readSolo, type SoloResumeRecord, saveError } from './localSave';
import { renderNetworkOpening } from './openingCue';
import { disposeState } from './releaseBattle';
import { leaveReplay } from './replayBridge';

/** Goes on with the suspended battle, or with the one that this device has saved. */
export async function restoreSolo(page: BattlePage, fromRoom: boolean): Promise<void> {
  leaveReplay(page);
  if (page.quietState && page.quietState === page.state) {
    continueBattle(page, fromRoom);
    return;
  }
  // It was handed over while the page was hidden. The save would bring it back a second time.
  const [hosted] = hostList(page);
  if (hosted) {
    switchHost(page, hosted, true);
    return;
  }
  if (!page.saveDB || page.lobbyUI?.active) return;
  const saved = await readSaved(page);
  // Reading takes a moment, in which the player may have gone elsewhere.
  const waits = fromRoom || isOpen('deploymentDialog');
  if (saved === undefined || !waits || page.lobbyUI?.active) return;
  let battle: BattleState;
  try {
    battle = rebuild(page, saved);
  } catch (error) {
    console.warn('The saved battle can not be restored:', error);
    const button = findElement('resumeSolo');
    if (button) button.textContent = '存档无法恢复';
    return;
  }
  display(page, battle);
  page.rewardToken = saved.token;
  page.rewardIdentity = saved.identity;
  page.resultPresented = false;
  page.nextSave = 0;
  drawBattle(page);
  continueBattle(page, fromRoom);
  renderNetworkOpening(page);
}

async function readSaved(page: BattlePage): Promise<SoloResumeRecord | undefined> {
  try {
    return await readSolo(page);
  } catch (error) {
    saveError(page, error);
    return undefined;
  }
}

/** Throws for a save that is damaged, or whose match the account has closed since. */
function rebuild({ M, account }: BattlePage, { record, token }: SoloResumeRecord): BattleState {
  if (!token || account.currentMatch?.token !== token) throw new Error('该局已结束');
  if (!('side' in record) || record.side !== 1) return M.restoreCheckpoint(record as Checkpoint);
  const drills = globalThis.OrvaneRiVoLocalSide;
  if (!drills) throw new Error('This page has no local drills');
  return drills.create(M, record.access, record.preferences, record);
}

function display(page: BattlePage, battle: BattleState): void {
  if (!hostList(page).includes(page.state)) disposeState(page, page.state);
  page.state = battle;
  takeCommand(page, battle);
}

function drawBattle(page: BattlePage): void {
  resetBattleView(page);
  terrain(page);
  page.scene?.refreshTexture(true);
  buildFacilities(page);
  formationUI(page);
  drawCommands(page);
  fullMap(page);
}

function continueBattle(page: BattlePage, fromRoom: boolean): void {
  const session = page.state.localSession;
  if (session) page.lobbyUI?.resumeLocal(session.access);
  if (fromRoom) for (const dialog of openDialogs()) dialog.close();
  resumeLocalBattle(page);
}
