import type { BattleState, FactionId } from '../../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from '../battleModel';

export interface MatchSetup {
  seed: number;
  own: FactionId;
  enemy: FactionId;
  formations?: number;
  strategy?: BattleState['initialStrategy'];
  /** Both sides begin in 2030; otherwise they get there by research. */
  modern?: boolean;
}

/** A match against the computer whose player has gone and left his side to his officers. */
export function openedMatch({ seed, own, enemy, formations = 3, strategy, modern }: MatchSetup): BattleState {
  const s = M.create(seed);
  s.setupEnemyFaction = enemy;
  s.initialStrategy = strategy;
  s.eraChoices = modern ? ['2030', '2030'] : ['cross', 'cross'];
  M.start(s, formations, own);
  for (let i = 0; i < formations; i++) M.mapClick(s, 1400, (M.HEIGHT * (i + 0.5)) / formations);
  M.delegate(s, '自动托管');
  return s;
}

const STEP = 0.1;

/** Plays on until the battle time has come or the match is over. */
export function playUntil(s: BattleState, time: number): BattleState {
  while (s.phase === 'running' && s.elapsed < time - 1e-6) {
    if (s.delegated) M.stepDelegated(s, STEP);
    else M.step(s, STEP);
  }
  return s;
}
