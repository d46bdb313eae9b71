import { describe, expect, test } from 'vitest';
import type { Actor, BattleState } from '../../records/battleTypes';
import { centroid } from '../state/forces';
import { formation, membersOf, openedBattle } from '../testing/openedBattle';
import { mapClick } from './mapClick';

describe('ordering formations', () => {
  test('an order without a command is a rush to the point', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const [busy] = membersOf(s, f);
    busy.reaction = { until: 99, resumeGoal: { x: 0, y: 0 } };
    s.inputMode = { kind: 'formation', id: f.id };
    const order = { near: false, command: 'rush', option: '强盾' };
    expect(mapClick(s, 2500, 1100)).toEqual({ kind: 'formation', id: f.id, ...order });
    expect(f).toMatchObject({ stage: 'rush', explicit: true, placedMarch: true, openingOrder: false });
    expect(f.goal).toEqual({ x: 2508, y: 1092 });
    expect(busy).toMatchObject({ reaction: null, commandActive: true, moveSpeed: 37 });
    expect(s.events.at(-1)).toMatchObject({ type: 'formation_goal', ...order });
    expect([s.command, s.option, s.sequence, s.inputMode.kind]).toEqual(['rush', '强盾', 1, 'none']);
  });

  test('a tap beside a formation makes it hold where it stands', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const { x, y } = centroid(s, f);
    s.inputMode = { kind: 'formation', id: f.id };
    expect(mapClick(s, x + 85, y, { command: 'advance' })).toMatchObject({ near: true, command: 'defend' });
    expect(f).toMatchObject({ hold: true, stage: 'defend_hold', goal: { x, y }, defenseAnchor: { x, y } });
    s.inputMode = { kind: 'formation', id: f.id };
    expect(mapClick(s, x + 86, y, { command: 'advance' })).toMatchObject({ near: false });
  });

  test('an edit of the same draft keeps the arrangement and the progress on the route', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const route = [
      { x: 1900, y: 1100 },
      { x: 2300, y: 1300 },
    ];
    const commit = (orderId: number, heading: number) => {
      s.inputMode = { kind: 'formation', id: f.id };
      mapClick(s, 2300, 1300, { command: 'advance', shape: '保持', orderId, heading, route: [...route] });
    };
    commit(4, 0);
    const held = f.heldOffsets;
    if (f.marchRoute) f.marchRoute.index = 1;
    for (const u of membersOf(s, f)) u.x += u.y / 10;
    commit(4, 1);
    expect(f.heldOffsets).toBe(held);
    expect(f.marchRoute?.index).toBe(1);
    expect(f.orderFacing).toBe(1);
    commit(5, 1);
    expect(f.heldOffsets).not.toEqual(held);
  });

  test('several formations answer in order; those of officers and those that are gone are left out', () => {
    const s = openedBattle();
    formation(s, 'wing_3').officerId = 1;
    const ids = ['gone', 'wing_3', 'wing_2', 'main_1'];
    s.inputMode = { kind: 'formations', ids };
    const result = mapClick(s, 2500, 1100, { command: 'defend' });
    expect(result).toMatchObject({ kind: 'formations', orders: [{ id: 'wing_2' }, { id: 'main_1' }] });
    expect(formation(s, 'wing_2')).toMatchObject({ stage: 'defend_move', placedMarch: false });
    s.inputMode = { kind: 'formation', id: 'wing_3' };
    expect(mapClick(s, 2500, 1100)).toEqual({ kind: 'ignored' });
    expect(s.sequence).toBe(2);
  });

  test("an officer's order on a view touches neither the player's shape nor his input", () => {
    const s = openedBattle();
    const f = formation(s, 'wing_2');
    f.officerId = 1;
    s.inputMode = { kind: 'recon' };
    const view: BattleState = Object.create(s, {
      formations: { value: [f], writable: true },
      activeEra: { value: f.era, writable: true },
      marchShape: { value: '保持', writable: true },
      inputMode: { value: { kind: 'formation', id: f.id }, writable: true },
    });
    mapClick(view, 2500, 900, { command: 'advance', officer: true });
    expect(f).toMatchObject({ shape: '保持', stage: 'advance', placedMarch: false });
    expect([s.marchShape, s.inputMode.kind, s.sequence, view.sequence]).toEqual(['强盾', 'recon', 0, 1]);
    expect([s.command, s.option]).toEqual(['advance', '保持']);
  });

  test('routes of ordered units are planned first', () => {
    const s = openedBattle();
    const [a, b, c] = s.units;
    s.planQueue = [a.id, b.id, c.id];
    b.commandRoute = true;
    s.inputMode = { kind: 'formations', ids: [] };
    mapClick(s, 2000, 1000);
    expect(s.planQueue).toEqual([b.id, a.id, c.id]);
  });
});

describe('support fire', () => {
  test('six zones open the fire of both eras', () => {
    const s = openedBattle();
    s.inputMode = { kind: 'fire', era: 'all', points: [] };
    expect(mapClick(s, 2000, 1000)).toEqual({ kind: 'fire_point', remaining: 5 });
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
    expect(mapClick(s, 3000, 1000)).toEqual({ ...batch, id: 'R1', remaining: 1 });
    expect(mapClick(s, 3100, 1000)).toEqual({ ...batch, id: 'R3', remaining: 0 });
    expect(s.supportUnits[2].lastFireArea?.x).toBe(3100);
    expect(s.inputMode.kind).toBe('none');
    s.inputMode = { kind: 'rocket', id: 'R2' };
    expect(mapClick(s, 3000, 1000)).toEqual({ kind: 'rocket_unavailable' });
  });
});
