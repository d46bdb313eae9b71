/*
 * Builds the object through which the page deals with whatever hosts it. The address is read into
 * modes once, one platform record is made from them, and that same record is bound into most
 * functions of the result, so storage, counters, battle checks and the ways out share one state
 * and callers needn't pass it. Before the object is returned, stored choices are brought back and
 * the buttons that leave the game are shown or hidden.
 */
import type { GameBridge } from '../network/gameBridge';
import type { HostIntegration } from '../page/handles/hostModules';
import { findElement } from '../page/pageElements';
import { bindLaunchWorld } from './entryButtons';
import { prepareIntro } from './launchIntro';
import { exitPlatform, goOnline, returnPlatform } from './leaveGame';
import { mountInfo, mountOffline } from './offlineMode';
import { openOfflinePanel } from './offlinePanel';
import { bindPanelSwipe } from './panelSwipe';
import { readModes } from './platformModes';
import { createPlatformPage, type PlatformPage } from './platformPage';
import { openMirror } from './preferenceMirror';
import { refreshCounts } from './wishCounter';
import { beforeWorld, checkLobby } from './worldStatus';

/** The page's way to its host. It opens before all other modules, which read what it restores. */
export function openPlatform(): HostIntegration {
  const modes = readModes(location);
  const platform = createPlatformPage(modes);
  // The host's store is read synchronously, so its texts lie in the page's storage before the
  // intro is prepared and before the caller goes on.
  openMirror(platform);
  showWaysOut(platform);
  const intro = prepareIntro(platform);
  const openPanel = (reason?: string) => openOfflinePanel(platform, reason);
  return {
    offline: modes.offline,
    nativeWindows: modes.nativeWindows,
    mountInfo: (bridge: GameBridge) => mountInfo(platform, bridge),
    mountOffline: (bridge: GameBridge) => mountOffline(platform, bridge),
    beforeWorld: (current, quiet) => beforeWorld(platform, openPanel, current, quiet),
    checkLobby: (current: () => boolean, source?: string, budget?: number, retry?: boolean) =>
      checkLobby(platform, current, source, budget, retry),
    bindLaunchWorld: (open) => bindLaunchWorld(platform, open),
    bindPanelSwipe,
    openOfflinePanel: openPanel,
    returnPlatform: () => returnPlatform(platform),
    exitPlatform: () => exitPlatform(platform),
    refreshCounts: () => refreshCounts(platform),
    updateGame: () => goOnline(platform, false),
    whenLaunchIntroReady: intro.whenReady,
    stopLaunchIntro: intro.stop,
  };
}

/** Only where they lead somewhere. */
function showWaysOut({ modes }: PlatformPage): void {
  const { OrvaneAndroid: app, OrvScreenHost: shell } = globalThis;
  // The Android app isn't counted here: each button below asks it for its own method, since it may
  // offer one way out and lack another.
  const hasHost = modes.nativeWindows || shell?.returnPlatform !== undefined;
  const shown = {
    launchExit: hasHost || app?.exitPlatform !== undefined,
    returnPlatform: hasHost || app?.returnPlatform !== undefined || modes.hasLauncher,
    updateGame: app?.updateGame !== undefined || modes.hasLauncher,
    launchWorldBattle: !modes.fromFolder,
  };
  // Keys are element ids, and an id the page lacks is skipped. A page from a folder, with neither
  // app nor shell, gets false four times and shows none of them.
  for (const [id, isShown] of Object.entries(shown)) {
    const button = findElement(id);
    if (button) button.hidden = !isShown;
  }
}
