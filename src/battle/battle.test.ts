/*
 * Plays whole battles with fixed seeds through the public battle model and compares what comes
 * out. The first test plays one battle straight through and the same battle with a save, disposal
 * and restore in between, then looks for a difference between the two states. The second plays two
 * matches until they end or time runs out, checks the records once a minute and compares one line
 * of text a match with a stored snapshot. Both need the frozen planning clock, since otherwise the
 * speed of the machine would decide how many routes a step plans.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BattleState } from '../records/battleTypes';
import { OrvaneRiVoDesignModel as M } from './battleModel';
import { planningClock } from './motion/planningClock';
import type { Checkpoint } from './state/checkpoint';
import { battleFaults } from './testing/battleFaults';
import { firstDifference } from './testing/firstDifference';
import { type MatchSetup, openedMatch, playUntil } from './testing/playedMatch';

// How many routes fit into a step depends on the machine; here every step plans all it may.
beforeEach(() => vi.spyOn(planningClock, 'now').mockReturnValue(0));
// Gives the clock its real time back after a test, so that the frozen zero does not leak into
// other tests.
afterEach(() => vi.restoreAllMocks());

/** Saves a battle, closes it and goes on with what was saved. */
function savedAndRestored(s: BattleState): BattleState {
  // The clone cuts the ties between the record and the running battle. Without it, disposing of
  // the battle on the next line could also change what was saved.
  const record = structuredClone(M.checkpoint(s)) as Checkpoint;
  M.dispose(s);
  // The result is a new state, so the caller has to go on with it and not with the one passed in.
  return M.restoreCheckpoint(record);
}

// Both runs reach 150 s from the same setup; the second is saved at 75 s. A field that the
// checkpoint forgets, or a random draw that is not carried over, shows as a difference.
test('the same battle twice is the same battle, also when it was saved half-way', () => {
  const setup: MatchSetup = { seed: 5, own: 'china', enemy: 'usa', strategy: 'rush' };
  const played = playUntil(openedMatch(setup), 150);
  const restored = playUntil(savedAndRestored(playUntil(openedMatch(setup), 75)), 150);
  // Makes sure that there was fighting, for two battles in which nothing happened would also be
  // equal.
  expect(played.losses.infantry).toBeGreaterThan(0);
  expect(battleFaults(played)).toEqual([]);
  expect(firstDifference(played, restored)).toBeNull();
  // The index of actors by id is compared on its own, in addition to the states.
  expect(firstDifference(played.actorIndex, restored.actorIndex)).toBeNull();
});

/**
 * The snapshot below holds a line for each entry in this order, so adding, removing or reordering
 * matches changes it.
 */
const MATCHES: MatchSetup[] = [
  { seed: 7, own: 'usa', enemy: 'europe', formations: 3, strategy: 'rush', modern: true },
  { seed: 16, own: 'india', enemy: 'china', formations: 2, strategy: 'defend', modern: true },
];

/** One line a match: a change of the rules shows as a difference that a player understands. */
function told({ own, enemy }: MatchSetup, { result, losses, enemyLosses }: BattleState): string {
  // The first entry is the own side and the second the enemy. Soldiers, robots and drones are
  // added up as "others"; no further tally enters the line.
  const fallen = [losses, enemyLosses].map(
    ({ vehicles, infantry, robots, drones }) => `${vehicles} vehicles, ${infantry + robots + drones} others`,
  );
  // A match without a result is told as "no end", so running out of time shows in the snapshot
  // instead of throwing here.
  const end = result
    ? `${result.outcome} by ${result.reason} after ${Math.round(result.elapsed)} s`
    : 'no end';
  return `${own} (lost ${fallen[0]}) against ${enemy} (lost ${fallen[1]}): ${end}`;
}

test('whole matches end as they always have, with nothing wrong in their records', () => {
  const stories = MATCHES.map((setup) => {
    const s = openedMatch(setup);
    // At most sixteen rounds, from 60 s to 960 s. The battle is advanced in place, which is why
    // the loop condition and the story after it can read the same state.
    for (let time = 60; s.phase === 'running' && time <= 960; time += 60) {
      expect(battleFaults(playUntil(s, time))).toEqual([]);
    }
    return told(setup, s);
  });
  expect(stories.join('\n')).toMatchInlineSnapshot(`
    "usa (lost 33 vehicles, 125 others) against europe (lost 50 vehicles, 250 others): victory by barracks_destroyed after 109 s
    india (lost 150 vehicles, 750 others) against china (lost 150 vehicles, 738 others): victory by stalemate after 808 s"
  `);
});
