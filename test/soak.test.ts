import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NeglectWatch } from '../bench/soak/neglect';
import { playSoakMatch } from '../bench/soak/soakMatch';
import { MODES } from '../bench/soak/soakModes';
import { planningClock } from '../src/battle/motion/planningClock';
import { openedBattle } from '../src/battle/testing/openedBattle';
import type { Actor } from '../src/records/battleTypes';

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

test('it tells of guns, waves and regiments that a battle has forgotten', () => {
  const s = openedBattle(3);
  const watch = new NeglectWatch();
  const look = (time: number) => {
    s.elapsed = time;
    return watch.look(s);
  };
  s.fires['1970'] = { enabled: true, zones: [{ x: 2000, y: 1000, radius: 95 }] };
  s.supportUnits = [{ id: 'A1', type: 'artillery', alive: true, team: 0, supportStage: 'ready' } as Actor];
  const [wave, regiment] = s.formations;
  wave.incoming = true;
  regiment.number = null;
  expect([look(0), look(2)]).toEqual([[], []]);
  expect(look(3)).toEqual([expect.stringContaining('no number')]);
  expect(look(60)).toEqual([
    expect.stringContaining('A1 fires at no'),
    expect.stringContaining('joins nobody'),
  ]);
});
