/*
 * Turns a hit into a brief shift and turn that swell and fade out within 1.2 units of battle time.
 */
import type { HitMotion } from '../../records/battleTypes';

/** How far a hit has pushed something for the moment. */
export interface Recoil {
  x: number;
  y: number;
  /** Radians. */
  turn: number;
}

/**
 * Shared by all who are at rest, hence frozen.
 */
const STILL: Readonly<Recoil> = Object.freeze({ x: 0, y: 0, turn: 0 });
const SECONDS = 1.2;

export function hitPose(hit: HitMotion | null | undefined, time: number): Readonly<Recoil> {
  if (!hit) return STILL;
  const t = (time - hit.time) / SECONDS;
  if (t <= 0 || t >= 1) return STILL;
  // Zero at both ends, so nothing jumps: halfway through it is 1 * 0.5.
  const weight = Math.sin(Math.PI * t) * (1 - t);
  return {
    x: Math.cos(hit.angle) * hit.push * weight,
    y: Math.sin(hit.angle) * hit.push * weight,
    turn: hit.tilt * weight,
  };
}
