import type { BattleState } from './battleTypes';
import type { OwnerId, Point, Team } from './geometryTypes';

/** Present when a battle comes to the page from a server, a peer or a local drill. */
export interface NetworkHeader {
  player?: OwnerId;
  /** World team of the viewer: 1 has its barracks in the east. */
  team?: Team;
  room?: string;
  spectator?: boolean;
  sequence?: number;
  matchId?: string;
  local?: boolean;
  [field: string]: unknown;
}

/** The countdown before a shared battle, while everybody chooses where his regiments go first. */
export interface OpeningProgress {
  remainingMs: number;
  /** Taps needed, and made. */
  required?: number;
  submitted?: number;
  selected?: boolean;
  target?: Point | null;
  targets?: Point[];
  protocol?: number;
}

/** A battle of this device in which the player commands the right side. */
export interface LocalSession {
  tick(seconds: number): void;
  send(command: Record<string, unknown>): boolean;
  dispose(): void;
  /** The battle below the view on display. */
  raw: BattleState;
  access: Record<string, unknown>;
  settings: Record<string, unknown>;
  checkpoint(): object;
}
