import { BED_LENGTH, BED_SWING, EXPANSION, HEIGHT, hills, WIDTH } from './battlefieldLayout';
import { BED_WIDTH, ROLLING_RAMP, slopeAt } from './groundHeight';

/**
 * No slope on the whole field is steeper than this. While it stays below what vehicles climb, nobody has to
 * measure a slope to know that a place is passable.
 */
export const certifiedSlope = slopeBound();

/** The steepest slope on a lattice, plus the most that the ground can steepen between two of its points. */
function slopeBound(): number {
  const step = 16;
  const ramp = 1 / (ROLLING_RAMP * WIDTH);
  let steepest = 0;
  for (let i = 0; i <= Math.ceil(WIDTH / step); i++) {
    const x = Math.min(WIDTH, step * i);
    for (let j = 0; j <= Math.ceil(HEIGHT / step); j++) {
      steepest = Math.max(steepest, slopeAt(x, Math.min(HEIGHT, step * j)));
    }
  }
  return steepest + (steepening(ramp) * step) / Math.SQRT2 + 24 * ramp;
}

/** A bound of the height's second derivatives, term by term as the height is made. */
function steepening(ramp: number): number {
  const bedBend = 4 / BED_WIDTH ** 2;
  const bedTurn = BED_SWING / BED_LENGTH;
  const bedCurl = BED_SWING / (BED_LENGTH * BED_LENGTH * EXPANSION);
  let xx = 0.5 * 0.006 ** 2 + 12 * 0.007 ** 2 + 24 * 0.007 * ramp + bedBend;
  let yy = 0.5 * 0.01 ** 2 + 12 * 0.009 ** 2 + bedBend * bedTurn ** 2;
  yy += (4 / (BED_WIDTH * Math.sqrt(2 * Math.E))) * bedCurl;
  let xy = 0.5 * 0.006 * 0.01 + 12 * 0.007 * 0.009 + 12 * 0.009 * ramp + bedBend * bedTurn;
  for (const { h, rx, ry } of hills) {
    xx += (2.8 * h) / rx ** 2;
    yy += (2.8 * h) / ry ** 2;
    xy += (2.8 * h) / (Math.E * rx * ry);
  }
  return Math.max(xx + xy, yy + xy);
}
