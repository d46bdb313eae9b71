/*
 * Taps on the map of an opened battle and checks both the answer of mapClick and the state it
 * leaves behind. Each test sets inputMode by hand, since that mode decides what the same point
 * means. Formation orders, the six artillery zones and the rocket launchers are covered, and with
 * them the moment at which a mode closes.
 */
import { describe, expect, test } from 'vitest';
import type { Actor } from '../../records/battleTypes';
import { openedBattle } from '../testing/openedBattle';
import { mapClick } from './mapClick';

test('a tap sends those who wait for it, unless it names others, and then nobody waits any more', () => {
  const s = openedBattle();
  s.inputMode = { kind: 'formation', id: 'main_1' };
  expect(mapClick(s, 2500, 1100)).toMatchObject({ kind: 'formation', id: 'main_1', command: 'rush' });
  expect(s.inputMode.kind).toBe('none');
  // The first tap closed the mode, so the same point now finds nothing that waits for it.
  expect(mapClick(s, 2500, 1100)).toEqual({ kind: 'ignored' });
  s.inputMode = { kind: 'recon' };
  // Ids in the placement make this an order, and orders are weighed before the recon mode, which
  // closes with it.
  expect(mapClick(s, 2500, 1100, { ids: ['wing_2'] })).toMatchObject({ kind: 'formation', id: 'wing_2' });
  expect(s.inputMode.kind).toBe('none');
  // What is no point sends nobody, and whoever waited still waits.
  s.inputMode = { kind: 'formation', id: 'main_1' };
  expect(mapClick(s, Number.NaN, 1100)).toEqual({ kind: 'ignored' });
  expect(s.inputMode.kind).toBe('formation');
});

describe('support fire', () => {
  test('six zones open the fire of both eras', () => {
    const s = openedBattle();
    s.inputMode = { kind: 'fire', era: 'all', points: [] };
    expect(mapClick(s, 2000, 1000)).toEqual({ kind: 'fire_point', remaining: 5 });
    // 11.9 from the zone at 2000 is less than the slip distance of 12, so nothing is added.
    // Exactly 12 already counts as a new zone.
    expect(mapClick(s, 2011.9, 1000)).toEqual({ kind: 'fire_duplicate', count: 1 });
    expect(mapClick(s, 2012, 1000)).toEqual({ kind: 'fire_point', remaining: 4 });
    for (const x of [2100, 2200, 2300]) mapClick(s, x, 1000);
    expect(mapClick(s, 2400, 1000)).toEqual({ kind: 'fire_complete' });
    expect(s.fires['1970'].zones.map((zone) => zone.x)).toEqual([2000, 2012, 2100]);
    expect(s.fires['2030']).toMatchObject({ enabled: true, cursor: 0 });
    expect(mapClick(s, 2500, 1000)).toEqual({ kind: 'ignored' });
  });

  test('launchers that were lost are passed over', () => {
    const s = openedBattle();
    s.supportUnits = ['R1', 'R2', 'R3'].map((id) => ({ ...s.units[0], id, type: 'rocket' }) as Actor);
    s.inputMode = { kind: 'rockets', ids: ['R1', 'R2', 'R3'], index: 0 };
    s.supportUnits[1].alive = false;
    const batch = { kind: 'rocket_batch', queued: true };
    // R2 is dead, so only R3 is left to count after R1 has its target.
    expect(mapClick(s, 3000, 1000)).toEqual({ ...batch, id: 'R1', remaining: 1 });
    expect(mapClick(s, 3100, 1000)).toEqual({ ...batch, id: 'R3', remaining: 0 });
    expect(s.supportUnits[2].lastFireArea?.x).toBe(3100);
    expect(s.inputMode.kind).toBe('none');
    s.inputMode = { kind: 'rocket', id: 'R2' };
    expect(mapClick(s, 3000, 1000)).toEqual({ kind: 'rocket_unavailable' });
  });
});
