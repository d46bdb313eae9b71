import { endDelegation } from '../../battle/officers/delegation';
import { formationUI } from '../../map/commands/commandPanel';
import { hasLivingUnit } from '../../map/orders/officerOrderPackets';
import type { BattlePage } from '../../page/pageState';
import { status } from '../../page/statusLine';
import { COMMANDER } from '../../rules/commander';

/** The player commands the battle on display again. His commander keeps what he leads until he is asked for it. */
export function takeBack(page: BattlePage): void {
  const { state } = page;
  if (!state.delegated) return;
  endDelegation(state);
  formationUI(page);
  const led = state.formations.some((f) => f.officerId === COMMANDER && hasLivingUnit(state, f));
  if (led) status(page, '军长仍指挥着一部分兵力', '连点两次他的★编号即可接管');
}
