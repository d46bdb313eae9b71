import { recallOfficers } from '../../battle/officers/assignOfficer';
import type { BattleState } from '../../records/battleTypes';

/**
 * The player commands again. Hosting has shared all his regiments out among his officers; unless they give them
 * back, he has none to command.
 */
export function takeCommand(state: BattleState): void {
  if (!state.delegated) return;
  state.delegated = null;
  recallOfficers(state, state.network?.player);
}
