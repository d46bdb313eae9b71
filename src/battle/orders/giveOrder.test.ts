/*
 * Gives orders to an opened battle through giveOrder and checks both the answer and what changes
 * on the formations, their members and the state. Formations are fetched by id and then altered by
 * hand, with an officer, a reaction or moved units, to bring about the case in question.
 */
import { expect, test } from 'vitest';
import type { BattleState, FormationOrder } from '../../records/battleTypes';
import { centroid } from '../state/forces';
import { formation, membersOf, openedBattle } from '../testing/openedBattle';
import { giveOrder } from './giveOrder';

const GOAL = { x: 2500, y: 1100 };

function order(s: BattleState, ids: string[], details: Partial<FormationOrder> = {}) {
  return giveOrder(s, { ids, goal: GOAL, ...details });
}

test('an order without a command is a rush to the point', () => {
  const s = openedBattle();
  const f = formation(s, 'main_1');
  const [busy] = membersOf(s, f);
  // A reaction under way, with its own goal to resume, must be dropped by the new order.
  busy.reaction = { until: 99, resumeGoal: { x: 0, y: 0 } };
  const answer = { near: false, command: 'rush', option: '强盾' };
  expect(order(s, [f.id])).toEqual({ kind: 'formation', id: f.id, ...answer });
  expect(f).toMatchObject({ stage: 'rush', explicit: true, placedMarch: true, openingOrder: false });
  // The point 2500, 1100 is adjusted to 2508, 1092 on its way to the formation.
  expect(f.goal).toEqual({ x: 2508, y: 1092 });
  expect(busy).toMatchObject({ reaction: null, commandActive: true, moveSpeed: 37 });
  expect(s.events.at(-1)).toMatchObject({ type: 'formation_goal', ...answer });
  expect([s.command, s.option, s.sequence]).toEqual(['rush', '强盾', 1]);
});

test('an order to a place beside a formation makes it hold where it stands', () => {
  const s = openedBattle();
  const f = formation(s, 'main_1');
  const { x, y } = centroid(s, f);
  const beside = (distance: number) => order(s, [f.id], { goal: { x: x + distance, y }, command: 'advance' });
  // The distance of 85 is the last that counts as beside, and 86 is a real march. The near order
  // turns the requested advance into a defence.
  expect(beside(85)).toMatchObject({ near: true, command: 'defend' });
  // The goal is the formation's own centre and not the clicked point 85 away from it.
  expect(f).toMatchObject({ hold: true, stage: 'defend_hold', goal: { x, y }, defenseAnchor: { x, y } });
  expect(beside(86)).toMatchObject({ near: false });
});

test('an edit of the same draft keeps the arrangement and the progress on the route', () => {
  const s = openedBattle();
  const f = formation(s, 'main_1');
  const route = [{ x: 1900, y: 1100 }, GOAL];
  // The route is copied for each order, so the two edits do not share an array.
  const commit = (orderId: number, heading: number) =>
    order(s, [f.id], { command: 'advance', shape: '保持', orderId, heading, route: [...route] });
  commit(4, 0);
  const held = f.heldOffsets;
  if (f.marchRoute) f.marchRoute.index = 1;
  // Shifting each unit by a tenth of its y skews the arrangement. Offsets taken afresh would
  // therefore differ from the held ones.
  for (const u of membersOf(s, f)) u.x += u.y / 10;
  commit(4, 1);
  // The same order id keeps the very same offsets object, while the new heading still takes
  // effect.
  expect(f.heldOffsets).toBe(held);
  expect(f.marchRoute?.index).toBe(1);
  expect(f.orderFacing).toBe(1);
  // A new order id counts as a new order, so the skewed arrangement is recorded.
  commit(5, 1);
  expect(f.heldOffsets).not.toEqual(held);
});

test('several formations answer in order; those of officers and those that are gone are left out', () => {
  const s = openedBattle();
  formation(s, 'wing_3').officerId = 1;
  const result = order(s, ['gone', 'wing_3', 'wing_2', 'main_1'], { command: 'defend' });
  expect(result).toMatchObject({ kind: 'formations', orders: [{ id: 'wing_2' }, { id: 'main_1' }] });
  expect(formation(s, 'wing_2')).toMatchObject({ stage: 'defend_move', placedMarch: false });
  expect(order(s, ['wing_3'])).toEqual({ kind: 'ignored' });
  // The ignored order counts too, because the sequence rises before the formations are looked up.
  expect(s.sequence).toBe(2);
});

test("an officer's order leaves alone what the player has chosen", () => {
  const s = openedBattle();
  const f = formation(s, 'wing_2');
  f.officerId = 1;
  s.inputMode = { kind: 'recon' };
  order(s, [f.id], { command: 'advance', shape: '保持', officer: true });
  expect(f).toMatchObject({ shape: '保持', stage: 'advance', placedMarch: false });
  // The player's preset shape and the open reconnaissance input both outlast the officer's order.
  expect([s.marchShape, s.inputMode.kind]).toEqual(['强盾', 'recon']);
});

test('routes of ordered units are planned first', () => {
  const s = openedBattle();
  const [a, b, c] = s.units;
  s.planQueue = [a.id, b.id, c.id];
  b.commandRoute = true;
  // An order for no formation is ignored, yet it still sorts the queue, which lets this test look
  // at the sorting alone.
  order(s, []);
  // Only b has a commanded route; a and c keep their order behind it.
  expect(s.planQueue).toEqual([b.id, a.id, c.id]);
});
