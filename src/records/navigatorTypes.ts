import type { Point } from './geometryTypes';

/** A ghost knows no walls and no slopes, only the outline of the battlefield. */
export type MovementType = 'vehicle' | 'infantry' | 'ghost';

export interface GridCell {
  gx: number;
  gy: number;
}

/** The ground as a route search sees it: cells that cost more or less to enter, and walls. */
export interface SearchGraph {
  /** Routes by "start column,start row,end column,end row"; absent before the first search. */
  routeCache?: Map<string, Point[]>;
  /** The cells by column, as a saved battle keeps them. Made anew at each look: take it once. */
  readonly grid: { weight: number }[][];
  /** Makes a cell so dear that ways rather lead round it. A wall stays one. */
  avoid(gx: number, gy: number): void;
  /** The cells of a cheapest way, after the start up to the end, as `place` makes them; none when there is no way. */
  search<Place>(start: GridCell, end: GridCell, place: (gx: number, gy: number) => Place): Place[];
}

/** The search graphs of one battle, the least recently used first. */
export interface TerrainNavigator {
  readonly graphs: Map<string, SearchGraph>;
}

export interface RoutePlan {
  /** Waypoints in order, without the place where the route starts. */
  points: Point[];
  end: Point;
  reachable: boolean;
}
