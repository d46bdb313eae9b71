/*
 * Gathers the hazard rules and the route search in one object. A unit's notes from `recordOrder`
 * must exist before `hazards` can leave out or halve a zone; without them it returns the list as
 * it came.
 */
import type { Point } from '../../records/battleTypes';
import type { MovementType, TerrainNavigator } from '../../records/navigatorTypes';
import type { Terrain } from '../battlefield/terrainModule';
import type { Zone } from '../battlefield/zoneFootprints';
import { enabled, hazards, recordOrder } from './hazardOrderRules';
import { type SafePlan, safePlan } from './safeRoutes';

export const OrvaneRiVoNavigationTests = {
  enabled,
  recordOrder,
  hazards,
  /** Callers name the terrain first; there is only the one. */
  safePlan: (
    _terrain: Terrain,
    nav: TerrainNavigator,
    from: Point,
    goal: Point,
    type: MovementType,
    avoid: readonly Zone[],
  ): SafePlan => safePlan(nav, from, goal, type, avoid),
};
