// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { BattleState, FactionId } from '../../battle/state/battleTypes';
import type { FormationFlash } from '../handles/presentationTypes';

/** What pages know as `OrvaneRiVoDisplay`: the clock over the map, and the regiment that shines up. */
export const OrvaneRiVoDisplay: {
  flashFormation: FormationFlash | null;
  update(state: BattleState, own: FactionId | null, enemy: FactionId | null): void;
} = {
  flashFormation: null,
  update() {},
};

/** Builds the clock and the metrics strip; runs once the markup stands, before the page starts. */
export function mountDisplay(): void {}
