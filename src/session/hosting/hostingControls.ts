/*
 * Connects the buttons and lists for battles led by the computer with the scheduler that runs
 * them. `mountHosting` makes the scheduler, whose callback redraws the lists and the resume
 * button; `wireHosting` ties presses to handlers. These handlers switch, end or take back battles,
 * and where they do not rely on others they redraw the lists themselves.
 */
import { OrvaneRiVoDesignModel } from '../../battle/battleModel';
import { closeDialogs, showDialog } from '../../page/dialogs';
import { wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { BattleState } from '../../records/battleTypes';
import { SAVE_INTERVAL } from '../localSave';
import { askMatchAction } from '../matchActions';
import { pause } from '../pauseBattle';
import { restoreSolo } from '../restoreSolo';
import { showResume } from '../resumeButton';
import { visibleHosts } from './hostedBattles';
import { pressedHost, renderDelegated } from './hostedLists';
import { onHostMatchAction, onReplaceHosted, prepareHost, returnHosted, saveHostedSolo } from './roomHosting';
import { Scheduler } from './scheduler';
import { endHost, forgetHosted, switchHost } from './switchHostedBattle';
import { takeBack } from './takeBack';

/**
 * The keys are element ids, and several buttons may share a handler.
 */
const BUTTONS: Readonly<Record<string, (page: BattlePage) => void>> = {
  hostGame: openHostMenu,
  toggleHost,
  watchCurrentHost,
  hostNewGame,
  allHosts,
  viewAllDelegated: allHosts,
  endEveryHost: endHosted,
  endAllDelegated: endHosted,
  // Reads `page.state` at the press, so it takes the battle on display then, not the one at
  // wiring.
  takeoverHost: (page) => switchHost(page, page.state, true),
  hostMatchAction: onHostMatchAction,
};

/** Makes the scheduler and draws the lists. */
export function mountHosting(page: BattlePage): void {
  // Only a missing `error` is a plain change; even an empty text would be reported as a stop.
  const changed = (_match?: BattleState, error?: string) => {
    if (error !== undefined) status(page, '托管停止', error);
    renderDelegated(page);
    showResume(page);
    wake(page);
  };
  // Its player may be watching a replay over it.
  const isShown = (state: BattleState) => state === page.state || state === page.replayReturn?.state;
  // The archive is fixed at this moment, null without a history UI, while the two callbacks look
  // up the page's state anew on each call.
  page.hosting = new Scheduler(OrvaneRiVoDesignModel, page.historyUI?.archive ?? null, changed, { isShown });
  renderDelegated(page);
}

/** The buttons of the host menu, the lists and the kept battle. */
export function wireHosting(page: BattlePage): void {
  // To be called once per page: listeners and interval are not taken down here, and a second call
  // would double them.
  for (const [id, press] of Object.entries(BUTTONS)) {
    element(id).addEventListener('click', () => press(page));
  }
  // Rows are replaced on each redraw, so the lists listen in their place.
  for (const id of ['delegatedList', 'allHostedList']) {
    element(id).addEventListener('click', (event) => onRowClick(page, event));
  }
  // The short list is hidden on mobile, which is decided while drawing.
  page.mobileQuery.addEventListener('change', () => renderDelegated(page));
  window.addEventListener('orv-replace-hosted', () => onReplaceHosted(page));
  setInterval(() => saveHostedSolo(page), SAVE_INTERVAL);
}

function onRowClick(page: BattlePage, event: Event): void {
  const pressed = pressedHost(event);
  if (!pressed) return;
  const { match, action } = pressed;
  if (action === 'end') endHost(page, match);
  else switchHost(page, match, action === 'continue');
}

/** The way to all battles that go on without the player, or straight to the only one there is. */
export function allHosts(page: BattlePage): void {
  if (returnHosted(page)) return;
  // A battle that is being fought is saved too, but nobody waits for its save.
  const waits = page.battleQuiet && (page.quietState !== null || page.savedSolo);
  // The direct way needs an empty list and no active lobby: with a saved battle and one hosted
  // battle the dialog opens.
  if (waits && visibleHosts(page).length === 0 && !page.lobbyUI?.active) {
    void restoreSolo(page, null);
    return;
  }
  renderDelegated(page);
  showDialog('delegatedDialog');
}

function openHostMenu(page: BattlePage): void {
  if (returnHosted(page)) return;
  renderDelegated(page);
  showDialog('hostDialog');
}

function toggleHost(page: BattlePage): void {
  if (page.state.delegated) {
    takeBack(page);
    renderDelegated(page);
  } else {
    prepareHost(page);
  }
}

/**
 * Leaves `delegated` untouched, unlike the toggle above.
 */
function watchCurrentHost(page: BattlePage): void {
  closeDialogs('hostDialog');
  pause(page, false);
  wake(page);
}

function hostNewGame(page: BattlePage): void {
  closeDialogs('hostDialog');
  askMatchAction(page, 'new');
}

function endHosted(page: BattlePage): void {
  forgetHosted(page);
  page.hosting?.endAll();
  // The battle on display can be handed over without being in the scheduler's list, where `endAll`
  // would not reach it. A replay is left alone even if its state carries `delegated`.
  if (page.state.delegated && !page.state.isReplay) endHost(page, page.state);
  renderDelegated(page);
}
