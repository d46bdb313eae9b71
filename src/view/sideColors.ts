import type { PerTeam } from '../records/battleTypes';

/**
 * Everybody stands on a small plate in the colour of his side, as miniatures do: factions share their colours, and on
 * a whole map an actor is a few pixels wide.
 */
export const SIDE_COLORS: PerTeam<string> = ['#1e68a8', '#c82e20'];
