/*
 * Feeds frames to the rounding, which shortens numbers and leaves out patches that would change
 * nothing visible. It remembers what each actor was last told, so the first test sends all its
 * frames through one instance.
 */
import { expect, test } from 'vitest';
import type { PatchRow } from '../../battle/players/frameColumns';
import type { BattleFrame } from './battlePackets';
import { createFrameRounding } from './frameRounding';

/**
 * Columns of a patch row, which is an id followed by pairs of column and value.
 */
const [X, HEADING, HP, ALIVE, FORMATION, GOAL_X] = [1, 4, 6, 7, 33, 36];

test('a slow walk arrives in steps that one sees, and never strays', () => {
  const { process } = createFrameRounding();
  const send = (patches: PatchRow[], removed: string[] = []) => {
    const rest = { added: [], changed: [], events: [], projectiles: [] };
    const frame = { type: 'battle.frame', patches, removed, ...rest };
    return (process(frame as unknown as BattleFrame) as BattleFrame).patches;
  };
  expect(
    send([['a', X, 10.03, HEADING, 1.234, HP, 99.96, ALIVE, true, FORMATION, 'f', GOAL_X, null]]),
  ).toEqual([['a', X, 10, HEADING, 1.23, HP, 100, ALIVE, true, FORMATION, 'f', GOAL_X, null]]);
  let shown = 10;
  let rows = 0;
  for (let x = 10; x < 20; x += 0.01) {
    for (const row of send([['a', X, x]])) {
      rows++;
      shown = row[2] as number;
    }
    // Steps are eighths, so rounding to the nearest strays by half a step at most.
    expect(Math.abs(shown - x)).toBeLessThanOrEqual(1 / 16);
  }
  // Ten units in eighths make 80 steps; the other frames send no row.
  expect(rows).toBe(80);
  // Whoever comes back is told whole.
  expect(send([['a', X, shown]])).toEqual([]);
  // Removal makes the rounding forget the actor, so an unchanged x is sent again.
  expect(send([['a', X, shown]], ['a'])).toEqual([['a', X, shown]]);
});

test('shots and events arrive whole, with shorter numbers', () => {
  const shot = { id: 17, team: 0, start: 65.8999999999984, target: { x: 2706.7760843240817 }, area: null };
  const rest = { added: [], changed: [], removed: [], patches: [] };
  const frame = {
    type: 'battle.frame',
    ...rest,
    events: [shot],
    projectiles: [shot],
  } as unknown as BattleFrame;
  const short = { ...shot, start: 65.9, target: { x: 2706.78 } };
  expect(createFrameRounding().process(frame)).toMatchObject({ events: [short], projectiles: [short] });
  // The rounding works on copies: the caller's shot keeps its full number.
  expect(shot.start).toBe(65.8999999999984);
});
