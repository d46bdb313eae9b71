import type { BattleModel } from '../../battle/battleModel';
import type { Base, BattleState } from '../../records/battleTypes';
import { viewerBases } from './viewerTeams';

/** What the order overlay needs of the battle; the barracks as the player sees them, his own first. */
export interface PlacementContext {
  readonly BASES: readonly Base[];
  readonly formationPreview: BattleModel['formationPreview'];
  readonly jointPreview: BattleModel['jointPreview'];
}

export function placementContext(getState: () => BattleState, model: BattleModel): PlacementContext {
  return Object.freeze({
    get BASES() {
      return viewerBases(getState(), model);
    },
    formationPreview: model.formationPreview,
    jointPreview: model.jointPreview,
  });
}
