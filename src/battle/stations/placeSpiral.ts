import { GOLDEN_ANGLE } from '../../rules/bearings';

/** Nobody looks for a free place at more points than these. */
export const SPIRAL_POINTS = 4096;

/**
 * The directions of the points on the spiral along which free places are looked for. A hundred soldiers who
 * dig in at the edge of the field try tens of thousands of points between them.
 */
export const spiralCos = Float64Array.from({ length: SPIRAL_POINTS }, (_, i) => Math.cos(i * GOLDEN_ANGLE));
export const spiralSin = Float64Array.from({ length: SPIRAL_POINTS }, (_, i) => Math.sin(i * GOLDEN_ANGLE));
