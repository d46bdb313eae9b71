import type { BattleEvents, BattleEventType } from '../records/battleEvents';
import type {
  Actor,
  ActorData,
  Area,
  BattleState,
  CommandId,
  EnemyGroup,
  Era,
  Formation,
  GroundPoint,
  OwnerId,
  Point,
  ScoutSlot,
  SupportCount,
  Team,
  WeaponKind,
} from '../records/battleTypes';

/**
 * The battle's own operations, handed to the computer's side at every call. The computer's side never
 * imports the battle: whatever it needs of it stands in one of these tables.
 */
export interface OpponentApi {
  planGroup(s: BattleState, group: EnemyGroup, level: number, spotted: readonly Actor[]): void;
  supplyAvailable(s: BattleState, team?: Team): boolean;
  BASES: readonly (Point & { team: Team })[];
  actor(s: BattleState, data: ActorData): Actor;
  era(s: BattleState, team: Team): Era;
  random(s: BattleState): number;
  birthIdentity<T extends Partial<Actor>>(s: BattleState, data: T, owner: OwnerId): T;
  routeTo(s: BattleState, a: Actor, p?: Point | null, rush?: boolean): void;
  replenishSupport(s: BattleState, team?: Team): SupportCount;
  startRocketSalvo(s: BattleState, launcher: Actor, area: Area): boolean;
  dispatchPatrol(s: BattleState, slot: ScoutSlot, team?: Team): Actor | null;
  livingActors(s: BattleState): Actor[];
  ARTILLERY_RADIUS: number;
  ROCKET_RADIUS: number;
  spawnPoint(s: BattleState, team: Team): Point;
}

export interface TacticalApi {
  BASES: readonly (Point & { team: Team })[];
  livingActors(s: BattleState): Actor[];
  routeTo(s: BattleState, a: Actor, p?: Point | null, rush?: boolean, urgent?: boolean): void;
  random(s: BattleState): number;
  /** Puts a formation back on its stations, each member keeping its own. */
  regroup(s: BattleState, f: Formation): void;
}

export interface PersonalTacticalApi {
  members(s: BattleState, f: Formation): Actor[];
  center(s: BattleState, f: Formation): Point;
  nearest(p: Point): Point;
  move(s: BattleState, f: Formation, target: Point, wings?: readonly Point[] | null, hold?: boolean): void;
  restore(s: BattleState, f: Formation): void;
  fire(s: BattleState, f: Formation): void;
  shapes: Readonly<Record<CommandId, { options: readonly string[] }>>;
  arrived(s: BattleState, f: Formation): boolean;
}

export interface CoordinationTickApi {
  routeTo(s: BattleState, a: Actor, p: Point): void;
  emit<K extends BattleEventType>(s: BattleState, type: K, payload: BattleEvents[K]): void;
  /** The passable point nearest to `p`, kept 40 from the edges, for the actor's way of moving. */
  nearest(p: Point, a: Actor): Point;
}

/**
 * Whatever can be shot at: an actor, a strongpoint, a barracks, or a copy of a laboratory under the id
 * "lab_" + its own. Marks written on a laboratory's copy are gone with the list.
 */
export interface ShotTarget extends GroundPoint {
  id: string;
  team?: Team;
  type?: string;
  role?: string;
  alive?: boolean;
  active?: boolean;
  known?: boolean;
  enemyKnown?: boolean;
  airborne?: boolean;
  flying?: boolean;
  posture?: string;
  hp?: number;
  health?: number;
  heading?: number;
  currentSpeed?: number;
  modernRole?: string;
  revealedUntil?: number;
  labId?: string;
  frogMarkedAt?: number;
}

export interface ModernTickApi {
  livingActors(s: BattleState): Actor[];
  /** Whoever has just listed the living hands them in. */
  combatTargets(s: BattleState, living?: readonly Actor[]): { entries: readonly ShotTarget[] };
  routeTo(s: BattleState, a: Actor, p?: Point | null, rush?: boolean): void;
  random(s: BattleState): number;
  launch(s: BattleState, a: Actor, aim: ShotTarget | Point, kind: WeaponKind, at?: number): boolean;
  aimReady(s: BattleState, a: Actor, target: Point & { id?: string }): boolean;
  avoiding?(s: BattleState, a: Actor): boolean;
}
