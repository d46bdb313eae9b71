import type { BattleState } from '../../records/battleTypes';
import type { SeenBattle } from '../seenBattle';

/** The battle on display and its clock. Page times in ms. */
export interface BattleClock {
  /** Replaced as a whole by another battle: read it when you run, never keep it. */
  state: SeenBattle;
  paused: boolean;
  /** Suspended: no frames, no sound. Only `activateBattle` ends it. */
  battleQuiet: boolean;
  /** The suspended battle that the resume button continues. */
  quietState: BattleState | null;
  /** The battle was active when the page went out of sight, and how its pause stood then. */
  backgroundBattle: boolean;
  backgroundPaused: boolean;
  /** The pause of a battle that was active when the page went; null when none was. */
  pausedAtHide: boolean | null;
  /** Page time of the last frame. */
  previous: number;
  /** Battle seconds not stepped yet. */
  accumulator: number;
  lastRender: number;
  lastUI: number;
  lastSceneDetails: number;
  nextSave: number;
  /** When the annotations of the map were last shown in full. */
  markerShownAt: number;
  /** Start of the finale that the camera last turned to. */
  finalBase: number | null;
}

export function battleClock(state: BattleState): BattleClock {
  const now = performance.now();
  return {
    state,
    paused: false,
    battleQuiet: true,
    quietState: null,
    backgroundBattle: false,
    backgroundPaused: false,
    pausedAtHide: null,
    previous: now,
    accumulator: 0,
    lastRender: 0,
    lastUI: 0,
    lastSceneDetails: 0,
    nextSave: 0,
    markerShownAt: now,
    finalBase: null,
  };
}
