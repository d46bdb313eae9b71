import { setActiveEra } from '../../battle/opening/formationGroups';
import type { BattlePage } from '../../page/pageState';
import type { SeenBattle } from '../../page/seenBattle';

import { isCommanded } from '../../rules/commandedBattle';
import { ERAS } from '../../rules/eras';
import { hasLivingUnit } from '../orders/officerOrderPackets';

/** Whether commands to an era reach anybody: its main formation stays in the list when it is empty. */
export function hasRegiment(state: SeenBattle, era: string | undefined): boolean {
  return state.formations.some((formation) => formation.era === era && hasLivingUnit(state, formation));
}

/** Turns the panel to the other era when the last regiment of its own has fallen. */
export function followRegiments({ state }: BattlePage): void {
  // Guns and scouts are called without a regiment, and their point may just be chosen.
  if (!isCommanded(state) || state.network || state.inputMode.kind !== 'none') return;
  if (hasRegiment(state, state.activeEra)) return;
  const manned = ERAS.find((era) => hasRegiment(state, era));
  if (manned) setActiveEra(state, manned);
}
