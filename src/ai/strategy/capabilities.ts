import type { MovementCommand, OfficerTactics } from '../../records/battleTypes';
import { tacticOrder } from '../../rules/loadout/tacticTables';

export interface OfficerCapabilities {
  /** Level of the officer, 2 to 6. */
  level: number;
  /** How many of the strategies 1 to 5 he may choose. */
  strategies: number;
  /** How many groups plan together. */
  cooperation: number;
}

/** What the officers of the computer's side can do at a level of difficulty, 1 to 5. */
export function capabilities(difficulty?: number): OfficerCapabilities {
  const value = Math.min(5, Math.max(1, Math.round(difficulty || 1)));
  return {
    level: value + 1,
    strategies: Math.min(5, value + 1),
    cooperation: value === 5 ? 5 : value === 4 ? 2 : 1,
  };
}

/** The tactic that a formation follows under each command: the one wanted, if its officer has learnt it. */
export function learnedTactics(
  level: number,
  wanted: { command: MovementCommand; tactic: string },
): OfficerTactics {
  const learned = (command: MovementCommand, usual: string) => {
    const known = tacticOrder[command].slice(0, level);
    const id = command === wanted.command ? wanted.tactic : usual;
    return { id: known.includes(id) ? id : tacticOrder[command][0] };
  };
  return {
    defend: learned('defend', 'hold'),
    advance: learned('advance', 'hold'),
    rush: learned('rush', 'breakthrough'),
  };
}
