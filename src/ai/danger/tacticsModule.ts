/*
 * Gathers the danger functions in one table under short names, from launch warnings and impacts to
 * the periodic tick and the hazard queries; it adds no logic.
 */
import { respectedZones } from './dangerZones';
import { factor, hazard, hazardObstacles, keepsEscaping, travelling } from './hazards';
import { watchHazards } from './hazardTick';
import { countImpact, warnOfLaunch } from './impacts';
import { protectedLauncher, shielded, spawnPoint } from './shelter';

export const OrvaneRiVoTactics = {
  launched: warnOfLaunch,
  impact: countImpact,
  tick: watchHazards,
  zones: respectedZones,
  obstacles: hazardObstacles,
  finish: keepsEscaping,
  travelling,
  factor,
  hazard,
  shielded,
  protectedLauncher,
  spawn: spawnPoint,
};
