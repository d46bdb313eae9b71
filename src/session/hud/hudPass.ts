/*
 * Performs one refresh of the battle screen, in a fixed order, from the state the page currently
 * displays. Upkeep that a replay needs too comes first; a replay then gets its clock and flags and
 * ends the pass, leaving the panels as they were. The live part goes on through buttons, factions,
 * laboratories and losses to markers and fog, and closes with the 3D texture and a new result.
 * Several helpers compare against values kept on the page or in the document, so a repeated pass
 * skips work already done.
 */
import { formationKey, formationUI } from '../../map/commands/commandPanel';
import { markInput, updateInput } from '../../map/commands/orderPrompt';
import { drawFog } from '../../map/fog/fogCanvas';
import { clearFireMarks } from '../../map/orders/rocketAreaMarks';
import { updateMarkers } from '../../map/overview/annotationLayers';
import { clearMapSignals } from '../../map/signals/mapSignals';
import { COMPACT_SCALE } from '../../map/view/mapTexts';
import { time } from '../../page/clockText';
import { isServerBattle } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { disable, hide, setAttr, setText } from '../../page/writeChanges';
import { isHandedOver } from '../hosting/hostedBattles';
import { renderDelegated } from '../hosting/hostedLists';
import { presentResult } from '../result/presentResult';
import { updateClocks } from './battleClocks';
import { startBattleView } from './battleViewStart';
import { updateCaptureCountdowns } from './captureCountdowns';
import { drawClockFlags } from './clockFlags';
import { updateCommandButtons } from './commandButtons';
import { updateFactions } from './factionPanel';
import { updateLabRow } from './labRows';
import { updateLossReadouts } from './lossReadouts';
import { noticeSupply } from './supplyReadouts';
import { forgetLine, waitingLine } from './waitingLine';

/** Refreshes the readouts, and presents a new result. */
export function updateUI(page: BattlePage): void {
  const { state } = page;
  // Cleared before the work starts, so a request raised during this pass is not wiped out at its
  // end.
  page.readoutsDue = false;
  page.tacticalUI?.refresh();
  dropStaleDefense(page);
  followBattle(page);
  followHosting(page);
  noticeSupply(page);
  showEventFollow();
  markInput(page);
  // Nobody can hold up a battle that others fight too.
  disable(element('pauseButton', HTMLButtonElement), !state.isReplay && isServerBattle(state));
  // Everything after this block reads or changes live battle controls, which a replay must not
  // touch.
  if (state.isReplay) {
    setText(element('clock'), time(state.elapsed));
    // Who fought then need not be who fights in the battle behind.
    drawClockFlags(state, state.faction, state.enemyFaction);
    return;
  }
  page.lobbyUI?.tick();
  page.debrief?.render();
  const readOnly = state.network?.spectator === true;
  // Surrender needs a player's seat, a running battle and no finale under way.
  const surrenders = !readOnly && state.phase === 'running' && !state.finale;
  disable(element('surrenderGame', HTMLButtonElement), !surrenders);
  startBattleView(page, readOnly);
  offerEventFollow(page);
  hide(element('openDeployment'), state.phase !== 'deployment');
  updateFactions(page);
  setText(element('waitingPlayers'), waitingLine(page));
  forgetLine(page);
  updateCaptureCountdowns(page);
  // The regiment controls are refreshed only when their key has changed. This stands before
  // updateCommandButtons, so the enabled state is applied to the controls as they are after the
  // refresh.
  if (formationKey(state) !== page.uiFormationKey) formationUI(page);
  updateCommandButtons(page);
  // Below the compact scale the laboratories on the map show their short label alone.
  for (const lab of state.research) updateLabRow(page, lab, page.projection.scale < COMPACT_SCALE);
  updateLossReadouts(page);
  updateClocks(page);
  updateMarkers(page);
  drawFog(page);
  // The 3D scene takes its texture after markers and fog have been updated; earlier it would lag
  // one pass behind them.
  if (page.camera.is3D) page.scene?.refreshTexture();
  // The flag keeps a result from being presented again at each later pass.
  if (state.result && !page.resultPresented) {
    // Whatever still waited for a point on the map has lost its prompt.
    updateInput(page);
    presentResult(page);
  }
}

function dropStaleDefense({ quickDefense }: BattlePage): void {
  // The expiry is compared with performance.now(), thus page time and not battle seconds; a paused
  // battle does not prolong it.
  if (quickDefense.pending && performance.now() >= quickDefense.pending.expires) quickDefense.cancel();
}

/** Markers and fire marks belong to one battle, and to its fighting. They outlast a replay, which only covers it. */
function followBattle(page: BattlePage): void {
  const { state } = page;
  if (state.isReplay) return;
  // A network battle is recognised by its room, so a replaced state object does not count as a new
  // battle. A local one is recognised by the state object itself.
  const battle = state.network?.room ?? state;
  // Outside the running phase this does not return, so marks are cleared at every such pass.
  if (battle === page.signalBattle && state.phase === 'running') return;
  clearMapSignals(page);
  clearFireMarks(page);
  page.signalBattle = battle;
}

/** Whether the computer commands also changes with the battle on display, or by its end. */
function followHosting(page: BattlePage): void {
  const observing = isHandedOver(page.state);
  // The body class stands for what is currently shown; the lists are rendered again only when it
  // disagrees with the state.
  if (observing !== document.body.classList.contains('host-observing')) renderDelegated(page);
}

function showEventFollow(): void {
  const followed = element('eventFollow', HTMLInputElement).checked;
  setAttr(element('eventFollowButton'), 'aria-pressed', followed);
}

function offerEventFollow({ autoEventsCancelled }: BattlePage): void {
  const box = element('eventFollow', HTMLInputElement);
  // Written only when needed, so later passes leave an enabled box alone.
  if (box.disabled) box.disabled = false;
  setAttr(box, 'title', autoEventsCancelled ? '重新开启事件自动转移' : '事件自动转移');
}
