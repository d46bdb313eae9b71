import { zones } from './dangerZones';
import { factor, finish, hazard, obstacles, travelling } from './hazards';
import { tick } from './hazardTick';
import { impact, launched } from './impacts';
import { protectedLauncher, shielded, spawnPoint } from './shelter';

export const OrvaneRiVoTactics = {
  launched,
  impact,
  tick,
  zones,
  obstacles,
  finish,
  travelling,
  factor,
  hazard,
  shielded,
  protectedLauncher,
  spawn: spawnPoint,
};
