/*
 * Turns clicks in the command panel and the Escape key into orders, or into the end of one. A
 * click is read from the data of the nearest button, where a march shape goes before a command and
 * a command before an action. Both ways of giving up meet in one routine, which clears what page
 * and battle have pending and redraws the prompt last, because the prompt is read from that state.
 */
import { setMarchShape } from '../../battle/orders/panelCommands';
import { network } from '../../battle/players/networkModel';
import { cancelInput } from '../../battle/state/selection';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import type { CommandId, CommandOption, FormationShape } from '../../records/battleTypes';
import { leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { cancelQuickDefense, closeBadgeChoice, dropMarch } from '../orders/dropChoices';
import { hideMarkerEditor } from '../signals/markerEditor';
import { endMarkerPlacement } from '../signals/markerPlacement';
import { commandClick, runCommand } from './commandActions';
import { showCommand } from './commandPanel';
import { updateInput } from './orderPrompt';

export function onCommandsClick(page: BattlePage, event: MouseEvent): void {
  if (!(event.target instanceof Element)) return;
  // The click may land on a child of the button, hence the search upwards. Beside a button the
  // empty object leaves all four undefined, and nothing happens.
  const { marchShape, command, action, option } = event.target.closest('button')?.dataset ?? {};
  if (marchShape) chooseShape(page, marchShape as FormationShape);
  else if (command) commandClick(page, command as CommandId);
  else if (action) runCommand(page, action as CommandId, option as CommandOption);
}

/** Abandons whatever order is being given. */
export function onEscape(page: BattlePage, event: KeyboardEvent): void {
  // In other phases the key does nothing, so it can't drop the goals that are chosen before the
  // fight.
  if (event.key !== 'Escape' || page.state.phase !== 'running') return;
  cancelQuickDefense(page);
  dropMarch(page);
  endInput(page);
  element('demoPanel').hidden = true;
}

/** The prompt's cancel button: every pending input of the map ends. */
export function cancelTargets(page: BattlePage): void {
  endInput(page);
  status(page, '已取消', '当前目标保持不变');
}

function endInput(page: BattlePage): void {
  leaveCommandCleanScreen(page);
  page.networkSignal = null;
  page.markerDraft = null;
  hideMarkerEditor(page);
  endMarkerPlacement();
  page.orderPlacement.cancel();
  page.badgeOrderSelected = false;
  cancelInput(page.state);
  updateInput(page);
}

function chooseShape(page: BattlePage, shape: FormationShape): void {
  const { state } = page;
  page.orderPlacement.cancel();
  // The command holds from here on, also when the badge's own choice runs out.
  closeBadgeChoice(page);
  // A shared battle hands the shape on as the player's input; only a local one has it set in the
  // state directly.
  if (state.network) network.input(state, 'defend', shape, state.network.player);
  else setMarchShape(state, shape);
  showCommand(page, state.command, state.option);
  // The regiments now wait for a target; the prompt may still speak of the artillery.
  updateInput(page);
}
