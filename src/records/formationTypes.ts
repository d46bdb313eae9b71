import type { ActorRole, ActorType } from './actorTypes';
import type { Era, OwnerId, Placement, Point } from './geometryTypes';

/** The three movement commands. */
export type MovementCommand = 'advance' | 'rush' | 'defend';
export type CommandId = MovementCommand | 'reinforce' | 'fire';

/** Formation shapes that the movement commands offer; the stored values are the labels. */
export type FormationShape =
  '保持' | '分散' | '列队' | '口袋' | '尖刺' | '强盾' | '聚集' | '避战' | '运动' | '联防';
/** Shapes that have a layout but that no command offers. */
export type LayoutShape = FormationShape | '联排' | '并行' | '单列';
export type ReinforceMode = '均衡' | '主力';
export type FireOption = '火炮齐射' | '火炮停火' | '火箭炮' | '侦察';
export type CommandOption = LayoutShape | ReinforceMode | FireOption;

export type FormationStage =
  | 'advance'
  | 'rush'
  | 'defend'
  | 'defend_move'
  | 'defend_hold'
  | 'defend_fire'
  | 'defend_reload'
  | 'defend_probe';

export interface StationSlot extends Point {
  unitId: string;
  type: ActorType;
  role?: ActorRole;
  tacticalRole?: string;
  defenseHeading?: number;
  pace?: number;
  coverKind?: 'natural' | 'fieldwork' | null;
}

/** How a joint defence line lies on the map: its own frame is moved, turned and widened. */
export interface JointTransform extends Placement {
  originX: number;
  originY: number;
  scale: number;
}

/** One sector of the joint defence line, as the sector layout gives it. */
export interface JointSector {
  id: string;
  /** 0 at the top of the map. */
  index: number;
  lineX: number;
  startY: number;
  endY: number;
  centerY: number;
}

export interface JointDefense {
  x: number;
  createdAt: number;
  era: Era;
}

export interface TacticChoice {
  id: string;
  shape?: string;
  condition?: string;
  useDefaultCondition?: boolean;
}

export type OfficerTactics = Record<MovementCommand, { id: string }>;

export type ManeuverKind =
  'snake' | 'cutoff' | 'encircle' | 'relief' | 'carousel' | 'empty-fort' | 'lure' | 'feint';

/** A manoeuvre that an officer's formation walks in stages. */
export interface ManeuverState {
  kind: ManeuverKind;
  strategy: number;
  anchor: Point;
  focus: Point;
  stage: number;
  at: number;
  startedAt: number;
  done?: boolean;
}

/** Where an officer sends a formation, and why. */
export interface OfficerPlan {
  goal: Point;
  focus: Point;
  command: MovementCommand;
  /** 1 to 6; 0 holds where the formation stands. */
  strategy: number;
  routeStage: number;
  tactics: OfficerTactics;
  tactic?: string;
  maneuver?: ManeuverState | null;
  score?: number;
}

/** The part of a plan that becomes an order. */
export type OfficerOrder = Omit<OfficerPlan, 'focus' | 'tactic' | 'maneuver' | 'score'>;

export interface OfficerIntent {
  goal: Point;
  command: MovementCommand;
  strategy: number;
  at: number;
  maneuver?: ManeuverState | null;
}

export interface DefenseResponse {
  kind: 'front' | 'lab' | 'asset' | 'commander';
  lineId?: string | null;
  labId?: string;
  assetId?: string;
  assetType?: 'base' | 'artillery' | 'rocket';
  targetId: string | null;
  goal: Point;
}

/** A response that is being carried out, with the plan that it interrupted. */
export type RunningResponse = DefenseResponse & { resume: OfficerOrder & { intent?: OfficerIntent | null } };

/** A mark on the map: a front line, an arrow, a target, a danger, a place to probe. */
export interface MapSignal extends Point {
  kind: 'front' | 'arrow' | 'target' | 'danger' | 'probe';
  endX?: number;
  endY?: number;
}

/** The running contact tactic of a formation. */
export interface PersonalPlan {
  signature: string;
  revision?: number;
  anchor: Point;
  stage: number;
  at: number;
  lastContact?: number;
  done?: boolean;
  enemy?: Point | null;
}

/** One commanded group. Actors belong to it through their `formationId`. */
export interface Formation {
  id: string;
  era: Era;
  number: number | null;
  main?: boolean;
  baseGroups: number[];
  lane?: number;
  mixedEra?: boolean;
  formationVersion?: number;
  networkOwner?: OwnerId;

  // Arrival of a wave and remnants
  incoming?: boolean;
  reinforcementTargetId?: string | null;
  orphan?: boolean;
  orphanActivityAt?: number;
  merged?: boolean;
  mergeInto?: string | null;
  mergeGoal?: Point | null;

  // The order and what became of it
  task: MovementCommand;
  orderTask: MovementCommand;
  stage: FormationStage;
  stageTime: number;
  hold: boolean;
  explicit: boolean;
  goal: Point | null;
  shape: LayoutShape;
  orderShape: LayoutShape;
  arrivalShape?: LayoutShape | null;
  orderFacing?: number | null;
  defenseAnchor: Point | null;
  defenseFacing?: number | null;
  lastContact: Point | null;
  cover?: number;
  openingOrder?: boolean;
  placedMarch?: boolean;
  marchRoute?: { points: Point[]; index: number } | null;
  nearTarget?: boolean;
  pocketScale?: number;
  placementId?: number | string | null;
  heldOffsets?: Record<string, Point> | null;
  evading?: boolean;
  evasionGoal?: Point | null;
  avoidSignature?: string;
  lastPassiveShot?: number;
  hazardDisturbed?: boolean;
  lastHazardAt?: number;
  researchObjective?: string | null;

  // Stations
  stationSlots: StationSlot[];
  stationOrigin: Placement | null;
  stationShape?: LayoutShape;
  stationDefending?: boolean;
  area?: { rx: number; ry: number; heading: number };
  jointSector?: JointSector | null;
  jointTransform?: JointTransform | null;

  // Officers
  officerId?: number | null;
  officerLevel?: number | null;
  officerAI?: boolean;
  officerStars?: number;
  officerCooperation?: number;
  officerTactics?: OfficerTactics | null;
  officerStrategy?: number | null;
  officerRouteStage?: number | null;
  officerIntent?: OfficerIntent | null;
  officerNextAt?: number;
  officerSignal?: MapSignal | null;
  officerSupportAt?: number;
  officerRegroupUntil?: number;
  officerDefenseResponse?: RunningResponse | null;
  urgentOrder?: { plan: OfficerPlan; until: number } | null;

  // Personal tactics
  personalPlan?: PersonalPlan | null;
  personalControl?: boolean;
  personalOrderRevision?: number;

  /** Computer groups only: battle time of the next plan. */
  nextOrder?: number;
}

/** A computer group before its first plan turns it into a formation. */
export type EnemyGroup = Pick<Formation, 'id' | 'number' | 'goal'> & {
  nextOrder: number;
} & Partial<Formation>;
