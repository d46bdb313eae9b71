import type { PersonalPaint } from './actorTypes';
import type { MapSignal, TacticChoice } from './formationTypes';

/** 1 to 5 are a player's officers, 6 is the commander. */
export interface Officer {
  id: number;
  level: number;
  unlocked: number;
  strategies: boolean[];
}

/** A player's loadout as a battle applies it. */
export interface PersonalProfile {
  /** Slot, as in "regiment:3:rush:primary" → tactic. */
  tactics: Record<string, TacticChoice>;
  /** Regiment and era, as in "2:1970" → place 0 to 59 → unit, as in "soviet:tank". */
  roster: Record<string, Record<number, string>>;
  paint: PersonalPaint | null;
  factionIcon?: string;
  officers?: Officer[];
  /** The owner's forces are run by deputies. */
  hosted?: boolean;
  signals?: MapSignal[];
}
