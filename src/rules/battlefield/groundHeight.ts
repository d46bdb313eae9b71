import type { Point } from '../../records/battleTypes';
import { bedAt, hills, WIDTH } from './battlefieldLayout';
import { inside } from './battlefieldOutline';
import { besideBuilding } from './buildingMargins';

/** The ground under a point, as far as it matters to who walks there. */
export interface Ground extends Point {
  height: number;
  slope: number;
  /** The gradient of the height. */
  dx: number;
  dy: number;
  roughness: number;
}

export interface TerrainSample extends Ground {
  /** In the margin of a building or outside the outline. */
  blocked: boolean;
  riverbed: boolean;
}

/** The plain of the west ends at this share of the width; the ground then starts to roll, over a ramp. */
const ROLLING_START = 0.27;
export const ROLLING_RAMP = 0.13;
/** Surely behind the ramp, however one rounds. */
const ALL_ROLLING = (ROLLING_START + ROLLING_RAMP) * WIDTH + 1;
export const BED_WIDTH = 75;
/** Beyond this distance from the river's centre line, its dip is lost in the last digit of a height. */
const BED_REACH = 480;

/** Slopes are measured over twice this distance. */
const REACH = 6;
/** The sines and cosines by which each wave of the ground turns over that distance. */
const SIN_006 = Math.sin(0.006 * REACH);
const SIN_010 = Math.sin(0.01 * REACH);
const SIN_007 = Math.sin(0.007 * REACH);
const COS_007 = Math.cos(0.007 * REACH);
const SIN_009 = Math.sin(0.009 * REACH);
/** Seen from 6 units further on, a hill is the same up to a factor; these are its constant parts. */
const hillSides = hills.map(({ rx, ry, h }) => ({
  bendX: (2.8 * REACH) / rx ** 2,
  bendY: (2.8 * REACH) / ry ** 2,
  scaleX: 2 * h * Math.exp(-1.4 * (REACH / rx) ** 2),
  scaleY: 2 * h * Math.exp(-1.4 * (REACH / ry) ** 2),
}));

/** Rewritten by every question for a slope. */
const probe: Point = { x: 0, y: 0 };
const probed = unmeasured();
/** The river's dip at a point and to its four sides. Written anew for every ground. */
const dips = new Float64Array(5);

/** Whoever knows how high the ground lies. */
export interface HeightMap {
  heightAt(x: number, y: number): number;
}

export function heightAt(x: number, y: number): number {
  let height = 8 + 0.5 * Math.sin(0.006 * x) * Math.sin(0.01 * y);
  const rolling = rollingAt(x);
  if (rolling > 0) height += rolling * (12 + 12 * Math.sin(0.007 * x) * Math.cos(0.009 * y));
  for (const hill of hills) {
    const u = (x - hill.x) / hill.rx;
    const v = (y - hill.y) / hill.ry;
    height += hill.h * Math.exp(-(u * u + v * v) * 1.4);
  }
  return height - bedDip(x - bedAt(y));
}

/** The ground in the form in which the rules of guns and shots take it. */
export const ground = { heightAt };

export function sample(x: number, y: number): TerrainSample {
  return {
    ...measureGround(unmeasured(), { x, y }),
    blocked: besideBuilding(x, y) || !inside(x, y),
    riverbed: Math.abs(x - bedAt(y)) < 60,
  };
}

export function slopeAt(x: number, y: number): number {
  probe.x = x;
  probe.y = y;
  return measureGround(probed, probe).slope;
}

/** A record for `measureGround` to fill. */
export function unmeasured(): Ground {
  const none = Number.NaN;
  return { x: none, y: none, height: none, slope: none, dx: none, dy: none, roughness: none };
}

/**
 * Writes the ground at a point into a record. The gradient is the difference of the heights 6 units to either
 * side. Every moving actor asks for it in every step, so the differences are taken term by term in closed form,
 * which spares four more heights.
 */
export function measureGround(ground: Ground, { x, y }: Point): Ground {
  const waveX = Math.sin(0.006 * x);
  const waveY = Math.sin(0.01 * y);
  let height = 8 + 0.5 * waveX * waveY;
  let riseX = Math.cos(0.006 * x) * SIN_006 * waveY;
  let riseY = waveX * Math.cos(0.01 * y) * SIN_010;

  const ahead = rollingAt(x + REACH);
  if (ahead > 0) {
    const rolling = rollingAt(x);
    const rollX = Math.sin(0.007 * x);
    const rollY = Math.cos(0.009 * y);
    const here = rollX * COS_007;
    const turn = Math.cos(0.007 * x) * SIN_007;
    height += rolling * (12 + 12 * rollX * rollY);
    riseX += ahead * (12 + 12 * (here + turn) * rollY);
    riseX -= rollingAt(x - REACH) * (12 + 12 * (here - turn) * rollY);
    riseY -= rolling * 24 * rollX * Math.sin(0.009 * y) * SIN_009;
  }

  for (let i = 0; i < hills.length; i++) {
    const hill = hills[i];
    const side = hillSides[i];
    const u = (x - hill.x) / hill.rx;
    const v = (y - hill.y) / hill.ry;
    const share = Math.exp(-(u * u + v * v) * 1.4);
    height += hill.h * share;
    riseX -= side.scaleX * share * smallSinh(side.bendX * (x - hill.x));
    riseY -= side.scaleY * share * smallSinh(side.bendY * (y - hill.y));
  }

  const bed = bedAt(y);
  if (Math.abs(x - bed) < BED_REACH) {
    dips[0] = x - bed;
    dips[1] = x + REACH - bed;
    dips[2] = x - REACH - bed;
    dips[3] = x - bedAt(y + REACH);
    dips[4] = x - bedAt(y - REACH);
    // In a loop `bedDip` becomes part of this function; five calls of it would stay calls.
    for (let i = 0; i < dips.length; i++) dips[i] = bedDip(dips[i]);
    height -= dips[0];
    riseX -= dips[1] - dips[2];
    riseY -= dips[3] - dips[4];
  }

  const dx = riseX / (2 * REACH);
  const dy = riseY / (2 * REACH);
  ground.x = x;
  ground.y = y;
  ground.height = height;
  ground.slope = Math.sqrt(dx * dx + dy * dy);
  ground.dx = dx;
  ground.dy = dy;
  ground.roughness = 0.03 + 0.09 * Math.abs(Math.sin(0.027 * x) * Math.cos(0.021 * y));
  return ground;
}

/** The share of its speed, 0.3 to 1, that an actor keeps on this ground with this heading. */
export function movementFactor(x: number, y: number, heading: number, ground: Ground = sample(x, y)): number {
  return easeOf(ground, { cos: Math.cos(heading), sin: Math.sin(heading) });
}

/** A heading, by what everything that follows from it is worked out with. */
export interface Facing {
  cos: number;
  sin: number;
}

/** The same on ground that has been measured. */
export function easeOf(ground: Ground, facing: Facing): number {
  const uphill = Math.max(0, ground.dx * facing.cos + ground.dy * facing.sin);
  const factor = 1 / (1 + 1.7 * ground.slope + 3 * uphill + 0.8 * ground.roughness);
  return Math.min(1, Math.max(0.3, factor));
}

/** How much of the rolling ground there is: none in the west, all of it in the east. */
function rollingAt(x: number): number {
  if (x > ALL_ROLLING) return 1;
  return Math.min(1, Math.max(0, (x / WIDTH - ROLLING_START) / ROLLING_RAMP));
}

/** How deep the river has cut in at a distance from its centre line. */
function bedDip(distance: number): number {
  if (Math.abs(distance) > BED_REACH) return 0;
  return 2 * Math.exp(-((distance / BED_WIDTH) ** 2));
}

/** Exact to the last digits for the small arguments of a hill; where they grow, nothing is left of the hill. */
function smallSinh(q: number): number {
  const square = q * q;
  return q * (1 + (square / 6) * (1 + (square / 20) * (1 + square / 42)));
}
