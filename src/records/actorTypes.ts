import type { Area, Era, FactionId, GroundPoint, OwnerId, Point, Team } from './geometryTypes';
import type { WeaponKind } from './projectileTypes';
import type { FireMission } from './supportTypes';

export type ActorType =
  'vehicle' | 'infantry' | 'scout' | 'engineer' | 'artillery' | 'rocket' | 'aircraft' | 'robot' | 'drone';

export type VehicleRole = 'heavy' | 'tank' | 'ifv' | 'antitank_vehicle' | 'recon_vehicle';
export type InfantryRole = 'rifle' | 'machinegun' | 'antitank' | 'field_engineer';
export type ActorRole =
  VehicleRole | InfantryRole | 'recon_drone' | 'recon' | 'robot' | 'drone' | 'autocannon';

/** The 2030 machine that a soldier's place in the regiment became. */
export type MachineRole =
  'combat_drone' | 'dog' | 'ball' | 'frog' | 'moto' | 'helicopter' | 'crawler' | 'shield' | 'recon_drone';

/** How an actor moves over the ground; routes in collision mode "none" use the terrain profile "ghost". */
export type MovementProfile = 'infantry' | 'vehicle';

export type Posture = 'standing' | 'crouched' | 'prone';

export type CombatBehavior =
  | 'personal_formation'
  | 'rejoin_armor'
  | 'patrol_explore'
  | 'patrol_return'
  | 'search_contact'
  | 'crawl_to_cover'
  | 'squad_probe'
  | 'observe_and_fire'
  | 'rest_by_armor'
  | 'formation_march'
  | 'plant_armor_charge'
  | 'approach_armor'
  | 'withdraw_after_grenade';

export type DefenseBehavior = 'cover_reload' | 'peek_right' | 'peek_left' | 'return_station';

export type SupportStage =
  | 'deploying'
  | 'ready'
  | 'reloading'
  | 'relocating'
  | 'waiting_position'
  | 'evading'
  | 'preparing'
  | 'firing';

/** The last steering result: for the waypoint (px, py), head for where the actor stands plus (dx, dy). */
export interface SteeringOffset {
  px: number;
  py: number;
  dx: number;
  dy: number;
  until: number;
}

/** A temporary interruption of an actor's order: evasion, a tank backing off, an escape from a danger zone. */
export interface Reaction {
  until: number;
  lastPlan?: number;
  resumeGoal: Point;
  resumeRush?: boolean;
  unknown?: boolean;
  stationaryTank?: boolean;
  hazard?: boolean;
  travelling?: boolean;
  waiting?: boolean;
  offset?: number;
}

/** The push of the last hit, animated by the renderers. */
export interface HitMotion {
  time: number;
  angle: number;
  push: number;
  tilt: number;
}

export interface DemolitionJob {
  labId: string;
  goal: Point;
  startedAt: number | null;
  nextRoute: number;
}

export interface ArmorAssaultJob {
  targetId: string;
  home: Point;
  nextRoute: number;
  startedAt: number | null;
}

export interface PatrolJob {
  destination: Point;
  until: number;
  returning: boolean;
}

/** The running patrol of a 2030 machine. */
export interface MachinePatrol {
  stage: 'outbound' | 'patrol' | 'return';
  start: number;
  heading: number;
  reach: number;
  target: Point;
  speed: number;
  shots?: number;
  nextShot?: number;
  angle?: number;
  arrived?: number;
  jumpFrom?: Point;
  marching?: boolean;
  legsLeft?: number;
  legStarted?: number;
  jumpDuration?: number;
  mark?: { ids: string[]; start: number } | null;
  marked?: boolean;
  waypointAt?: number;
  targetId?: string;
  reloadStarted?: boolean;
  returnAt?: number;
  returnFrom?: Point;
  returnDuration?: number;
}

/** A squad leader's job to help another formation in its fight. */
export interface BattleSupport {
  mode: 'front_defense' | 'left_flank' | 'right_flank';
  resume: Point;
  via: Point;
  goal: Point;
  stage: 'wing' | 'approach';
  heading: number;
  nextRouteAt: number;
}

export interface Salvo {
  id: string;
  start: number;
  sent: number;
  total: number;
  duration: number;
  area: Area;
  nextShotAt: number;
  end?: number;
}

/** A player's own paint. */
export interface PersonalPaint {
  /** Three colours, as in "#54ac70". */
  colors: string[];
  pattern: string;
  /** Vehicle role → what its vehicles wear. */
  accessories: Record<string, string>;
}

/**
 * One simulated soldier, vehicle, scout team, engineer, machine, gun or aircraft.
 * Optional fields are empty until their owner first sets them; due times are battle seconds, and an absent
 * due time counts as reached.
 */
export interface Actor {
  id: string;
  type: ActorType;
  role?: ActorRole;
  label?: string;
  team: Team;
  era: Era;
  faction: FactionId | null;

  // Vital values
  hp: number;
  maxHp: number;
  alive: boolean;
  attackRange: number;
  visionRange: number;
  reloadSeconds: number;
  reloadFactor: number;
  damageMultiplier: number;
  mobilityFactor: number;
  accuracy: number;
  aimFactor?: number;
  resolve?: number;
  exoskeleton?: boolean;
  pointDefenseRange?: number;
  initialMembers?: number;
  members?: number;
  firepower: number;
  defense: number;
  flying?: boolean;
  airborne?: boolean;
  /** Only looks around. Set by other hosts; here the type and the roles say so. */
  recon?: boolean;

  // Position and route
  x: number;
  y: number;
  z: number;
  heading: number;
  pitch: number;
  goal: Point;
  path: Point[];
  pathIndex: number;
  needsPath: boolean;
  blocked: boolean;
  speedFactor: number;
  moveSpeed?: number;
  pace?: number;
  currentSpeed?: number;
  avoidVision?: boolean;
  commandRoute?: boolean;
  tacticalRoute?: boolean;
  routeReadyAt?: number;
  leftBarracks?: boolean;
  barracksExit?: { heading: number } | null;
  barracksInsideSince?: number | null;
  driveTarget?: string;
  driveDirection?: 1 | -1;
  /** Before this time an actor that found no way, or a gun that stands in another's, asks for no new route. */
  replanAfter?: number;
  relocationLastProgress?: number;
  physicsProgressAt?: number;
  physicsProgressDistance?: number;
  /** Written by the collision runtimes. */
  hashCell?: number;
  localSteering?: SteeringOffset | null;

  // Formation and escort
  formationId?: string | null;
  baseGroup?: number;
  originalBaseGroup?: number;
  personalBaseGroup?: number;
  formationStation?: Point | null;
  jointHome?: Point | null;
  reserveSupport?: { sectorId: string; lastThreat: number; returning: boolean } | null;
  commandActive?: boolean;
  tacticalRole?: string;
  defenseHeading?: number;
  coverKind?: 'natural' | 'fieldwork' | null;
  stage?: string;
  escortId?: string | null;
  escortSlot?: number;
  escortRejoin?: boolean;
  coverVehicleId?: string | null;
  leaderId?: string | null;
  orphan?: boolean;
  orphanOrderAt?: number;
  reinforcementJoining?: boolean;
  joiningNeedsSlot?: boolean;
  filledStationOf?: string;
  nextDefenseMove?: number;

  // Sight and fire
  known?: boolean;
  enemyKnown?: boolean;
  revealedUntil?: number;
  aimHeading: number | null;
  aimPitch?: number;
  aimPoint?: GroundPoint;
  /** Weapon of the last shot. */
  aimKind?: WeaponKind;
  aimTargetKey?: string | number;
  aimStableAt?: number;
  aimUpdatedAt?: number;
  targetId: string | null;
  armorTargetId?: string | null;
  targetReactAt?: number;
  nextShotAt: number;
  nextFireLaneAt?: number;
  burstUntil?: number | null;
  shotsFired?: number;
  forcedHit?: boolean | null;
  lastCombatAt?: number;
  lastCombatContact?: Point;
  combatUntil?: number;
  lastContact?: Point | null;

  // Hits, cover and reactions
  hit?: HitMotion;
  posture?: Posture;
  coverState?: { until: number } | null;
  reaction?: Reaction | null;
  nextEvadeAt?: number;
  bombardedAt?: number;
  combatBehavior?: CombatBehavior;
  defenseBehavior?: DefenseBehavior | null;

  // Danger zones
  panicPending?: { at: number; zoneId: string } | null;
  hazardPending?: { id: string; at: number } | null;
  hazardPassThrough?: string | null;
  nextHazardRoute?: number;
  nextHazardPlan?: number;
  explicitHazardOrder?: boolean;
  /** Danger zone → where the actor stood at its last order. */
  testHazardOrder?: Map<string, 'inside' | 'outside'>;
  commandHazardWaiting?: boolean;

  // Hand grenades, charges and assaults
  grenades: number;
  charges: number;
  grenadeReadyAt?: number;
  chargeReadyAt?: number;
  nextGrenadeScan?: number;
  demolition?: DemolitionJob | null;
  demolitionReadyAt?: number;
  armorAssault?: ArmorAssaultJob | null;
  armorReadyAt?: number;
  chargeReturnUntil?: number;

  // Escort patrols
  patrolJob?: PatrolJob | null;
  patrolUnitId?: string | null;
  nextPatrolAt?: number;
  patrolTurn?: number;
  battleSupport?: BattleSupport | null;
  supportIdleSince?: number | null;
  supportOrderAt?: number;

  // Artillery guns and rocket launchers
  supportStage?: SupportStage;
  battery?: number;
  readyAt?: number;
  salvosCompleted?: number;
  ammunition?: number;
  ammoUpdatedAt?: number;
  fireMode?: 'idle' | 'bombardment' | 'point_defense' | 'defense_bombardment';
  defenseTargetId?: string | null;
  reservedFirePoint?: Area | null;
  networkFire?: Partial<Record<Era, FireMission>> | null;
  salvo?: Salvo | null;
  lastSalvo?: Salvo;
  pendingFireArea?: Area | null;
  lastFireArea?: Area | null;
  manualPrepare?: { start: number; readyAt: number; heading: number } | null;
  manualFireGraceUntil?: number;
  previousPosition?: Point;
  retryPositionAt?: number;

  // Scouts, reconnaissance aircraft and parachutes
  source?: 'barracks' | 'airdrop' | 'awaiting_relief' | 'returning';
  home?: Point;
  patrolSlot?: string | null;
  reliefForSlot?: string | null;
  retryHomeAt?: number;
  time?: number;
  target?: Point;
  dropped?: boolean;
  passengers?: number;
  dropOrigin?: Point;
  descentStart?: number;
  jumpDelay?: number;
  /** How fast the aircraft flew along x when the scout jumped. */
  releaseVelocity?: number;
  landAt?: number;

  // 2030 machines
  modernRole?: MachineRole;
  modernSlot?: number;
  bombs?: number;
  bombRun?: boolean;
  shieldHp?: number;
  maxShieldHp?: number;
  shieldActive?: boolean;
  shieldHeading?: number;
  shieldTrackAt?: number;
  shieldLostAt?: number;
  jumpHeight?: number;
  machineAmmo?: number;
  machineReloadAt?: number;
  machineRouteAt?: number;
  motoFiredTargets?: string[];
  machinePatrol?: MachinePatrol | null;
  modernPatrolAt?: number;
  modernPatrolCursor?: number;
  weaponRaised?: { until: number } | null;
  frogMarkedAt?: number;

  // Owners and personal loadouts
  networkOwner?: OwnerId;
  owner?: OwnerId;
  personalIndex?: number;
  personalPaint?: PersonalPaint | null;
  /** Stock paint of a player's forces; only drawings read it. */
  paint?: string;
}

/** What the maker of an actor hands to the factory: its identity and the fields of its kind. */
export type ActorData = Partial<Actor> & Pick<Actor, 'id' | 'type' | 'team'> & Point;
