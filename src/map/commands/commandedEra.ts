import { setActiveEra } from '../../battle/opening/formationGroups';
import { supplyEra } from '../../battle/research/supplyEra';
import { chooseFormation } from '../../battle/state/selection';
import { liveFormations } from '../../page/presentation/viewerTeams';
import type { SeenBattle } from '../../page/seenBattle';
import { ERAS } from '../../rules/eras';

/** An era without regiments can't be commanded, and fallen ones count only while supplies may fill them up again. */
export function hasRegiment(state: SeenBattle, era: string | undefined): boolean {
  const regiments = supplyEra(state, 0) === era ? state.formations : liveFormations(state);
  return regiments.some((formation) => formation.era === era);
}

/** Turns the panel from regiments that have fallen to those that are left: orders to them would reach nobody. */
export function leaveFallen(state: SeenBattle): void {
  if (state.phase !== 'running' || state.inputMode.kind !== 'none') return;
  const { selectedFormation: chosen, activeEra } = state;
  if (chosen && !liveFormations(state).some(({ id }) => id === chosen)) chooseFormation(state, null);
  if (hasRegiment(state, activeEra)) return;
  const left = ERAS.find((era) => hasRegiment(state, era));
  if (left) setActiveEra(state, left);
}
