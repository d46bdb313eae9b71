/*
 * Ends artillery or rocket fire at the press of a button, if the player commands the battle.
 * Artillery goes through the ordinary command path; rockets are stopped unit by unit, or by a
 * message when the battle is networked.
 */
import { cancelInput } from '../../battle/state/selection';
import { stopRocketFire } from '../../battle/support/rocketLauncher';
import { runCommand } from '../../map/commands/commandActions';
import { updateInput } from '../../map/commands/orderPrompt';
import { wake } from '../../page/pageActivity';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import { isCommanded } from '../../rules/commandedBattle';

/** The stop buttons of a phone: one ends the artillery's fire, the other the rockets'. */
export function stopBombardment(page: BattlePage, type: string): void {
  if (!isCommanded(page.state)) return;
  if (type === 'artillery') runCommand(page, 'fire', '火炮停火');
  if (type === 'rocket') stopRockets(page);
}

function stopRockets(page: BattlePage): void {
  const { state } = page;
  if (state.network) {
    // In a networked battle the order is only sent, and the units are not touched here.
    page.lobbyUI?.send({ type: 'battle.command', command: 'fire', option: '火箭炮停火' });
  } else {
    for (const unit of state.supportUnits) if (unit.type === 'rocket') stopRocketFire(unit);
  }
  // A rocket aim still in progress is dropped too; other input modes stay as they are.
  if (state.inputMode.kind === 'rocket' || state.inputMode.kind === 'rockets') cancelInput(state);
  page.rocketMarkers.clear();
  status(page, '火箭炮', '停止轰炸');
  updateInput(page);
  wake(page);
}
