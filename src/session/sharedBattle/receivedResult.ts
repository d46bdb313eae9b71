import type { BattleResult, BattleState } from '../../records/battleTypes';
import { humanOpponent } from '../hud/factionPanel';

/** The battle counts its opponent as a computer, whose name it has from the settings of the room. */
export function receiveResult(battle: BattleState, result: BattleResult | null): BattleResult | null {
  const name = humanOpponent(battle);
  if (!result?.opponent || !name) return result;
  return { ...result, opponent: { ...result.opponent, type: 'player', name } };
}
