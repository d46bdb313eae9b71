import type { MovementCommand, OfficerTactics } from '../../records/battleTypes';

export interface OfficerCapabilities {
  /** Level of the officer, 2 to 6. */
  level: number;
  /** How many of the strategies 1 to 5 he may choose. */
  strategies: number;
  /** How many groups plan together. */
  cooperation: number;
}

/** The tactics of a command in the order in which officers learn them. */
export type TacticOrder = Readonly<Record<MovementCommand, readonly string[]>>;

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
  order: TacticOrder,
  level: number,
  wanted: { command: MovementCommand; tactic: string },
): OfficerTactics {
  const learned = (command: MovementCommand, usual: string) => {
    const known = order[command].slice(0, level);
    const id = command === wanted.command ? wanted.tactic : usual;
    return { id: known.includes(id) ? id : order[command][0] };
  };
  return {
    defend: learned('defend', 'hold'),
    advance: learned('advance', 'hold'),
    rush: learned('rush', 'breakthrough'),
  };
}
