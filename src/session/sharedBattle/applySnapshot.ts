import { setActiveEra } from '../../battle/opening/formationGroups';
import { leaveCommandCleanScreen, waitsForPoint } from '../../map/cleanScreen/commandCleanScreen';
import { formationUI } from '../../map/commands/commandPanel';
import { buildFacilities } from '../../map/ground/facilityElements';
import { closeBadgeChoice } from '../../map/orders/dropChoices';
import { clearMapSignals, mapSignal } from '../../map/signals/mapSignals';
import { fogChanged } from '../../map/view/pictureChanges';
import type { SeatState } from '../../network/wire/battlePackets';
import { closeDialogs } from '../../page/dialogs';
import { redrawView } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import type { BattleState } from '../../records/battleTypes';
import { activateBattle } from '../activateBattle';
import { updateUI } from '../hud/hudPass';
import { beginPointsMatch } from '../matchToken';
import { renderNetworkOpening } from '../openingCue';
import { pause } from '../pauseBattle';
import { releaseShown } from '../releaseBattle';
import { leaveReplay } from '../replayBridge';
import { showBattle } from '../showBattle';
import { dropKeptBattle } from '../startBattle';
import { isSameSeat } from './networkBattle';
import { receiveBattle } from './receivedBattle';

/** Shows a battle as it stands on the server. Of the one on display it only renews the picture. */
export function applySnapshot(page: BattlePage, received: SeatState): void {
  leaveReplay(page);
  const battle = receiveBattle(received);
  const shown = page.state;
  const goesOn = isSameSeat(shown.network, battle.network);
  page.networkMotion.clear();
  if (goesOn) renewBattle(page, battle);
  else replaceBattle(page, battle);
  page.networkMotion.confirm(battle.elapsed, performance.now());
  releaseShown(page, shown);
  // One that was kept goes on behind the room in which its player is.
  if (!page.keptForRoom) {
    activateBattle(page);
    pause(page, false);
    closeDialogs('launchDialog', 'deploymentDialog');
  }
  // Whoever reads how the battle ended goes on reading.
  if (!goesOn || !battle.result) closeDialogs('resultDialog');
  updateUI(page);
  showMarkers(page, received);
  renderNetworkOpening(page);
}

function renewBattle(page: BattlePage, battle: BattleState): void {
  // The new record waits for no point of the map, but what was chosen in the panel holds.
  if (waitsForPoint(page)) leaveCommandCleanScreen(page);
  page.orderPlacement.cancel();
  closeBadgeChoice(page);
  battle.eraControls = page.state.eraControls;
  setActiveEra(battle, page.state.activeEra);
  page.state = battle;
  if (page.audio) page.audio.cursor = battle.eventSequence;
  countMatch(page, battle);
  buildFacilities(page);
  formationUI(page);
  fogChanged(page);
  redrawView(page);
}

function replaceBattle(page: BattlePage, battle: BattleState): void {
  dropKeptBattle(page);
  showBattle(page, battle);
  if (counts(battle)) page.hosting?.endAll();
  countMatch(page, battle);
}

/** The same battle keeps its token. One that was decided while its player was away would count as his escape. */
function countMatch(page: BattlePage, battle: BattleState): void {
  const { network } = battle;
  const match = network?.matchId ?? network?.room;
  const isOpen = page.account.currentMatch?.key === match && !network?.spectator;
  if (counts(battle) || isOpen) beginPointsMatch(page, match);
}

function counts({ isReplay, network, result }: BattleState): boolean {
  return !isReplay && !network?.spectator && !result;
}

function showMarkers(page: BattlePage, { network, networkMarkers }: SeatState): void {
  clearMapSignals(page);
  page.signalBattle = network.room ?? null;
  for (const marker of networkMarkers ?? []) mapSignal(page, marker, true);
}
