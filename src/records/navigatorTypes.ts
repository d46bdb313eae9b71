import type { GridGraph } from '../rules/battlefield/gridSearch';
import type { Point } from './battleTypes';

/** A ghost knows no walls and no slopes, only the outline of the battlefield. */
export type MovementType = 'vehicle' | 'infantry' | 'ghost';

/** The search graphs of one battle, the least recently used first. */
export interface TerrainNavigator {
  readonly graphs: Map<string, GridGraph>;
}

export interface RoutePlan {
  /** Waypoints in order, without the place where the route starts. */
  points: Point[];
  end: Point;
  reachable: boolean;
}
