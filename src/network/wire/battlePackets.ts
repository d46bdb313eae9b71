import type { FrameRow, PatchRow } from '../../battle/players/frameColumns';
import type { BattleEvent } from '../../records/battleEvents';
import type {
  Actor,
  Base,
  BattleResult,
  BattleState,
  DeathVision,
  FactionId,
  Finale,
  FireMission,
  FlyoverWave,
  Formation,
  Lab,
  Losses,
  NetworkHeader,
  OpeningProgress,
  PerEra,
  PersonalPaint,
  PerTeam,
  Phase,
  Projectile,
  ReconSupport,
  RosterMember,
  TargetBeam,
  Team,
} from '../../records/battleTypes';
import type { MapMarker } from '../../rules/markers/mapMarkers';

// What a battle writes to the players who share it. Each of them reads of his own side as team 0.

/** The lists of actors that frames change. */
export type ActorList = 'units' | 'enemies' | 'scouts' | 'supportUnits' | 'autonomous' | 'airborneTeams';

/** The whole battle, as far as its receiver may know it. */
export interface BattleSnapshot {
  type: 'battle.snapshot';
  state: SeatState;
}

export type SeatState = Partial<Omit<BattleState, 'airshow' | 'personalFactions'>> &
  SideExtras & {
    network: NetworkHeader;
    networkMarkers: MarkerAlert[];
  };

export interface SideExtras {
  /** The flyovers that the receiver may see, with the battle's own teams. */
  airshow?: { waves: FlyoverWave[] };
  /** Player → the picture that he has put in place of his flag. */
  personalFactions?: Record<string, string | null>;
}

/** What has changed since the receiver's last frame, and whatever is short enough to be sent whole. */
export interface BattleFrame {
  type: 'battle.frame';
  sequence: number;
  elapsed: number;
  phase: Phase;
  networkOpening: OpeningProgress | null;
  eventSequence: number;
  events: BattleEvent[];
  changed: FrameRow[];
  patches: PatchRow[];
  added: AddedActor[];
  removed: string[];
  projectiles: Projectile[];
  explosions: unknown[];
  /** Between two devices each beam travels as a record with an id. */
  targetBeams: (TargetBeam | KeyedBeam)[];
  result: BattleResult | null;
  stalemateAt: number | null;
  bases: Base[];
  display: FrameDisplay;
  /** ms over which the receiver eases poses that come more rarely than frames. */
  directPoseInterval?: number;
  /** Patches hold differences in place of values. */
  rowCodec?: number;
}

export interface AddedActor {
  bucket: ActorList;
  actor: Actor;
}

export interface KeyedBeam {
  id: string;
  value: TargetBeam;
}

/** Takes the place of the receiver's fields of the same names. */
export interface FrameDisplay extends SideExtras {
  formations: Formation[];
  research: SeenLab[];
  networkRoster: RosterMember[];
  deathVision: DeathVision[];
  faction: FactionId | null;
  enemyFaction: FactionId | null;
  fires: PerEra<FireMission>;
  reconSupport: ReconSupport;
  formationCounts: PerEra<number>;
  modernBatches: PerTeam<number>;
  reinforcementClocks: PerTeam<number>;
  losses: Losses;
  enemyLosses: Losses;
  friendlyLosses: Losses;
  techUnlocked: Record<Team, boolean>;
  batchId: number;
  enemyBatchId: number;
  flights: Actor[];
  finale: Finale | null;
  /** Only when somebody's looks have changed, as the extras too. */
  personalActors?: PersonalLook[];
}

/** Of a foreign laboratory that nobody has seen only the site is told. */
export type SeenLab = Omit<Partial<Lab>, 'engineer'> & { engineer: Actor | null };

export type PersonalLook = Pick<Actor, 'id' | 'faction' | 'role' | 'label'> & {
  modernRole: Actor['modernRole'] | null;
  flying: boolean;
  personalPaint: PersonalPaint | null;
};

/** How far the choice of the first targets has come; takes the place of frames until the battle begins. */
export interface BattleOpening {
  type: 'battle.opening';
  elapsed: 0;
  phase: Phase;
  network: NetworkHeader;
  networkOpening: OpeningProgress;
}

/** A marker that a player has put on the map; teams are the battle's own. */
export interface MarkerAlert extends MapMarker {
  type: 'battle.alert';
  player: string;
  team: Team;
  from: string;
  expiresAt?: number;
}

export interface MarkerRemoval {
  type: 'battle.alert';
  player: string;
  from?: string;
  markerId: string;
  remove: true;
}

export interface BattlePresence {
  type: 'battle.presence';
  player: string;
  faction: FactionId;
  name: string;
  title: string;
  joined: boolean;
}

/** Greets a page on its line, before anything else. */
export interface RoomWelcome {
  type: 'room.welcome';
  /** The page's next command has the number after this one. */
  lastCommandSequence: number;
  /** Where the server stands, for the player. */
  region: string;
}

export type BattlePacket =
  | BattleSnapshot
  | BattleFrame
  | BattleOpening
  | MarkerAlert
  | MarkerRemoval
  | BattlePresence
  | { type: 'battle.ack'; sequence: number; result?: unknown }
  | { type: 'battle.notice'; message: string }
  | { type: 'battle.pong'; at: unknown }
  | { type: 'battle.error'; message: string };
