import type { BattleModel } from '../../battle/battleModel';
import { sideFormations } from '../../battle/players/playerOrders';
import type { Checkpoint } from '../../battle/state/checkpoint';
import type { BattlePacket, MarkerAlert } from '../../network/wire/battlePackets';
import type {
  Actor,
  BattleResult,
  BattleState,
  Era,
  EraControls,
  FireMission,
  Formation,
  NetworkHeader,
  PerEra,
  PerTeam,
  Point,
  ReconSupport,
  RosterMember,
  Team,
} from '../../records/battleTypes';
import { copy } from '../../rules/plainCopy';
import { SEATS } from '../../rules/roomSeats';
import type { RoomSettings } from '../roomSettings';
import { createSeatViews, LEFT, RIGHT, type SeatViews, SPECTATOR, type Viewer } from './seatViews';

/** Whoever runs a shared battle, as the battle knows him: his room, and the ways to its players. */
export interface SessionContext {
  roomId: string;
  /** Everybody who may take a seat. */
  members: readonly string[];
  metadata: {
    version: string;
    seed: number;
    settings: RoomSettings;
    roster: readonly RosterMember[];
  };
  /** Who is connected now. */
  players(): readonly string[];
  sendTo(player: string, packet: BattlePacket): void;
  broadcast(packet: BattlePacket): void;
  finished?(): void;
  /** So much is still on its way to him that he gets nothing new until it has arrived. */
  isBehind?(player: string): boolean;
  /** He has been gone for so long that his officers lead his army until he is back. */
  isAway?(player: string): boolean;
}

export interface SessionOptions {
  /** ms; stands at 0 until the battle may begin. */
  now?(): number;
  /** A saved battle to go on with. `network.start` of the model then answers its restored state. */
  resume?: DirectCheckpoint | null;
  /** The header that the player's page shows the opening with, if it can be told of the progress alone. */
  directOpening?(player: string): NetworkHeader | null | undefined;
  /** Whether players choose their first targets; else the version of the build decides. */
  openingDeployment?: boolean;
  /** No timer: only `advance` moves the battle. */
  manual?: boolean;
  /** The first frame after a snapshot brings only what has changed since, and not every actor once more. */
  framesFollowSnapshot?: boolean;
}

/** The tables by player that a saved battle keeps. */
export const PERSISTENT_MAPS = [
  'owners',
  'formOwners',
  'controls',
  'alertOwners',
  'markers',
  'desiredCounts',
  'ownFire',
  'ownRecon',
  'openingTargets',
] as const satisfies readonly (keyof Session)[];

/**
 * A shared battle as it can be saved. It holds the living battle and no copies: store it at once and whole, in one
 * structured clone. Guns and players share their fire missions, and only so do they go on sharing them.
 */
export interface DirectCheckpoint {
  model: Checkpoint;
  maps: Pick<Session, (typeof PERSISTENT_MAPS)[number]>;
  votes: ReadonlySet<string>;
  teamRecon: PerTeam<ReconSupport>;
  reconCursor: PerTeam<number>;
  tickCount: number;
  carry: number;
  snapshotSequence: number;
  openingFinished: boolean;
  /** ms of the opening that are left. */
  remaining: number;
}

/** A running battle as its host knows it. */
export interface BattleSession {
  onJoin(player: string, role?: { spectator?: boolean }): void;
  onLeave(player: string): void;
  /** Carries out a command, or refuses it to its sender alone. What no page of ours sends is thrown out. */
  onCommand(player: string, command: SeatCommand): void;
  onRoster(next: unknown): void;
  /** Ends the battle: the player has left it for good, and nobody else will come back. */
  giveUp(player: string): void;
  checkpoint(): DirectCheckpoint | null;
  /** As the left side sees it. */
  getResult(): BattleResult | null;
  lastSequence(player: string): number;
  advance(seconds: number): void;
  dispose(): void;
}

/** A command as it comes from a page: only its type has been looked at. */
export type SeatCommand = { type: string; [field: string]: unknown };

export type FireMissions = PerEra<FireMission>;

/** What a player knows of things that frames bring only when they have changed. */
export interface Told {
  waves?: string;
  looks?: number;
  icons?: number;
}

/** Everything that makes a battle one of several players. Tables by player are maps: players name themselves. */
export interface Session {
  readonly model: BattleModel;
  readonly context: SessionContext;
  readonly options: Omit<SessionOptions, 'resume'>;
  /** It goes on from a save. */
  readonly isResumed: boolean;
  readonly s: BattleState;
  roster: RosterMember[];

  /** Actor → player, and formation → player. Whoever is gone stays in them. */
  readonly owners: Map<string, string>;
  readonly formOwners: Map<string, string>;
  /** Player → formations and launchers that were taken from him, and the eras in which he had formations. */
  readonly formerHoldings: Map<string, Set<string>>;
  readonly heldEras: Map<string, Set<Era>>;

  readonly controls: Map<string, PerEra<EraControls>>;
  /** The era that a player commanded last. */
  readonly activeEras: Map<string, Era>;
  readonly desiredCounts: Map<string, PerEra<number>>;
  readonly ownFire: Map<string, FireMissions>;
  readonly ownRecon: Map<string, ReconSupport>;
  readonly teamRecon: PerTeam<ReconSupport>;
  /** Whose turn it is to get the next charge. */
  readonly reconCursor: PerTeam<number>;
  readonly sequences: Map<string, number>;
  readonly surrenderVotes: Set<string>;

  readonly markers: Map<string, MarkerAlert>;
  /** Marker → player. */
  readonly alertOwners: Map<string, string>;
  /** Player → session times of his latest markers. */
  readonly markerRates: Map<string, number[]>;

  readonly openingTargets: Map<string, Point[]>;
  readonly openingCount: number;
  openingDeadline: number | null;
  openingFinished: boolean;
  readonly hasOpening: boolean;

  readonly spectators: Set<string>;
  readonly views: SeatViews;
  snapshotSequence: number;

  /** Players who have brought their units. */
  readonly equipped: Set<string>;
  /** These count how often anybody's looks have changed, and anybody's picture. */
  looks: number;
  icons: number;
  readonly told: Map<string, Told>;

  tickCount: number;
  /** Seconds that the battle still has to catch up. */
  carry: number;
  lastWall: number;
  timer: ReturnType<typeof setInterval> | null;
  disposed: boolean;
  finalBroadcast: boolean;
}

/** The first release whose pages let players choose their first targets. */
const OPENING_RELEASE = 65;

export function createSession(
  model: BattleModel,
  context: SessionContext,
  { resume, ...options }: SessionOptions,
): Session {
  const { metadata, members } = context;
  const { seed, settings, version } = metadata;
  const roster = copy([...metadata.roster]);
  const areMembers = roster.every(({ player }) => members.includes(player));
  if (roster.length === 0 || roster.length > SEATS || !areMembers) throw new Error('Invalid room roster');
  const s = model.network.start(seed, settings, roster, { factionOwnership: true });
  const hasOpening = options.openingDeployment ?? releaseOf(version) >= OPENING_RELEASE;
  const session: Session = {
    model,
    context,
    options,
    isResumed: resume != null,
    s,
    roster,
    owners: new Map(),
    formOwners: new Map(),
    formerHoldings: new Map(),
    heldEras: new Map(),
    controls: new Map(),
    activeEras: new Map(),
    desiredCounts: new Map(),
    ownFire: new Map(),
    ownRecon: new Map(),
    teamRecon: [copy(s.reconSupport), copy(s.reconSupport)],
    reconCursor: [0, 0],
    sequences: new Map(),
    surrenderVotes: new Set(),
    markers: new Map(),
    alertOwners: new Map(),
    markerRates: new Map(),
    openingTargets: new Map(),
    openingCount: Math.min(5, Math.max(1, Math.floor(settings.count))),
    openingDeadline: null,
    openingFinished: !hasOpening,
    hasOpening,
    spectators: new Set(),
    views: createSeatViews(),
    snapshotSequence: 0,
    equipped: new Set(),
    looks: 0,
    icons: 0,
    told: new Map(),
    tickCount: 0,
    carry: 0,
    lastWall: wallTime(),
    timer: null,
    disposed: false,
    finalBroadcast: false,
  };
  for (const { player } of roster) outfit(session, player);
  return session;
}

/** What a player commands with, as on the first day. */
export function outfit(session: Session, player: string): void {
  const { count } = session.context.metadata.settings;
  session.controls.set(player, copy(session.s.eraControls));
  session.desiredCounts.set(player, { '1970': count, '2030': count });
  session.ownFire.set(player, {
    '1970': { enabled: false, zones: [] },
    '2030': { enabled: false, zones: [] },
  });
}

/** ms of this machine; the session's own clock may stand still. */
export function wallTime(): number {
  return performance.now();
}

export function sessionTime({ options }: Session): number {
  return options.now?.() ?? wallTime();
}

export function memberOf({ roster }: Session, player: string): RosterMember | undefined {
  return roster.find((member) => member.player === player);
}

/** From where somebody sees the battle; whoever has no seat stands on the left side. */
export function viewerOf(session: Session, player: string): Viewer {
  if (session.spectators.has(player)) return SPECTATOR;
  return memberOf(session, player)?.team === 1 ? RIGHT : LEFT;
}

/** The players of a team, in the order of their seats. */
export function seatsOf({ roster }: Session, team: Team): string[] {
  return roster.filter((member) => member.team === team).map(({ player }) => player);
}

export function formationsOf({ s }: Session, team: Team): Formation[] {
  return sideFormations(s, team);
}

export function setFormations({ s }: Session, team: Team, formations: Formation[]): void {
  if (team === 1) s.networkEnemyFormations = formations;
  else s.formations = formations;
}

/** A side's vehicles and soldiers, who stand in its formations; on the right side its guns too. */
export function troopsOf({ s }: Session, team: Team): readonly Actor[] {
  return team === 1 ? s.enemies : s.units;
}

/** "v220-room-voice" is release 220; other names have none. */
function releaseOf(version: string): number {
  return Number(/^v(\d+)-/.exec(version)?.[1] ?? 0);
}
