import type { BattleModel } from '../../battle/battleModel';
import type { EraChoice, FactionId, PersonalPaint, PersonalProfile } from '../../records/battleTypes';
import type { TextStorage } from '../deviceStorage';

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

/** The player's account, as far as the dialog reads and changes it. */
export interface DeploymentAccount {
  readonly selectedPaint: number;
  readonly paints: readonly PersonalPaint[];
  readonly factionPresets: readonly { icon?: string | null }[];
  readonly selectedFaction: number;
  readonly useFaction: boolean;
  readonly profile: PersonalProfile;
  readonly unlocks: Readonly<Record<string, true>>;
  selectPaint(index: number): unknown;
  selectFaction(enabled: boolean): unknown;
  loadout(): PersonalProfile;
}

export interface PersonalEditor {
  open(face: 'paint' | 'faction'): void;
}

/** What the page lends to the dialog. */
export interface DeploymentServices {
  account: DeploymentAccount;
  storage: TextStorage;
  iconify(root: ParentNode): void;
  cleanIcon(icon: unknown): string | null;
  /** The editor of paints and factions; `changed` runs whenever another one is in use. */
  mountEditor(changed: () => void): PersonalEditor;
  drawPaint(canvas: HTMLCanvasElement, paint: PersonalPaint): void;
}
