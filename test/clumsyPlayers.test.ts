import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playClumsily } from '../bench/clumsy/clumsyBattle';
import { planningClock } from '../src/battle/motion/planningClock';

// A short run of `npm run bench -- clumsy`. A few routes in every step, so that the same battle is fought on every
// machine.
beforeEach(() => {
  let looks = 0;
  vi.spyOn(planningClock, 'now').mockImplementation(() => looks++);
});
afterEach(() => vi.restoreAllMocks());

test.each([
  { seed: 3, era: 'cross' },
  { seed: 8, era: '2030' },
] as const)(
  'nothing that clumsy players do with their pages is thrown out, from $era on',
  ({ seed, era }) => {
    const answers = playClumsily({ seed, era, seconds: 30, haste: 0.9 });
    expect([...answers.keys()]).toEqual(
      expect.arrayContaining(['battle.order late', 'battle.order formation']),
    );
  },
);
