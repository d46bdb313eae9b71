import type { FormationShape, MovementCommand } from './formationTypes';
import type { Era, Point } from './geometryTypes';
import type { PersonalProfile } from './profileTypes';

export type OfficerAction = 'assign' | 'takeover' | 'balance' | 'recall';

/** A player's order for formations of his own. */
export interface BattleOrder {
  type: 'battle.order';
  /** Counts the commands of a connection from 1; 0 are the orders with which a battle opens. */
  sequence: number;
  /** 1 to 20 formations; exactly one for an officer's action. */
  ids: string[];
  x: number;
  y: number;
  heading: number;
  command: MovementCommand;
  shape: FormationShape;
  /** A drawn march route of 2 to 64 points that ends at the goal. */
  route?: Point[];
  era: Era;
  /** A joint defence line through the goal. */
  joint?: boolean;
  pocketScale?: number;
  /** The player's loadout, without the roster that he chose for the whole battle. */
  personal?: Partial<Omit<PersonalProfile, 'roster'>>;
  /** Takes over the loadout and moves nobody. */
  configureOnly?: boolean;
  officerAction?: OfficerAction;
  /** Whose forces "balance" shares out. */
  officerEra?: Era;
}

/** Whatever players, hosts and servers send each other: only its type is sure. */
export type Packet = { type: string } & Record<string, unknown>;

/** A packet as it arrives from a peer: any of its fields may be missing or of another kind. */
export type Unchecked<Sent> = { [Field in keyof Sent]?: unknown };
