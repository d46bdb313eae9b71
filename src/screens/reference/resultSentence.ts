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
  const name = opponentName(state, result);
  if (state.network?.spectator) return watchedEnd(displayName(state.playerName), name, result);
  if (result.outcome === 'victory') return `你击败了${name}`;
  return result.outcome === 'defeat' ? `${name}击败了你` : `你与${name}战成平局`;
}

/** For those who took no side. */
function watchedEnd(left: string, right: string, { outcome }: BattleResult): string {
  if (outcome === 'draw') return `${left}与${right}战成平局`;
  return outcome === 'victory' ? `${left}击败了${right}` : `${right}击败了${left}`;
}

function opponentName(state: BattleState, result: BattleResult): string {
  const opponent = result.opponent ?? {
    type: state.aiEnabled === false ? 'player' : 'ai',
    name: state.opponentName,
    difficulty: result.difficulty,
  };
  if (opponent.type !== 'ai') return displayName(opponent.name);
  if (result.persona) return `${result.persona}（内部人AI）`;
  return `${DIFFICULTIES.get(opponent.difficulty) ?? '标准'}难度的AI`;
}
