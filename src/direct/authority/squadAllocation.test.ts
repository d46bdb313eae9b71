/*
 * Checks how actors are dealt out to players, which input is refused, and how a plain count is
 * divided. The main case mixes chains of escorts with launchers and guns, so that grouping,
 * spreading and evening out all show in one result.
 */
import { expect, test } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { allocateIntactSquads, divide } from './squadAllocation';

/**
 * Holds just the fields that the deal reads.
 */
function actor(id: string, type: Actor['type'] = 'infantry', escortId?: string) {
  return { id, type, escortId, team: 0 as const };
}

test('squads stay together, launchers and guns are spread, and then the numbers are evened out', () => {
  const actors = [
    actor('t1', 'vehicle'),
    actor('i1', 'infantry', 't1'),
    actor('i2', 'infantry', 'i1'),
    actor('i3', 'infantry', 'elsewhere'),
    actor('r1', 'rocket'),
    actor('r2', 'rocket'),
    actor('g1', 'artillery'),
    actor('g2', 'artillery', 'r2'),
  ];
  // The order is t1's three, r2 with g2, then g1, i3 and r1 by id. Player a gets the three; b gets
  // r2 and g2, having fewer actors, and then g1 for the same reason. At 3 to 3, i3 goes to a as
  // the first, and r1 follows because b has a launcher already: 5 to 3.
  const { allocations, ...counts } = allocateIntactSquads(actors, ['a', 'b']);
  const ownerOf = (id: string) => allocations.get(id);
  expect([ownerOf('t1'), ownerOf('i1'), ownerOf('i2')]).toEqual(['a', 'a', 'a']);
  expect(new Set([ownerOf('r1'), ownerOf('r2')]).size).toBe(2);
  expect(ownerOf('g2')).toBe(ownerOf('r2'));
  // The gun that escorts a launcher counts with it.
  expect(counts).toEqual({ loads: [5, 3], artillery: [0, 1], rockets: [1, 1] });
  expect(allocations.size).toBe(actors.length);
});

test('whoever is dealt out must be told apart, be of one side, and have one to three players to go to', () => {
  const soldier = actor('i1');
  // No actors are fine, and each player still gets his zeros.
  expect(allocateIntactSquads([], ['a'])).toEqual({
    allocations: new Map(),
    loads: [0],
    artillery: [0],
    rockets: [0],
  });
  expect(() => allocateIntactSquads([soldier], [])).toThrow('Invalid players');
  expect(() => allocateIntactSquads([soldier], ['a', 'a'])).toThrow('Invalid players');
  expect(() => allocateIntactSquads([soldier], ['a', 'b', 'c', 'd'])).toThrow('Invalid players');
  expect(() => allocateIntactSquads([soldier, soldier], ['a'])).toThrow('Duplicate actor');
  expect(() => allocateIntactSquads([soldier, { ...actor('i2'), team: 1 }], ['a'])).toThrow(
    'one side at a time',
  );
});

test('what is left over goes to the first players', () => {
  expect([divide(0, 2), divide(7, 3), divide(1, 3)]).toEqual([
    [0, 0],
    [3, 2, 2],
    [1, 0, 0],
  ]);
  // In turn: too many players, a negative count, a fraction, and no players.
  for (const [total, players] of [
    [3, 4],
    [-1, 1],
    [1.5, 1],
    [1, 0],
  ]) {
    expect(() => divide(total, players)).toThrow('Invalid allocation');
  }
});
