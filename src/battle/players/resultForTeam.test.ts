/*
 * Lets the left side win a small match by taking the other base, then turns the result for the
 * right side and compares the two.
 */
import { expect, test } from 'vitest';
import { evaluateMatch } from '../match/matchResult';
import { emptyMatch, field } from '../testing/smallMatch';
import { resultForTeam } from './resultForTeam';

test('the right side reads the result from its own place', () => {
  const s = emptyMatch();
  field(s, 0);
  // The losses differ on purpose; with equal ones a missing exchange would go unnoticed.
  s.defeatScoreLosses = [{ infantry: 3 }, { vehicles: 2 }];
  s.bases[1].capturedBy = 0;
  evaluateMatch(s, 'barracks_capture');
  const { result } = s;
  if (!result) throw new Error('No result');
  const turned = resultForTeam(result, 1);
  expect(result.outcome).toBe('victory');
  expect(turned).toMatchObject({ outcome: 'defeat', ownLosses: result.enemyLosses });
  expect(turned?.score.totals).toEqual([...result.score.totals].reverse());
  expect(turned?.score.rows.map(({ counts }) => counts)).toEqual(
    result.score.rows.map(({ counts }) => [...counts].reverse()),
  );
  // Turning twice has to give back the original values, whereas team 0 gets the very same object.
  expect(resultForTeam(turned, 1)).toEqual(result);
  expect(resultForTeam(result, 0)).toBe(result);
});
