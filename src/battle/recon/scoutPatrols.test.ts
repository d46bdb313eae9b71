/*
 * Checks the grid of sectors and the life of a patrol: sending, replacement after a loss, relief
 * after a hit and the way home. Each patrol test works with one slot, and moves units and the
 * clock by hand instead of simulating the march. The functions under test pass work on through the
 * slot, which names its scout or asks for a new one.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Actor, BattleState, ScoutSlot } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { passable } from '../../rules/battlefield/passability';
import { actor } from '../state/actorFactory';
import { BASES } from '../state/battleTables';
import { create } from '../state/createBattle';
import {
  dispatchPatrol,
  recoverScouts,
  replenishPatrol,
  resumePatrols,
  scoutHandoffs,
  staffBlocked,
} from './scoutPatrols';
import { reconnaissancePlan } from './sectorPlan';

let s: BattleState;
let slot: ScoutSlot;

beforeEach(() => {
  s = create();
  s.phase = 'running';
  slot = { id: 'sector_5_3', x: 1800, y: 1200, scoutId: null, needsReplacement: false };
  // The battle holds this same object, so the tests can read the outcome from the slot directly.
  s.scoutSlots = [slot];
});

function sendScout(): Actor {
  const scout = dispatchPatrol(s, slot);
  if (!scout) throw new Error('Nobody was sent');
  return scout;
}

function besiege(): Actor {
  // An enemy this close to the left barracks closes them, while the right ones stay open.
  const enemy = actor(s, { id: 'enemy_1', type: 'infantry', team: 1, x: BASES[0].x + 250, y: BASES[0].y });
  s.enemies.push(enemy);
  return enemy;
}

describe('the sectors', () => {
  it('cover the battlefield, each in sight of its post unless the edge of the field is in the way', () => {
    const { slots, columns, rows, dx, dy } = reconnaissancePlan();
    const inner = (row: number) => row > 0 && row < rows - 1;
    expect([columns, rows, slots.length]).toEqual([13, 7, 91]);
    slots.forEach(({ id, x, y }, i) => {
      const left = (i % columns) * dx;
      const row = Math.floor(i / columns);
      const top = row * dy;
      const corners = [left, left + dx].flatMap((cx) =>
        [top, top + dy].map((cy) => Math.hypot(x - cx, y - cy)),
      );
      // The outer rows are exempt, because their posts can't always be placed in reach of all four
      // corners.
      if (inner(row)) expect(Math.max(...corners), id).toBeLessThanOrEqual(298);
      expect(passable(x, y, 'infantry'), id).toBe(true);
    });
    expect([dx * columns, dy * rows]).toEqual([expect.closeTo(WIDTH), expect.closeTo(HEIGHT)]);
  });
});

describe('a patrol', () => {
  it('is replaced in the next round after the barracks is free', () => {
    const scout = sendScout();
    scout.alive = false;
    replenishPatrol(s, scout);
    const enemy = besiege();
    expect([staffBlocked(s, 0), staffBlocked(s, 1)]).toEqual([true, false]);
    // This round is used up although the barracks are closed, which sets the next one to 61 + 60 =
    // 121. The enemy's death at 120 therefore changes nothing until then.
    s.elapsed = 61;
    resumePatrols(s);
    enemy.alive = false;
    s.elapsed = 120;
    resumePatrols(s);
    expect(slot).toMatchObject({ scoutId: null, needsReplacement: true });
    s.elapsed = 121;
    resumePatrols(s);
    expect(slot).toMatchObject({ scoutId: s.scouts[1].id, needsReplacement: false });
  });

  it('is not replaced after the sixth wave of 2030', () => {
    const scout = sendScout();
    // Set after the scout has left, since at six waves the dispatch itself would be refused.
    s.modernBatches = [6, 0];
    scout.alive = false;
    replenishPatrol(s, scout);
    s.elapsed = 60;
    resumePatrols(s);
    expect(slot).toMatchObject({ scoutId: null, needsReplacement: true });
  });

  it('that was hit waits at its post for the relief, and then goes home', () => {
    const scout = sendScout();
    // Having left the barracks matters on the way back: he then counts as home within 235 of the
    // base instead of 25.
    Object.assign(scout, { x: slot.x, y: slot.y, leftBarracks: true });
    replenishPatrol(s, scout);
    s.elapsed = 60;
    resumePatrols(s);
    scoutHandoffs(s);
    // The replacement has been sent but is still near the barracks, so the post isn't handed over
    // yet.
    expect(scout.source).toBe('awaiting_relief');

    const relief = s.scouts[1];
    // 30 from the post is within the 35 that count as having taken it over.
    Object.assign(relief, { x: slot.x + 30, y: slot.y });
    scoutHandoffs(s);
    expect(scout.source).toBe('returning');
    recoverScouts(s);
    // He is on his way home but still far from the base, so he stays on the field.
    expect(s.scouts).toHaveLength(2);

    // 230 from the base lies just inside the ring of 235.
    Object.assign(scout, { x: BASES[0].x + 230, y: BASES[0].y });
    recoverScouts(s);
    expect(s.scouts).toEqual([relief]);
    expect(s.actorIndex.has(scout.id)).toBe(false);
    expect(s.recoveredScoutPeople).toBe(1);
  });
});
