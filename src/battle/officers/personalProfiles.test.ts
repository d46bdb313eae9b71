/*
 * Checks how a loadout is stored, what it does to units at the start and later, and when it makes
 * officers drop their plans. Each test opens a battle of its own and applies loadouts one after
 * another, since the outcome depends on the one before.
 */
import { expect, test } from 'vitest';
import { membersOf, openedBattle } from '../testing/openedBattle';
import { assignOfficer } from './assignOfficer';
import { applyPersonal } from './personalProfiles';

const paint = { colors: ['#102030', '#405060', '#708090'], pattern: 'solid' };

test('an empty loadout is not kept, and a strange name gets a loadout like any other', () => {
  const s = openedBattle(1);
  applyPersonal(s, 0, null, { signals: [] });
  expect(s.personalProfiles).toBeUndefined();
  // An inherited `constructor` property mustn't pass for an earlier loadout, or this empty one
  // would be stored.
  applyPersonal(s, 0, 'constructor', {});
  expect(s.personalProfiles).toBeUndefined();
  // Plain assignment to this key on an ordinary object would set its prototype and leave no key to
  // list.
  applyPersonal(s, 0, '__proto__', { hosted: true });
  expect(Object.keys(s.personalProfiles ?? {})).toEqual(['__proto__']);
});

test('at the start of a battle units become what the roster names, later only their paint changes', () => {
  const s = openedBattle(5);
  // Place 0 is a vehicle and place 10 a soldier, in one numbering.
  const roster = { '1:1970': { 0: 'soviet:ifv', 10: 'india:machinegun' } };
  applyPersonal(s, 0, null, { roster, paint }, true);
  const main = s.formations.find((f) => f.main);
  const [tank, ...others] = main ? membersOf(s, main) : [];
  expect(tank).toMatchObject({ personalIndex: 0, faction: 'soviet', role: 'ifv', personalPaint: paint });
  const soldier = others.find((u) => u.type === 'infantry');
  expect(soldier).toMatchObject({ personalIndex: 10, faction: 'india', role: 'machinegun' });
  // The soldier alone: the tank was split off above, and places without an entry keep their
  // faction.
  expect(others.filter((u) => u.faction !== 'china')).toHaveLength(1);

  // Not initial, so the new roster is ignored; the missing paint still removes the old one.
  applyPersonal(s, 0, null, { roster: { '1:1970': { 0: 'usa:heavy' } } });
  expect(tank.faction).toBe('soviet');
  expect(tank.personalPaint).toBeNull();
});

test('officers keep their plans unless the marks or the officers themselves have changed', () => {
  const s = openedBattle(2);
  const front = { kind: 'front', x: 1000, y: 500, endX: 1000, endY: 900 };
  applyPersonal(s, 0, null, { signals: [front] });
  assignOfficer(s, 'wing_2');
  const f = s.formations.find((candidate) => candidate.officerId);
  if (!f) throw new Error('Nobody leads');
  const intent = f.officerIntent;
  expect(intent).toBeTruthy();
  f.officerRouteStage = 1;
  // An equal list in a new array counts as unchanged: officers think again at once but keep stage
  // and intent.
  applyPersonal(s, 0, null, { signals: [front] });
  expect(f).toMatchObject({ officerNextAt: 0, officerRouteStage: 1, officerIntent: intent });
  applyPersonal(s, 0, null, { signals: [] });
  expect(f).toMatchObject({ officerRouteStage: 0, officerIntent: null });
});
