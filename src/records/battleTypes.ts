/** The vocabulary of a battle. Types only: rules and the computer's side import from here too. */

import type { Actor } from './actorTypes';
import type { AirshowState, DangerZone, MachineAnchor, TargetBeam } from './aiRecordTypes';
import type { BattleEvent } from './battleEvents';
import type { CollisionRuntime } from './collisionTypes';
import type { LocalSession, NetworkHeader, OpeningProgress } from './displayTypes';
import type { Base, Contact, Lab } from './facilityTypes';
import type { EnemyGroup, Formation } from './formationTypes';
import type { Era, FactionId, PerEra, PerTeam, Point, Team } from './geometryTypes';
import type { DeathVision, HitEffect, Losses, ScoreLosses, Wreck } from './lossTypes';
import type { TerrainNavigator } from './navigatorTypes';
import type { EraControls, InputMode } from './orderTypes';
import type { PersonalProfile } from './profileTypes';
import type { Projectile } from './projectileTypes';
import type { AiProfile, BattleResult, Finale } from './resultTypes';
import type {
  FireMission,
  ReconSupport,
  ScoutPlan,
  ScoutSlot,
  SupportCount,
  SupportOrder,
} from './supportTypes';

export type * from './actorTypes';
export type * from './aiRecordTypes';
export type * from './damageTypes';
export type * from './displayTypes';
export type * from './facilityTypes';
export type * from './formationTypes';
export type * from './geometryTypes';
export type * from './lossTypes';
export type * from './orderTypes';
export type * from './profileTypes';
export type * from './projectileTypes';
export type * from './resultTypes';
export type * from './supportTypes';

export type Phase = 'deployment' | 'targeting' | 'running' | 'victory' | 'defeat' | 'draw' | 'closed';
export type CollisionMode = 'none' | 'basic' | 'spatial';
export type NavigationProfile = 'desktop' | 'mobile-reserved';
export type EraChoice = Era | 'cross';

export interface DeploymentLimits {
  artillery: number;
  rocket: number;
  /** Share of the scout sectors that is manned. */
  scouts: number;
  /** Number of 2030 waves, −1 for no limit. */
  modernWaves: number;
}

/** A seat of a multiplayer battle. */
export interface RosterMember {
  player: string;
  team: Team;
  faction: FactionId;
  name?: string;
  /** The faction whose flag is shown. */
  displayFaction?: FactionId;
  connected?: boolean;
  joinedLate?: boolean;
  [field: string]: unknown;
}

/**
 * One battle: a plain record that functions change in place.
 *
 * A new field that is enumerable is saved in checkpoints and refused by the state transfer, so caches and
 * marks stand in weak maps keyed by the state instead. "Absent" and null both mean "none".
 *
 * A view (a command view, an officer's order) has the same fields: it reads them from the record below it, until
 * it gets a value of its own.
 */
export interface BattleState {
  // Set-up and identity
  mapId: string;
  faction: FactionId | null;
  enemyFaction: FactionId | null;
  setupEnemyFaction?: FactionId | null;
  playerName: string;
  opponentName: string;
  difficulty: string;
  aiEnabled: boolean;
  matchEnabled: boolean;
  deploymentLimits: DeploymentLimits;
  eraChoices?: PerTeam<EraChoice>;
  initialStrategy?: 'advance' | 'rush' | 'defend';
  opponentPersona?: string;
  aiProfile?: AiProfile | null;

  // Clock, phase and outcome
  phase: Phase;
  elapsed: number;
  nextFollow: number;
  nextVision: number;
  nextTacticCheck: number;
  nextAim: number;
  cleanupAt?: number | null;
  nextSpawnRetry?: number;
  stalemateAt?: number | null;
  finale?: Finale | null;
  result: BattleResult | null;
  firstCombatAt: number | null;
  sequence: number;

  // Counters and the generator
  randomState: number;
  actorSequence: number;
  eventSequence: number;
  events: BattleEvent[];

  // Actor lists, each in the order in which its actors were added
  units: Actor[];
  enemies: Actor[];
  scouts: Actor[];
  supportUnits: Actor[];
  autonomous: Actor[];
  flights: Actor[];
  airborneTeams: Actor[];

  // Hidden (not enumerable) fields
  readonly nav: TerrainNavigator;
  readonly actorIndex: Map<string, Actor>;
  readonly queued: Set<string>;
  physicsRuntime: CollisionRuntime;
  barracksPassThrough: boolean;
  dangerRadius: boolean;

  // Navigation
  collisionMode: CollisionMode;
  sightBlocking: boolean;
  navigationProfile?: NavigationProfile;
  navigationTests: { barracksPassThrough?: boolean; dangerRadius?: boolean };
  planQueue: string[];

  // Formations and command
  formations: Formation[];
  count: number;
  eraGroups: PerEra<{ count: number }>;
  activeEra: Era;
  selectedFormation: string | null;
  inputMode: InputMode;
  eraControls: PerEra<EraControls>;
  aiControls?: PerEra<EraControls>;
  personalProfiles?: Record<string, PersonalProfile>;
  /** In a shared battle: the personal icon of each player, unchecked. */
  personalFactions?: Record<string, unknown>;
  delegated?: { persona: string; nextOrder: number; level: number } | null;
  hostedEver?: boolean;

  // Accessors over `eraControls` of the active era
  command: EraControls['command'];
  option: EraControls['option'];
  commandOptions: EraControls['commandOptions'];
  movementOrder: EraControls['movementOrder'];
  jointDefense: EraControls['jointDefense'];
  marchShape: EraControls['marchShape'];

  // Facilities
  bases: Base[];
  research: Lab[];
  contacts: Contact[];
  techUnlocked: Record<Team, boolean>;
  supportModern?: PerTeam<boolean>;
  researchLost?: PerTeam<boolean>;
  nextLabAssault?: number;

  // Reinforcement and support
  nextReinforcement: number;
  reinforcementClocks?: PerTeam<number>;
  batchId: number;
  enemyBatchId: number;
  modernBatches: PerTeam<number>;
  pendingOwnReinforcement?: boolean;
  pendingEnemyReinforcement?: boolean;
  spawnOrigins?: PerTeam<Point | undefined>;
  enemyGroups: EnemyGroup[];
  pendingSupport: SupportOrder[];
  supportEntitlement?: PerTeam<SupportCount>;
  supportSerial?: PerTeam<SupportCount>;
  batteryCursor?: PerTeam<number>;
  fires: PerEra<FireMission>;
  fire: FireMission;
  enemyFireMission: FireMission;
  reconSupport: ReconSupport;
  scoutSlots: ScoutSlot[];
  enemyScoutSlots: ScoutSlot[];
  scoutPlan?: ScoutPlan;
  recoveredScoutPeople: number;
  nextScoutReplacement?: number;

  // Combat bookkeeping
  losses: Losses;
  friendlyLosses: Losses;
  enemyLosses: Losses;
  defeatScoreLosses: PerTeam<ScoreLosses>;
  projectiles: Projectile[];
  wrecks: Wreck[];
  hitEffects: HitEffect[];
  deathVision?: DeathVision[];

  // Kept by the computer's side and the machines
  airshow?: AirshowState;
  dangerZones?: DangerZone[];
  launchWarnings?: DangerZone[];
  nextDangerCheck?: number;
  nextCoordinationAt?: number;
  nextModernTick?: number;
  lastModernTick?: number;
  machineAnchors?: Map<string, MachineAnchor>;
  targetBeams?: TargetBeam[];
  nextEnemyFirePlan?: number;

  // Kept by the multiplayer layer
  networkFactionState?: { cursors: Record<string, number>; [field: string]: unknown };
  networkRoster?: RosterMember[];
  networkEnemyFormations?: Formation[];
  networkEnemyControls?: PerEra<EraControls>;
  opponentPlayerName?: string;

  // Kept by the page and its displayed records
  network?: NetworkHeader | null;
  isReplay?: boolean;
  formationCounts?: Partial<PerEra<number>>;
  /** The stock paint that the player chose. */
  playerPaint?: string;
  localRoom?: string;
  localSeed?: number;
  hostError?: unknown;
  replayFogMask?: unknown;
  replayFogTeam?: Team;
  networkOpening?: OpeningProgress | null;
  localSession?: LocalSession | null;
  legacyOasis?: boolean;
  enemyReconSupport?: ReconSupport;

  // Own fields of a view
  commandTeam?: Team;
  /** The two barracks, the commanding side's own first. */
  commandBases?: readonly Point[];
  commandAllFormations?: Formation[];
  commandOtherFormations?: Formation[];
}
