import type { Era, FactionId, Point, Team } from './geometryTypes';

/** Ground under artillery or rocket fire; as a launch warning, ground that is about to be. */
export interface DangerZone extends Point {
  radius: number;
  id: string;
  kind: 'artillery' | 'rocket';
  team: Team;
  hits: number;
  active: boolean;
  activatesAt?: number;
  expiresAt: number;
  lastImpact?: number;
  launchWarning?: boolean;
}

/** A frog marking a target. */
export interface TargetBeam {
  sourceId: string;
  targetId: string;
  from: Point;
  target: Point;
  start: number;
  duration: number;
}

/** Where a machine squad without its vehicle gathers. */
export interface MachineAnchor extends Point {
  heading: number;
  alive: boolean;
}

export interface FlyoverWave {
  id: string;
  team: Team;
  era: Era;
  start: number;
  /** Height fraction of the battlefield at which the wave enters. */
  latitude: number;
  faction: FactionId;
  direction: 1 | -1;
}

export interface AirshowState {
  opening: boolean;
  modern: boolean;
  openingEnemy?: boolean;
  modernEnemy?: boolean;
  waves: FlyoverWave[];
}
