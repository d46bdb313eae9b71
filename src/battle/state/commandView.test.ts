/*
 * Checks that `commandView` turns a battle round for the right side without touching the left
 * side's controls, that `sync` carries the counters back, and that `battleUnder` finds the battle
 * again.
 */
import { expect, test } from 'vitest';
import { emit } from '../events/eventLog';
import { BASES } from './battleTables';
import { battleUnder } from './battleView';
import { commandView, sync } from './commandView';
import { create } from './createBattle';
import { createEraControls } from './eraControls';

test('the right side commands through its view as if it were the left', () => {
  const s = create();
  const controls = createEraControls();
  const formations = s.formations.slice(0, 1);
  const view = commandView(s, 1, formations, controls);
  expect(view).toMatchObject({ commandTeam: 1, commandBases: [BASES[1], BASES[0]] });
  expect(view.units).toBe(s.enemies);
  expect(view.enemies).toBe(s.units);

  // The view has control fields of its own over `controls`, so the shape lands in the 2030 set
  // there. The accessors that it inherits would have written it to the battle below.
  view.activeEra = '2030';
  view.marchShape = '口袋';
  view.inputMode = { kind: 'recon' };
  expect(controls['2030'].marchShape).toBe('口袋');
  expect(s).toMatchObject({ activeEra: '1970', inputMode: { kind: 'none' }, marchShape: '保持' });
  expect(commandView(s, 0)).toBe(s);
});

test('events and actors that a view has numbered keep their numbers', () => {
  const s = create();
  const view = commandView(s, 1, []);
  const { eventSequence } = s;
  emit(view, 'artillery_ceasefire');
  view.actorSequence++;
  view.planQueue = ['unit_1'];
  sync(s, view);
  emit(s, 'artillery_ceasefire');
  // After `create` the sequence is 2: the view's event gets id 3 and the battle's next one 4.
  // Without `sync` it would be 3 again.
  expect(s.events.slice(-2).map(({ id }) => id)).toEqual([eventSequence + 1, eventSequence + 2]);
  expect(s).toMatchObject({ actorSequence: 301, planQueue: ['unit_1'] });
});

test('the battle under a view of a view is found', () => {
  const s = create();
  expect(battleUnder(commandView(commandView(s, 1, []), 0, []))).toBe(s);
  const overlay = Object.create(s);
  expect(battleUnder(overlay)).toBe(overlay);
});
