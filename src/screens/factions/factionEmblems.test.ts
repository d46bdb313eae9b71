/*
 * Checks the faction artwork: that flags can be told apart, and that the ability chart takes its
 * name, flag and numbers from the faction, the era and the table.
 */
import { expect, test } from 'vitest';
import { flag } from '../../page/factionFlag';
import { capabilities } from '../../rules/combat/factionTables';
import { radar } from './capabilityRadar';

const model = { combat: { capabilities } };
const soviet = { id: 'soviet', label: '苏联', color: '#a59987' } as const;

test('a flag is drawn for every id of the table, and a bare ring for any other', () => {
  const ids = ['china', 'soviet', 'russia', 'india', 'usa', 'europe', 'middle_east', 'random'];
  expect(new Set(ids.map(flag)).size).toBe(ids.length);
  // `constructor` is a name that plain objects inherit, so a careless lookup by id would find
  // something for it.
  expect(flag('constructor')).toBe(flag('atlantis'));
  expect(flag('atlantis')).toContain('stroke="#ffffff"');
});

test('the Soviet side becomes Russia in the 2030 era', () => {
  expect(radar(soviet, model)).toContain('<strong>苏联</strong>');
  const later = radar(soviet, model, '2030');
  expect(later).toContain('<strong>俄罗斯</strong>');
  expect(later).toContain(encodeURIComponent('#365eb7'));
  expect(later).toContain(`俄罗斯能力：战车${capabilities('soviet', '2030')[0]}，`);
});

test('a rating above 100 stays on the outer ring and keeps its number', () => {
  // The shape is cut at 100: its first corner is 55 above the middle at 90,83, thus 90,28. The
  // label prints the raw 120.
  const chart = radar(soviet, { combat: { capabilities: () => [120, 70, 70, 70, 70] } });
  expect(chart).toContain('points="90,28 ');
  expect(chart).toContain('战车 120');
});
