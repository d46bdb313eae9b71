import type { BattleModel } from '../../battle/battleModel';
import type { EraChoice, FactionId, PersonalProfile } from '../../battle/state/battleTypes';

/** What the player chose before the battle. */
export interface DeploymentPreferences {
  faction: FactionId;
  enemyFaction: FactionId;
  mapId: string;
  count: number;
  persona: string;
  artillery: number;
  rocket: number;
  /** Share of the scout sectors. */
  scouts: number;
  /** Waves of 2030 regiments, −1 for no limit. */
  modernWaves: number;
  ownEra: EraChoice;
  enemyEra: EraChoice;
  paint: string;
  mode: string;
  strategy: 'advance' | 'rush' | 'defend';
  /** Only in a finished copy. */
  personal?: PersonalProfile;
  factionSelection?: FactionId | 'random';
  name?: string;
}

export interface SetupMountOptions {
  model: BattleModel;
  changed(preferences: DeploymentPreferences): void;
}

export interface SetupHandle {
  /** `quick` ignores what was chosen before and draws the opponent. */
  reset(options?: { quick?: boolean }): void;
  get(): DeploymentPreferences;
}
