/*
 * Sets up the battle page in one synchronous pass and then opens the launch screen when host intro
 * and login allow it. A single page record is handed to nearly every step, and steps store their
 * handles in it (setup, audio, lobbyUI, tacticalUI, debrief, historyUI), so later steps and event
 * handlers find each other there. Handlers read the record when they run, not when they are bound.
 * Choices in the setup module flow back through onSetupChanged into the page and the current
 * battle state.
 */
import { OrvaneRiVoDesignModel } from '../battle/battleModel';
import { installCleanScreen } from '../map/cleanScreen/commandCleanScreen';
import { onEscape } from '../map/commands/cancelOrder';
import { drawCommands, formationUI } from '../map/commands/commandPanel';
import { installCameraInput } from '../map/gestures/mapPointerInput';
import { terrain } from '../map/ground/battlefieldGround';
import { buildFacilities } from '../map/ground/facilityElements';
import { mountOfficerControls } from '../map/orders/officerControls';
import { applyPersonalCurrent } from '../map/orders/personalLoadout';
import { mountQuickButtons } from '../map/orders/quickOrderButtons';
import { mountMarkerBar } from '../map/signals/markerBar';
import { setZoom } from '../map/view/viewControls';
import { mount as mountNetwork } from '../network/world/networkSession';
import { isOpen, openDialogs } from '../page/dialogs';
import type { DeploymentPreferences } from '../page/handles/panelHandles';
import { iconify } from '../page/icons';
import { installPromptSwitch } from '../page/notices';
import { redrawView } from '../page/pageActivity';
import { element } from '../page/pageElements';
import type { BattlePage } from '../page/pageState';
import type { TerminalAccount } from '../profile/account/terminalAccount';
import { mountCareer } from '../profile/careerView/careerDialog';
import { whenLoggedIn } from '../profile/platform/pageAccount';
import { mountTacticsPanel } from '../profile/tactics/regimentTacticsPanel';
import type { BattleState } from '../records/battleTypes';
import { mountLibrary } from '../replay/library/mountLibrary';
import { performance as performanceSettings } from '../rules/settings/gameSettings';
import { resetGuide } from '../screens/guide/beginnerGuide';
import { mountImmersiveMode } from '../screens/panels/immersiveMode';
import { mountPerformancePanel } from '../screens/performance/performancePanel';
import { mountReference } from '../screens/reference/referencePanel';
import { AudioEngine } from '../sound/audioEngine';
import { deploymentDialog, launchDialog } from './battleDialogs';
import { controlsBridge } from './controlsBridge';
import { createPage } from './createPage';
import { installTelemetrySwitch } from './frame/telemetryReadout';
import { mountHosting, wireHosting } from './hosting/hostingControls';
import { mountDisplay } from './hud/displayModule';
import { updateFactions } from './hud/factionPanel';
import { openLocalSave } from './localSave';
import { installLifecycle } from './pageLifecycle';
import { onRoomSolo } from './rematch';
import { replayBridge } from './replayBridge';
import { resetMatch } from './resetBattle';
import { openScene } from './sceneSwitching';
import { mount as mountSetup } from './setupModule';
import { gameBridge } from './sharedBattle/gameBridge';
import { answerCloseRequests } from './wiring/closeRequests';
import { wireDemoPanel } from './wiring/demoPanel';
import { wireEventFollow } from './wiring/eventFollowSwitch';
import { wireHost } from './wiring/hostControls';
import { followSoundFocus } from './wiring/soundFocus';
import { showVersion } from './wiring/versionLabels';
import { mountVolumePanel } from './wiring/volumePanel';
import { publishInterface } from './wiring/windowInterface';
import { wireControls } from './wiring/wireControls';

/**
 * Builds the battle page, once, when its markup stands. The order matters: later steps find what earlier ones
 * made. No battle runs yet; the first frame comes with the first battle.
 */
export function startPage(account: TerminalAccount): BattlePage {
  mountDisplay();
  const page = createPage(account);
  installCleanScreen(page);
  mountMarkerBar(page);
  installPromptSwitch(resetGuide);
  installTelemetrySwitch(page);
  openLocalSave(page);
  mountQuickButtons(page);
  mountOfficerControls(page);
  // The event reaches the page through window, so whoever sends it needs no reference to the page
  // record.
  window.addEventListener('orv-room-solo', () => onRoomSolo(page));
  page.setup = mountSetup({
    model: OrvaneRiVoDesignModel,
    // May run before mountSetup has returned, so page.setup need not be assigned yet when it is
    // called.
    changed: (chosen) => onSetupChanged(page, chosen),
  });
  mountCareer();
  terrain(page);
  buildFacilities(page);
  mountScene(page);
  // Has to stand before mountVolumePanel, which looks at page.audio once: without it the sound
  // button is hidden and no panel is made.
  mountSoundAndControls(page);
  drawCommands(page);
  formationUI(page);
  setZoom(page, 1);
  page.lobbyUI = mountNetwork(gameBridge(page));

  // Some handles that these handlers use, such as debrief and historyUI, are assigned further
  // down. That works because the handlers look them up at the moment of the click, with optional
  // chaining.
  wireControls(page);
  answerCloseRequests(page);
  page.tacticalUI = mountTacticsPanel({
    // A function and not the state itself, so the panel gets whichever battle the page holds when
    // it asks.
    getState: () => page.state,
    model: OrvaneRiVoDesignModel,
    changed: (loadout) => applyPersonalCurrent(page, loadout),
  });
  wireHost(page);
  installCameraInput(page);
  mountImmersiveMode();
  wireHosting(page);
  wireDemoPanel(page);
  mountVolumePanel(page);
  wireEventFollow(page);
  showVersion();
  page.debrief = mountReference({
    getState: () => page.state,
    restart: () => resetMatch(page, deploymentDialog),
  });
  page.historyUI = mountLibrary(replayBridge(page));
  mountHosting(page);

  // Each keydown that bubbles up to the document is passed on, whatever the key. An Escape that
  // answerCloseRequests has handled arrives here too, since preventDefault does not stop bubbling.
  document.addEventListener('keydown', (event) => onEscape(page, event));
  // Besides real size changes, the observer reports once soon after observing begins if the
  // element has a size, so a redraw comes without any resize.
  new ResizeObserver(() => redrawView(page)).observe(element('mapShell'));
  installLifecycle(page);
  followSoundFocus(page);
  iconify();
  publishInterface(page);
  // Not awaited: the caller gets the finished page record while the launch screen is still
  // waiting.
  void openLaunch(page);
  return page;
}

/** The performance panel chooses the mode when it mounts. */
function mountScene(page: BattlePage): void {
  if (performanceSettings.threeMode !== 'off') openScene(page);
}

/**
 * The engine takes the camera object as it is but the state through a function, so a battle that
 * replaces page.state later is the one it reads.
 */
function mountSoundAndControls(page: BattlePage): void {
  page.audio = new AudioEngine(page.camera, () => page.state);
  page.performanceControls = mountPerformancePanel(controlsBridge(page));
}

/** Also comes while the dialog is still being mounted. */
function onSetupChanged(page: BattlePage, chosen: DeploymentPreferences): void {
  page.setupCount = chosen.count;
  page.setupFaction = chosen.faction;
  // The count and the player's faction belong to the page, the enemy's faction to the battle, so
  // that one is written into the state in place. updateFactions comes after all three are set.
  const battle: BattleState = page.state;
  battle.setupEnemyFaction = chosen.enemyFaction;
  updateFactions(page);
  // lobbyUI is still empty while the setup module mounts, because mountNetwork runs later in
  // startPage; that early call simply skips the sync.
  page.lobbyUI?.syncDeployment();
}

/**
 * Waits for both the intro and the login, in whichever order they finish. On a page without a host
 * the first entry is undefined, which Promise.all counts as done, so only the login is waited for.
 */
async function openLaunch(page: BattlePage): Promise<void> {
  await Promise.all([globalThis.OrvaneRiVoPlatform?.whenLaunchIntroReady(), whenLoggedIn()]);
  showLaunch(page);
}

/**
 * Calls itself again when the account dialog closes, and then judges the open dialogs afresh. With
 * two dialogs open, the account dialog among them, it does not wait.
 */
function showLaunch(page: BattlePage): void {
  const [first, second] = openDialogs();
  if (first?.id === 'accountDialog' && !second) {
    // It was quicker than the host's intro. Behind it there must not be an empty field.
    first.addEventListener('close', () => showLaunch(page), { once: true });
    return;
  }
  // Reached only when nothing has to be waited for, so the class stays on the body as long as the
  // account dialog stands alone.
  document.body.classList.remove('unopened');
  // The launch dialog opens only over a battle not yet begun and with no other dialog in the way.
  // In the remaining cases the host's intro is stopped here, unless the launch dialog is already
  // open.
  if (page.state.phase === 'deployment' && !first) launchDialog(page);
  else if (!isOpen('launchDialog')) globalThis.OrvaneRiVoPlatform?.stopLaunchIntro();
}
