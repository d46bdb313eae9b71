import type { BattleModel } from '../../battle/battleModel';
import type { NetworkBattleSettings } from '../../battle/players/startNetworkBattle';
import type { Checkpoint } from '../../battle/state/checkpoint';
import type {
  BattleState,
  Era,
  FactionId,
  FireMission,
  PerEra,
  PersonalProfile,
  Point,
} from '../../records/battleTypes';
import type { Perspective } from './actorPerspective';

/** A battle of this device in which the player commands the right side, and the computer the left one. */
export interface Drill {
  readonly model: BattleModel;
  /** The battle itself. */
  readonly raw: BattleState;
  /** The same battle as the page shows it: the player's side is the left one. */
  readonly view: BattleState;
  readonly see: Perspective;
  readonly player: string;
  /** First targets that he chooses, and those that he has chosen. */
  readonly required: number;
  readonly targets: Point[];
  /** Seconds that he has left for it; 0 once the battle has begun. */
  countdown: number;
  /** Steps since then. */
  ticks: number;
  readonly fires: PerEra<FireMission>;
  /** Formations that he wants in each era. */
  readonly counts: PerEra<number>;
}

/** What admits the page to a drill, with what was agreed on there. */
export interface DrillAccess {
  room?: string;
  seed?: number;
  player?: string | null;
  name?: string;
  faction?: unknown;
  settings?: Partial<NetworkBattleSettings>;
  [field: string]: unknown;
}

/** What the player has chosen before; the access overrules it. */
export interface DrillPreferences extends Partial<NetworkBattleSettings> {
  faction?: FactionId | 'random';
  paint?: string;
  personal?: PersonalProfile;
}

/** A drill as it is saved. */
export interface LocalSideCheckpoint
  extends Pick<Drill, 'ticks' | 'countdown' | 'targets' | 'fires' | 'counts'> {
  /** Tells it from the save of any other battle. */
  side: 1;
  record: Checkpoint | null;
  activeEra: Era;
  opening: boolean;
  /** The computer has it for the player, who gets his regiments back with it. */
  delegated?: BattleState['delegated'];
  access: DrillAccess;
  preferences: DrillPreferences;
}
