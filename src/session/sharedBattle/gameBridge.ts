/*
 * Gives the network code one object through which it can act on this page. Snapshots, frames,
 * openings and forecasts flow into the battle record, link events pause or end it, and local calls
 * run drills without a server. Most entries just bind the page to a function from elsewhere; the
 * logic kept here concerns a battle whose player is in the room. The flag keptForRoom ties these
 * calls together: a snapshot may clear it, resuming a battle depends on it, and the list of
 * waiting battles reads it.
 */
import { FACTIONS } from '../../battle/state/battleTables';
import { applyPersonalCurrent } from '../../map/orders/personalLoadout';
import { showRocketArea } from '../../map/orders/rocketAreaMarks';
import { mapSignal } from '../../map/signals/mapSignals';
import { chooseMarker } from '../../map/signals/markerBar';
import type { GameBridge } from '../../network/gameBridge';
import { showBattleNotice } from '../../page/notices';
import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { MarkerRecord } from '../../page/state/signalState';
import { status } from '../../page/statusLine';
import { whenLoggedIn } from '../../profile/platform/pageAccount';
import { activateBattle } from '../activateBattle';
import { sendToBackground } from '../backgroundBattle';
import { hostList } from '../hosting/hostedBattles';
import { allHosts } from '../hosting/hostingControls';
import { returnHosted } from '../hosting/roomHosting';
import { updateUI } from '../hud/hudPass';
import { finishDeparture } from '../matchToken';
import { pause } from '../pauseBattle';
import { quietBattle } from '../quietBattle';
import { applyFrame } from './applyFrame';
import { applySnapshot } from './applySnapshot';
import { closeLocal, endLocal, sendLocal, startLocal } from './localDrill';
import { markPresence, onLinkLost } from './lostLink';
import { networkBattle } from './networkBattle';
import { applyOpening, prepareNetwork } from './openingView';
import { playerPreferences } from './playerPreferences';
import { returnDeployment, returnHome } from './roomReturn';

/** What the connections to other players may do with this page. */
export function gameBridge(page: BattlePage): GameBridge {
  return {
    factions: FACTIONS,

    snapshot(state) {
      // Only a battle between devices goes on sending while its player is in the room: any other one has him back.
      if (!globalThis.OrvDirectGame?.direct?.client?.active) page.keptForRoom = false;
      // Has to be read before applySnapshot, which puts another record into page.state.
      const wasOpening = Boolean(page.state.networkOpening);
      applySnapshot(page, state);
      // As long as first targets are chosen, the battle can't be told that officers are to lead.
      if (wasOpening && page.keptForRoom) applyPersonalCurrent(page, page.account.loadout());
    },
    frame: (frame, keys) => applyFrame(page, frame, keys),
    openingSnapshot: (opening) => applyOpening(page, opening),
    forecast(packet) {
      // The index comes from the networked battle, which may be running behind a replay, and not
      // from page.state.
      page.networkMotion.installForecast(packet, networkBattle(page).actorIndex, performance.now());
      wake(page);
    },
    invalidateForecast: (packet) => page.networkMotion.invalidateForecast(packet, performance.now()),
    presence: ({ player, joined }) => markPresence(page, player, joined),
    alert: (marker) => mapSignal(page, marker as MarkerRecord),
    disconnected: (left) => onLinkLost(page, left),
    departure: (won) => finishDeparture(page, won, { teammateLeft: !won }),

    // Without an argument the battle is quieted; true sends it to the background.
    suspendBattle: (background = false) => (background ? sendToBackground(page) : quietBattle(page)),
    resumeNetwork() {
      // If a hosted battle was taken back, the steps for a battle on the network below must not
      // run as well.
      if (returnHosted(page)) return;
      pause(page, false);
      activateBattle(page);
      // The loadout that the battle has may still hand him to his officers.
      applyPersonalCurrent(page, page.account.loadout());
    },
    prepareNetwork: () => prepareNetwork(page),
    returnDeployment: () => returnDeployment(page),
    returnHome: () => returnHome(page),

    startLocal: (access) => startLocal(page, access),
    sendLocal: (command) => sendLocal(page, command),
    returnLocalLobby() {
      quietBattle(page);
      updateUI(page);
    },
    closeLocal: (drill) => closeLocal(page, drill),
    endLocal: (drill) => endLocal(page, drill),

    whenLoggedIn,
    getPreferences: () => playerPreferences(page),
    openHistory: () => page.historyUI?.open(),
    openHosted: () => allHosts(page),
    // A battle can wait in three places: kept behind the room, saved, or among the hosted ones.
    // One of them is enough.
    hasHosted: () => page.keptForRoom || page.savedSolo || hostList(page).length > 0,
    status: (tag, text) => status(page, tag, text),
    notice: (text, category) => showBattleNotice(page, text, category),
    setSignal: (kind) => chooseMarker(page, kind),
    previewRocket: (id, point) => showRocketArea(page, id, point, waitingLaunchers(page)),
  };
}

/** Of the batch that takes its targets now, the one that has just got its own included. */
function waitingLaunchers({ state: { inputMode } }: BattlePage): number {
  // The index counts launchers already served. With 4 ids and index 1, 3 are still waiting, the
  // current one among them. In another input mode the preview is for a single launcher.
  return inputMode.kind === 'rockets' ? inputMode.ids.length - inputMode.index : 1;
}
