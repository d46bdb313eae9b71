import type { Actor, Point, Point3 } from '../records/battleTypes';
import type { HeightMap } from '../rules/battlefield/groundHeight';

// Where the flat map and the 3D view both show a transport aircraft and the scouts that jump from it.

export interface ParachutePose extends Point3 {
  visible: boolean;
  /** Above the ground where the scout will land. */
  altitude: number;
  /** How far the canopy is open, 0 to 1. */
  open: number;
  /** Radians. */
  sway: number;
}

const FLIGHT_ALTITUDE = 160;
const OPENING_SECONDS = 0.65;

export function transportPose(flight: Point, terrain: HeightMap): Point3 {
  return { x: flight.x, y: flight.y, z: terrain.heightAt(flight.x, flight.y) + FLIGHT_ALTITUDE };
}

export type Parachutist = Pick<
  Actor,
  'x' | 'y' | 'alive' | 'descentStart' | 'landAt' | 'jumpDelay' | 'dropOrigin' | 'releaseVelocity'
>;

/** A scout that jumps later leaves the aircraft further along its track; all drift on their way down. */
export function parachutePose(scout: Parachutist, time: number, terrain: HeightMap): ParachutePose {
  const delay = scout.jumpDelay ?? 0;
  const origin = scout.dropOrigin ?? scout;
  const jump = (scout.descentStart ?? 0) + delay;
  const age = time - jump;
  const t = Math.min(1, Math.max(0, age / ((scout.landAt ?? 0) - jump)));
  const releaseX = origin.x + (scout.releaseVelocity ?? 0) * delay;
  const drift = Math.sin(Math.PI * t);
  const phase = 19 * delay;
  const ground = terrain.heightAt(scout.x, scout.y);
  const altitude = (terrain.heightAt(origin.x, origin.y) + FLIGHT_ALTITUDE - ground) * (1 - t);
  return {
    visible: age >= 0 && t < 1 && scout.alive !== false,
    x: releaseX + (scout.x - releaseX) * t + 7 * Math.sin(0.8 * age + phase) * drift,
    y: origin.y + (scout.y - origin.y) * t + 9 * Math.sin(0.6 * age + phase) * drift,
    z: ground + altitude,
    altitude,
    open: Math.min(1, Math.max(0, age / OPENING_SECONDS)),
    sway: 0.09 * Math.sin(1.5 * age + phase) * drift,
  };
}
