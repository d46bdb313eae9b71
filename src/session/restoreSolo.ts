import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { advance } from '../battle/match/battleStep';
import { restoreCheckpoint } from '../battle/state/checkpoint';
import { createDrill } from '../network/drill/localDrill';
import { askForGoals } from '../page/deploymentCue';
import { closeDialogs, isOpen, openDialogs } from '../page/dialogs';
import { isServerBattle, redrawView, wake } from '../page/pageActivity';
import type { BattlePage } from '../page/pageState';
import type { BattleState } from '../records/battleTypes';
import { activateBattle, rejoinDrill } from './activateBattle';
import { deploymentDialog } from './battleDialogs';
import { hostList } from './hosting/hostedBattles';
import { switchHost } from './hosting/switchHostedBattle';
import { takeBack } from './hosting/takeBack';
import { updateUI } from './hud/hudPass';
import { isOpenMatch, readSolo, reclaimSave, type SoloResumeRecord, saveError } from './localSave';
import { claimMatch, goesOnElsewhere } from './matchClaim';
import { renderNetworkOpening } from './openingCue';
import { pause } from './pauseBattle';
import { releaseShown } from './releaseBattle';
import { leaveReplay } from './replayBridge';
import { resetMatch } from './resetBattle';
import { showResume } from './resumeButton';
import { networkBattle } from './sharedBattle/networkBattle';
import { showFreshBattle } from './sharedBattle/roomReturn';
import { showBattle } from './showBattle';

/** Battle seconds: what a battle does now and then it mostly does once a second. */
const TRIAL = 1;

/**
 * Goes on with the suspended battle, or with the one that this device has saved. `dialog`: where the player asked for
 * it, and waits; null when he comes from the rooms.
 */
export async function restoreSolo(page: BattlePage, dialog: string | null): Promise<void> {
  leaveReplay(page);
  if (page.quietState && page.quietState === page.state) {
    continueBattle(page, dialog);
    void reclaimSave(page);
    return;
  }
  // It was handed over while the page was hidden. The save would bring it back a second time.
  const [hosted] = hostList(page);
  if (hosted) {
    switchHost(page, hosted, true);
    return;
  }
  // Reading takes a moment, in which the player may have gone elsewhere.
  await restoreSaved(page, dialog, () => dialog === null || isOpen(dialog));
}

/** Goes on with what this device has saved, if it is what the player wants once it is read. Answers whether it does. */
export async function restoreSaved(
  page: BattlePage,
  dialog: string | null,
  isWanted: (saved: SoloResumeRecord) => boolean,
): Promise<boolean> {
  if (!page.saveDB || page.lobbyUI?.active) return false;
  const saved = await readSaved(page);
  if (saved === undefined || !isWanted(saved) || page.lobbyUI?.active) return false;
  if (!replaceShown(page, saved)) return false;
  // As when a battle begins: one that stayed in the list would later be saved in the place of this one.
  page.hosting?.endAll();
  page.rewardToken = saved.token;
  page.rewardIdentity = saved.identity;
  claimMatch(page, saved.token);
  page.nextSave = 0;
  continueBattle(page, dialog);
  renderNetworkOpening(page);
  return true;
}

/**
 * Once the player has gone on with the battle of this page on another one, only that and the save have it as he left it.
 * The older state here must neither go on nor be saved: the choices before a battle offer him the newer one.
 */
export function followOtherPages(page: BattlePage): void {
  if (!goesOnElsewhere(page) && !isLeftUnbegun(page)) return;
  page.rewardToken = null;
  page.keptForRoom = false;
  page.quietState = null;
  page.hosting?.endAll();
  const shown = networkBattle(page);
  if (isServerBattle(shown) || shown.phase === 'deployment') return;
  if (page.battleQuiet) {
    // The dialog or the rooms over it stay. A hidden page opens the choices when he is back.
    leaveReplay(page);
    showFreshBattle(page);
    showResume(page);
  } else resetMatch(page, deploymentDialog);
}

/** Before its first goals the player has begun another battle elsewhere. This one could not be saved any more. */
function isLeftUnbegun(page: BattlePage): boolean {
  const { account, rewardToken } = page;
  if (networkBattle(page).phase !== 'targeting' || rewardToken === null) return false;
  return !isOpenMatch(page, rewardToken) && account.currentMatch !== null;
}

async function readSaved(page: BattlePage): Promise<SoloResumeRecord | undefined> {
  try {
    return await readSolo(page);
  } catch (error) {
    saveError(page, error);
    return undefined;
  }
}

/** The battle on display is closed only when the saved one stands in its place. */
function replaceShown(page: BattlePage, saved: SoloResumeRecord): boolean {
  const shown = page.state;
  try {
    const battle = rebuild(page, saved);
    showBattle(page, battle);
    takeBack(page);
  } catch (error) {
    console.warn('The saved battle can not be restored:', error);
    if (page.state !== shown) showBattle(page, shown);
    page.saveRefused = true;
    showResume(page);
    return false;
  }
  releaseShown(page, shown);
  return true;
}

/** Throws for a save that is damaged, or whose match the account has closed since. */
function rebuild(page: BattlePage, { record, token }: SoloResumeRecord): BattleState {
  if (!isOpenMatch(page, token)) throw new Error('该局已结束');
  if (!('side' in record)) {
    // Damage may show only when a battle runs: a copy goes first.
    advance(restoreCheckpoint(structuredClone(record)), TRIAL);
    return restoreCheckpoint(record);
  }
  return createDrill(OrvaneRiVoDesignModel, record.access, record.preferences, record);
}

function continueBattle(page: BattlePage, dialog: string | null): void {
  rejoinDrill(page);
  if (dialog === null) for (const open of openDialogs()) open.close();
  resumeLocalBattle(page);
}

/** The battle on display goes on, whatever dialog lay over it. */
export function resumeLocalBattle(page: BattlePage): void {
  closeDialogs('launchDialog', 'deploymentDialog', 'resultDialog');
  activateBattle(page);
  pause(page, false);
  askForGoals(page);
  updateUI(page);
  redrawView(page);
  wake(page);
}
