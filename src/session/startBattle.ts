import { personaProfile, rollProfile } from '../ai/opponent/personas';
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { displayName } from '../battle/match/matchResult';
import { applyPersonal } from '../battle/officers/personalProfiles';
import { askForGoals } from '../page/deploymentCue';
import { closeDialogs, isOpen } from '../page/dialogs';
import type { DeploymentPreferences } from '../page/handles/panelHandles';
import { element, findElement } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import { status } from '../page/statusLine';
import type { BattleState } from '../records/battleTypes';
import { get as mapTheme } from '../rules/battlefield/mapThemes';
import { reasonOf } from '../rules/reasonOf';
import { activateBattle } from './activateBattle';
import { updateUI } from './hud/hudPass';
import { writeSolo } from './localSave';
import { beginPointsMatch } from './matchToken';
import { pause } from './pauseBattle';
import { leaveReplay } from './replayBridge';
import { startAfresh } from './resetBattle';
import { showBattle } from './showBattle';
import { startDialog, startNotice } from './startNotice';
import { waitingGuests } from './waitingGuests';

const START_BUTTONS = ['launchStart', 'deployButton'];

/** A start from one of the dialogs: whatever is on display makes room for a new battle. */
export function requestStart(page: BattlePage): void {
  if (page.startingBattle) return;
  page.startingBattle = true;
  setStartBusy(true);
  const origin = startDialog();
  startNotice(page, '正在准备开战', origin);
  const guests = origin?.id === 'deploymentDialog' ? waitingGuests(page) : 0;
  try {
    leaveReplay(page);
    dropKeptBattle(page);
    if (page.state.phase !== 'deployment' || page.state.network) startAfresh(page);
    // The fresh field may have been laid out behind the dialogs, and knows nothing of what the panel shows.
    else page.performanceControls?.reset();
    deploy(page);
    startNotice(page, '');
    // He may have thought that this begins the battle with them.
    if (guests > 0) status(page, '单机作战', `房间里还有${guests}位玩家等你在大厅开战`, 'warning');
  } catch (error) {
    console.error(error);
    const reason = reasonOf(error);
    startNotice(page, origin && isOpen(origin.id) ? `作战未开始：${reason}` : '', origin);
  } finally {
    page.startingBattle = false;
    setStartBusy(false);
  }
}

/** Straight into a battle, with a drawn opponent and without a look at earlier choices. */
export function quickStart(page: BattlePage): void {
  page.setup?.reset({ quick: true });
  requestStart(page);
}

/** The battle that goes on while its player is in a room. Taken out of hosting, the next reset discards it. */
export function dropKeptBattle(page: BattlePage): void {
  if (!page.keptForRoom) return;
  page.hosting?.take(page.state);
  page.keptForRoom = false;
}

/** Makes the fresh battle on display the player's: as he set it up, with his regiments waiting for their goals. */
export function deploy(page: BattlePage, preferences = chosenPreferences(page)): void {
  if (!preferences?.count || !preferences.faction) return;
  const state: BattleState = page.state;
  applyPreferences(state, preferences);
  if (!OrvaneRiVoDesignModel.start(state, preferences.count, preferences.faction)) return;

  page.hosting?.endAll();
  applyPersonal(state, 0, null, preferences.personal ?? page.account.loadout(), true);
  for (const actor of state.actorIndex.values()) if (actor.team === 0) actor.paint = state.playerPaint;

  showBattle(page, state);
  // It may have something to tell, and a battle that is put on display takes the notices of the last one away.
  beginPointsMatch(page, state.localRoom ? `${state.localRoom}:${state.localSeed}` : null);
  if (!state.localRoom) page.lobbyUI?.endHomeDrill();
  page.nextSave = 0;
  writeSolo(page);
  activateBattle(page);
  page.audio?.startCue();
  closeDialogs('launchDialog', 'deploymentDialog');
  pause(page, false);
  updateUI(page);
  askForGoals(page);
}

function chosenPreferences(page: BattlePage): DeploymentPreferences | null {
  const { setup, setupCount, setupFaction } = page;
  if (!setup || !setupCount || !setupFaction) return null;
  return { ...setup.get(), count: setupCount, faction: setupFaction };
}

function applyPreferences(state: BattleState, chosen: DeploymentPreferences): void {
  Object.assign(state, {
    setupEnemyFaction: chosen.enemyFaction,
    playerPaint: chosen.paint || 'default',
    eraChoices: [chosen.ownEra || 'cross', chosen.enemyEra || 'cross'],
    deploymentLimits: {
      artillery: chosen.artillery,
      rocket: chosen.rocket,
      scouts: chosen.scouts,
      modernWaves: chosen.modernWaves,
    },
    mapId: mapTheme(chosen.mapId).id,
    initialStrategy: chosen.strategy,
    opponentPersona: chosen.persona,
    aiProfile: personaProfile(chosen.persona) ?? rollProfile(),
    aiEnabled: true,
    playerName: displayName(playerNameBox()),
  } satisfies Partial<BattleState>);
}

function playerNameBox(): string {
  return element('playerName', HTMLInputElement).value;
}

function setStartBusy(busy: boolean): void {
  for (const id of START_BUTTONS) {
    const button = findElement(id);
    if (!(button instanceof HTMLButtonElement)) continue;
    button.disabled = busy;
    button.ariaBusy = String(busy);
  }
}
