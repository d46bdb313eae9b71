import type { BattleResult, Losses } from '../records/battleTypes';
import type { RecordedCamera } from '../view/camera/cameraTypes';

/** Written into every battle file; no other version is read. */
export const FORMAT = 'orvane-battle';
export const VERSION = 1;

const MiB = 1024 * 1024;
/** A larger recording can't be exported, a larger file not be imported. */
export const MAX_FILE = 512 * MiB;
/** All chunks of a recording together, before they are compressed. */
export const MAX_RECORDING = 2048 * MiB;
/** What recordings leave free on the device. */
export const MIN_FREE = 128 * MiB;
/** So many finished recordings are kept. */
export const RETAIN = 12;

/** Most that a reader accepts in one chunk. */
export const MAX_FRAMES = 16;
export const MAX_EVENTS = 12_000;
export const MAX_ROWS = 20_000;

/** The lists of a battle that hold actors. Rows of a frame stand in the same order. */
export const GROUPS = [
  'units',
  'enemies',
  'scouts',
  'supportUnits',
  'autonomous',
  'flights',
  'airborneTeams',
] as const;

/** What changes on an actor: columns 1 to 30 of its row. */
export const DYNAMIC = [
  'x',
  'y',
  'z',
  'heading',
  'aimHeading',
  'hp',
  'known',
  'enemyKnown',
  'formationId',
  'escortId',
  'posture',
  'currentSpeed',
  'jumpHeight',
  'shieldActive',
  'shieldHeading',
  'revealedUntil',
  'stage',
  'supportStage',
  'hit',
  'weaponRaised',
  'salvo',
  'lastFireArea',
  'targetId',
  'combatBehavior',
  'members',
  'fireMode',
  'reaction',
  'ammunition',
  'readyAt',
  'defenseHeading',
] as const;

/** Whether the actor is on its way. */
export const PATH_COLUMN = DYNAMIC.length + 1;
export const ROW_LENGTH = PATH_COLUMN + 1;

/** What an actor is, written once a chunk. `members` changes and has a column instead. */
export const STATIC = [
  'id',
  'team',
  'type',
  'role',
  'era',
  'faction',
  'personalPaint',
  'paint',
  'modernRole',
  'modernSlot',
  'maxHp',
  'visionRange',
  'attackRange',
  'exoskeleton',
  'flying',
  'airborne',
  'pitch',
  'baseGroup',
  'initialMembers',
  'recon',
  'passengers',
  'start',
  'duration',
] as const;

/** What every frame keeps of the battle itself. */
export const STATE = [
  'mapId',
  'sightBlocking',
  'collisionMode',
  'phase',
  'result',
  'faction',
  'enemyFaction',
  'playerName',
  'opponentName',
  'difficulty',
  'persona',
  'aiEnabled',
  'activeEra',
  'eraGroups',
  'eraControls',
  'count',
  'formations',
  'enemyGroups',
  'bases',
  'contacts',
  'research',
  'fires',
  'fire',
  'enemyFireMission',
  'reconSupport',
  'airshow',
  'losses',
  'friendlyLosses',
  'enemyLosses',
  'nextReinforcement',
  'batchId',
  'enemyBatchId',
  'recoveredScoutPeople',
  'techUnlocked',
  'firstCombatAt',
  'finale',
  'stalemateAt',
] as const;

/** The definition's index, the values of the dynamic columns, the path flag. */
export type ActorRow = unknown[];
/** The definition's index, the mask of the columns that follow, their values. */
export type PackedActorRow = unknown[];
export type ActorDefinition = Partial<Record<(typeof STATIC)[number], unknown>>;
export type BattleShell = Partial<Record<(typeof STATE)[number], unknown>>;

export interface RecordedProjectile {
  id: number | string;
  start: number;
  duration: number;
  impacted?: boolean;
}

export interface RecordedEvent {
  id: number;
  time: number;
  type: string;
  projectileId?: number | string;
  /** With a shot: the projectile that it sent on its way. */
  projectile?: RecordedProjectile | null;
}

export interface RecordingFrame {
  /** Battle time. */
  t: number;
  shell: BattleShell;
  /** One list per actor list. */
  rows: (ActorRow | PackedActorRow)[][];
  camera: RecordedCamera | null;
  projectiles: RecordedProjectile[];
  wrecks: object[];
}

/** Some battle seconds that can be read without the rest. */
export interface RecordingChunk {
  definitions: ActorDefinition[];
  frames: RecordingFrame[];
  events: RecordedEvent[];
  /** Present when the rows are packed. */
  encoding?: 'delta-v1';
}

export interface RecordingPart {
  index: number;
  /** Battle time of the first and of the last frame. */
  start: number;
  end: number;
}

export interface CombatTally {
  shots: number;
  damage: number;
  kills: number;
}

type Sides<T> = [T, T];

/** The record of a recorded battle. Battle times in battle seconds, sizes in bytes. */
export interface RecordingMeta {
  id: string;
  session: string;
  createdAt: number;
  mapId: string;
  player: string;
  opponent: string;
  faction: string | null;
  enemyFaction: string | null;
  duration: number;
  status: string;
  parts: RecordingPart[];
  /** Events by type. */
  counts: Record<string, number>;
  /** Came from a battle file. */
  external: boolean;
  combat?: Sides<CombatTally>;
  hosted?: boolean;
  survivors?: Sides<number>;
  /** Laboratories that have finished, and that still stand. */
  research?: Sides<number>;
  labs?: Sides<number>;
  casualties?: Sides<Losses>;
  stats?: { losses?: Losses; enemyLosses?: Losses };
  result?: (Partial<BattleResult> & { winner?: number }) | null;
  /** Before and after compression. */
  sourceBytes?: number;
  storedBytes?: number | null;
  incomplete?: boolean;
  error?: string;
  /** Added to a list: the page is still recording it. */
  recording?: boolean;
}

export interface BattleFile {
  format: typeof FORMAT;
  version: typeof VERSION;
  meta: RecordingMeta;
  chunks: RecordingChunk[];
}

export function emptyChunk(): RecordingChunk {
  return { definitions: [], frames: [], events: [] };
}

/** Only these are listed and kept. A stored record may be damaged: then it is none of them. */
export function playable({ duration, parts }: RecordingMeta): boolean {
  return duration > 0 && Array.isArray(parts) && parts.length > 0 && parts.every((part) => part?.end > 0);
}
