/*
 * Puts the outcome of a battle into one Chinese sentence, naming the opponent from the result or,
 * where that has none, from the state.
 */
import { displayName } from '../../battle/match/matchResult';
import type { BattleResult, BattleState } from '../../records/battleTypes';

/** How hard a computer without a persona was to beat. */
const DIFFICULTIES = new Map([
  ['easy', '轻松'],
  ['normal', '标准'],
  ['hard', '强劲'],
]);

/** Who beat whom, in one sentence. */
export function summary(state: BattleState): string {
  const { result } = state;
  if (!result) throw new Error('The battle has no result');
  // Whoever only watches reads the player's name in place of "you".
  const own = state.network?.spectator ? displayName(state.playerName) : '你';
  const other = opponentName(state, result);
  if (result.outcome === 'victory') return `${own}击败了${other}`;
  return result.outcome === 'defeat' ? `${other}击败了${own}` : `${own}与${other}战成平局`;
}

function opponentName(state: BattleState, result: BattleResult): string {
  const opponent = result.opponent ?? {
    type: state.aiEnabled === false ? 'player' : 'ai',
    name: state.opponentName,
    difficulty: result.difficulty,
  };
  if (opponent.type !== 'ai') return displayName(opponent.name);
  if (result.persona) return `${result.persona}（内部人AI）`;
  // An unknown difficulty reads as the standard one.
  return `${DIFFICULTIES.get(opponent.difficulty) ?? '标准'}难度的AI`;
}
