import type { ActorRole, ActorType, HitMotion } from './actorTypes';
import type { Era, Point, Point3, Team } from './geometryTypes';

/** Losses of one side by kind. */
export interface Losses {
  vehicles: number;
  infantry: number;
  scoutPeople: number;
  artillery: number;
  rockets: number;
  engineers: number;
  aircraft: number;
  robots: number;
  drones: number;
  [kind: string]: number;
}

export type ScoreKind =
  | 'infantry'
  | 'vehicles'
  | 'robots'
  | 'drones'
  | 'specialUnits'
  | 'scoutPeople'
  | 'artillery'
  | 'rockets'
  | 'engineers'
  | 'aircraft';

export type ScoreLosses = Partial<Record<ScoreKind, number>>;

export interface ScoreRow {
  id: ScoreKind;
  label: string;
  value: number;
  /** First what team 1 lost to team 0, then what team 0 lost to team 1. */
  counts: [number, number];
}

export interface ScoreTable {
  rows: ScoreRow[];
  totals: [number, number];
}

/** A destroyed vehicle, gun, aircraft or machine that stays on the field for 300 s. */
export interface Wreck extends Point {
  id: string;
  type: ActorType;
  role?: ActorRole;
  heading: number;
  era: Era;
  team: Team;
  time: number;
  expiresAt: number;
  hit?: HitMotion;
}

export interface HitEffect extends Point, HitMotion {
  id: string;
  type: ActorType;
  heading: number;
  killed: boolean;
}

/** A destroyed observer still sees for two seconds. */
export interface DeathVision extends Point3 {
  team: Team;
  type: ActorType;
  flying?: boolean;
  visionRange: number;
  expiresAt: number;
}
