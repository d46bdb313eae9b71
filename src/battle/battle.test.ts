import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from './battleModel';
import { planningClock } from './motion/planningClock';
import type { BattleState } from './state/battleTypes';
import type { Checkpoint } from './state/checkpoint';
import { firstDifference } from './testing/firstDifference';
import { openedMatch, playUntil } from './testing/playedMatch';

// How many routes fit into a step depends on the machine; here every step plans all it may.
beforeEach(() => vi.spyOn(planningClock, 'now').mockReturnValue(0));
afterEach(() => vi.restoreAllMocks());

/** Saves a battle, closes it and goes on with what was saved. */
function savedAndRestored(s: BattleState): BattleState {
  const record = structuredClone(M.checkpoint(s)) as Checkpoint;
  M.dispose(s);
  return M.restoreCheckpoint(record);
}

test('the same battle twice is the same battle, also when it was saved half-way', () => {
  const setup = { seed: 5, own: 'china', enemy: 'usa', strategy: 'rush' } as const;
  const played = playUntil(openedMatch(setup), 240);
  const restored = playUntil(savedAndRestored(playUntil(openedMatch(setup), 120)), 240);
  expect(played.elapsed).toBeGreaterThan(120);
  expect(firstDifference(played, restored)).toBeNull();
  expect(firstDifference(played.actorIndex, restored.actorIndex)).toBeNull();
});
