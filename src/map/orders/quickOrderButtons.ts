import { assignOfficer } from '../../battle/officers/assignOfficer';
import { cancelInput, chooseFormation, setInputMode, setMovementOrder } from '../../battle/state/selection';
import type { PendingDefense } from '../../page/handles/orderHandles';
import { wake } from '../../page/pageActivity';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { MapClickPlacement } from '../../records/battleTypes';
import { closeBadgeChoice, hideQuickButtons } from './dropChoices';
import { showOfficers } from './officerControls';
import { assignmentOrder } from './officerOrderPackets';
import { commitMapOrder } from './orderCommit';
import { applyPersonalCurrent, currentPersonal, send } from './personalLoadout';

/** ms for which the facing of a quick defence shows. */
const FACING = 1000;

/** Makes the hidden buttons `quickOfficer` and `quickDefend`, which stand beside a chosen badge. */
export function mountQuickButtons(page: BattlePage): void {
  element('mapShell').append(
    quickButton(page, 'quickOfficer', '副官', quickOfficer),
    quickButton(page, 'quickDefend', '布防', quickDefend),
  );
}

/** The commit step of the quick defence. */
export function commitQuickDefense(
  page: BattlePage,
  pending: PendingDefense,
  heading: number,
): boolean | undefined {
  const { state } = page;
  const { id, point, era, shape } = pending;
  setMovementOrder(state, 'defend', shape);
  setInputMode(state, { kind: 'formation', id });
  const order: MapClickPlacement = { ids: [id], command: 'defend', shape, heading, pocketScale: 1 };
  const taken = commitMapOrder(page, point, order);
  if (taken !== false) page.orderPlacement.showFacing(point, heading, era, performance.now() + FACING);
  return taken;
}

function quickButton(
  page: BattlePage,
  id: string,
  text: string,
  act: (page: BattlePage) => void,
): HTMLButtonElement {
  const button = document.createElement('button');
  button.id = id;
  button.type = 'button';
  button.textContent = text;
  button.hidden = true;
  // A press that began beside another badge must not act on the one that was chosen since.
  let pressedFor = 0;
  button.addEventListener('pointerdown', (event) => {
    event.stopPropagation();
    pressedFor = page.badgeChoicesUntil;
  });
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    const byKey = event.detail === 0;
    const valid = byKey || pressedFor === page.badgeChoicesUntil;
    pressedFor = 0;
    if (valid && page.badgeOrderSelected && performance.now() < page.badgeChoicesUntil) act(page);
  });
  return button;
}

/** Hands the chosen regiment to an officer, or takes it back from him. */
function quickOfficer(page: BattlePage): void {
  const { state, account } = page;
  const formation = state.formations.find(({ id }) => id === state.selectedFormation);
  if (!formation || formation.incoming) return;
  const takesBack = Boolean(formation.officerId);
  let done: boolean;
  if (state.network) {
    done = send(page, assignmentOrder(formation, currentPersonal(page, account.loadout())));
  } else {
    applyPersonalCurrent(page, account.loadout());
    done = assignOfficer(state, formation.id, takesBack);
  }
  if (!done) {
    status(page, '副官未就绪', '没有空闲副官或指令未发送');
    return;
  }
  // An officer's regiment follows no tap on the map: the next command is meant for the others.
  if (!takesBack) chooseFormation(state, null);
  page.orderPlacement.cancel();
  cancelInput(state);
  closeBadgeChoice(page);
  hideQuickButtons();
  showOfficers(page);
}

/** Lets the chosen regiment dig in where it stands; a tap within a second turns it. */
function quickDefend(page: BattlePage): void {
  page.orderPlacement.cancel();
  closeBadgeChoice(page);
  hideQuickButtons();
  if (page.state.selectedFormation) page.quickDefense.start(page.state.selectedFormation);
  wake(page);
}
