/*
 * Holds how a battle ended: one record sums up outcome, losses and pace of orders, the other
 * carries the closing scene through its stages. Both are plain data and name their reasons with
 * the same words.
 */
import type { Point, Team } from './geometryTypes';
import type { Losses, ScoreTable } from './lossTypes';

/** The computer's character: five values from 1 to 5, always in this key order. */
export interface AiProfile {
  strategy: number;
  attack: number;
  defense: number;
  operation: number;
  decision: number;
}

export type Outcome = 'victory' | 'defeat' | 'draw';
export type EndReason =
  'barracks_capture' | 'barracks_destroyed' | 'annihilation' | 'stalemate' | 'surrender' | 'departure';

export interface BattleResult {
  /** Seen from team 0. */
  outcome: Outcome;
  /**
   * The outcome beside it is told from team 0, so a viewer on team 1 has to swap "victory" and
   * "defeat"; "draw" reads the same for both.
   */
  reason: EndReason;
  score: ScoreTable;
  elapsed: number;
  protectedResearch: [boolean, boolean];
  ownLosses: Losses;
  enemyLosses: Losses;
  firstCombatAt: number | null;
  orders: number;
  ordersPerMinute: number;
  difficulty: string;
  persona: string | null;
  aiProfile: AiProfile | null;
  playerName: string;
  opponent: { type: 'player' | 'ai'; name: string; difficulty: string };
  abandoned?: boolean;
  opponentLeft?: boolean;
  disconnected?: boolean;
}

export interface FinalePerformer extends Point {
  id: string;
  delay: number;
  corner: number;
  planted?: boolean;
}

export interface Finale {
  baseId: string;
  /** The winner, or null when both sides were annihilated at once. */
  team: Team | null;
  /**
   * Three of the six end reasons; a stalemate, a surrender or a departure cannot be stored here.
   */
  reason: 'barracks_capture' | 'annihilation' | 'barracks_destroyed';
  start: number;
  performers: FinalePerformer[];
  complete: boolean;
  stage: 'planting' | 'wreck' | 'blast' | 'quiet';
  age?: number;
  nextFireAt?: number;
}
