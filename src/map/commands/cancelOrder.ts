/*
 * Ends half-given orders on the map. The Escape key and the cancel button share endInput; Escape
 * also drops a quick defense and a march and hides the demo panel, while the button leaves those
 * as they are and reports to the status line.
 */
import { cancelInput } from '../../battle/state/selection';
import { element } from '../../page/pageElements';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import { leaveCommandCleanScreen } from '../cleanScreen/commandCleanScreen';
import { cancelQuickDefense, dropMarch } from '../orders/dropChoices';
import { hideMarkerEditor } from '../signals/markerEditor';
import { endMarkerPlacement } from '../signals/markerPlacement';
import { updateInput } from './orderPrompt';

/** Abandons whatever order is being given. */
export function onEscape(page: BattlePage, event: KeyboardEvent): void {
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
  // Comes after the fields above are cleared, so that the prompt is updated from input that has
  // already ended.
  updateInput(page);
}
