import type { Actor, BattleState, CollisionMode, Point } from './battleTypes';

/** Something that stands on the battlefield and never moves. */
export interface StaticCircle extends Point {
  radius: number;
}

/** What a battle asks of the collision runtime that it carries. */
export interface CollisionRuntime {
  mode(s: BattleState): CollisionMode;
  setMode(s: BattleState, value: unknown): boolean;
  radius(a: Actor): number;
  update(s: BattleState, actors: readonly Actor[]): void;
  move(s: BattleState, a: Actor, p: Point): Point;
  steer(s: BattleState, a: Actor, p: Point): Point;
  relocate(s: BattleState, a: Actor, p: Point): void;
  /** Both at once, as every actor on the march needs them. */
  step(s: BattleState, a: Actor, p: Point): void;
  clear(s: BattleState): void;
  routeClear(s: BattleState, a: Actor, p: Point): boolean;
  clearSight(s: BattleState, from: Point, to: Point): boolean;
  /** Polygons in world units that the observer cannot see into. */
  visionShadows(s: BattleState, observer: Point): readonly (readonly Point[])[];
  clearSightCache(s: BattleState): void;
  cover(s: BattleState, a: Actor, impact: Point): Point | null;
  /** Where the actor can stand who is sent to a point: there, or beside what stands there. */
  freePlace(s: BattleState, a: Actor, p: Point): Point;
  /** Whether the actor, close to a corner of his route, may already head for the next. */
  cutsCorner(s: BattleState, a: Actor, corner: Point, next: Point): boolean;
  blocker(s: BattleState, a: Actor, p: Point): StaticCircle | null;
  diagnostics(s: BattleState): { mode: CollisionMode; cells: number; fields: number; pairs: number };
}
