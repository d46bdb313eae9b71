// @ts-nocheck Skeleton: the signatures are agreed, the code is being written.
import type { Actor, Point3 } from '../battle/state/battleTypes';
import type { Terrain } from '../rules/battlefield/terrainModule';

export interface ParachutePose extends Point3 {
  visible: boolean;
  altitude: number;
  open: number;
  sway: number;
}

export function transportPose(flight: Actor, terrain: Terrain): Point3 {
  // The actor's x and y are read at the moment of the call, so a pose already returned does not
  // follow later moves; z is a constant 160, whatever the ground.
  return { x: flight.x, y: flight.y, z: 160 };
}

export function parachutePose(team: Actor, time: number, terrain: Terrain): ParachutePose {
  return { visible: false, x: team.x, y: team.y, z: 0, altitude: 0, open: 0, sway: 0 };
}
