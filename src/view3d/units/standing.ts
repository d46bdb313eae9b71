import type { GroundPoint } from '../../records/battleTypes';
import { actorHeight } from '../../rules/weapons/weaponPose';
import type { Units } from './units';

/** Where something stood when its ground was last measured. */
export interface Standing {
  x: number;
  y: number;
  z: number;
}

/** How much the ground rises for each unit along the map's axes. */
export interface Slope {
  dx: number;
  dy: number;
}

/** The height at which an actor, a wreck, a building or a blast stands. */
export function heightFor(units: Units, record: GroundPoint & { flying?: boolean }): number {
  if (record.flying) return actorHeight(record, units.T);
  const { x, y, z } = record;
  if (z !== undefined && Number.isFinite(z)) return z;
  const known = units.heights.get(record);
  if (known && known.x === x && known.y === y) return known.z;
  const standing = { x, y, z: units.T.heightAt(x, y) };
  units.heights.set(record, standing);
  return standing.z;
}

/** So much air is left under something flat of this width: the drawn ground has corners, and would cut it. */
export function liftOf(width: number): number {
  return 0.4 + 0.02 * width;
}

const CELL = 32;
const REACH = 3;

/** One slope serves a whole cell, for shadows and plates need no better one. */
export function slopeAround({ T, shadowSlopes }: Units, x: number, y: number): Slope {
  const column = Math.floor(x / CELL);
  const row = Math.floor(y / CELL);
  const key = column + 256 * row;
  let slope = shadowSlopes.get(key);
  if (!slope) {
    const middleX = CELL * (column + 0.5);
    const middleY = CELL * (row + 0.5);
    slope = {
      dx: (T.heightAt(middleX + REACH, middleY) - T.heightAt(middleX - REACH, middleY)) / (2 * REACH),
      dy: (T.heightAt(middleX, middleY + REACH) - T.heightAt(middleX, middleY - REACH)) / (2 * REACH),
    };
    shadowSlopes.set(key, slope);
  }
  return slope;
}
