import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playSoakMatch } from '../bench/soak/soakMatch';
import { MODES } from '../bench/soak/soakModes';
import { planningClock } from '../src/battle/motion/planningClock';

// A short run of `npm run bench -- soak`, which plays on for as long as anybody wants.
beforeEach(() => vi.spyOn(planningClock, 'now').mockReturnValue(0));
afterEach(() => vi.restoreAllMocks());

/** Seconds of battle: long enough for the armies to meet, for a wave and for a restored save. */
const LENGTH = 105;
/** The share of everybody's time that may go by on the spot. Where actors wedge it is a hundred times as much. */
const STANDING = 0.001;

test.each(['phone spatial', 'desktop basic', 'walls none', 'shared'])(
  'a match under random orders holds together, and everybody gets on: %s',
  (name) => {
    const mode = MODES.find((candidate) => candidate.name === name) ?? MODES[0];
    const { faults, saves, stood } = playSoakMatch(4, mode, LENGTH);
    expect(faults).toEqual([]);
    expect(saves).toBeGreaterThan(0);
    expect(stood).toBeLessThan(STANDING);
  },
);
