/*
 * Checks the scattering of props against the real outline for each defined theme: how many find
 * room, and how far they stay from reserved points and from one another.
 */
import { expect, test } from 'vitest';
import { inside } from './battlefieldOutline';
import { definitions } from './mapThemes';
import { props } from './themeProps';

const sites = [
  { x: 502, y: 1032 },
  { x: 2200, y: 800 },
];

test.each(definitions.map((theme) => theme.id))('the props of %s keep their distance', (id) => {
  const placed = props(id, sites);
  expect(placed.length).toBeGreaterThan(40);
  for (const [i, prop] of placed.entries()) {
    expect(inside(prop.x + prop.radius, prop.y)).toBe(true);
    for (const site of sites) {
      // A prop of radius 44 stays at least 189 from a site.
      expect(Math.hypot(site.x - prop.x, site.y - prop.y)).toBeGreaterThanOrEqual(prop.radius + 145);
    }
    // Each pair is measured once, since only later props are compared.
    for (const other of placed.slice(i + 1)) {
      const gap = Math.hypot(other.x - prop.x, other.y - prop.y);
      expect(gap).toBeGreaterThanOrEqual(prop.radius + other.radius);
    }
  }
});

test('an unknown theme is dressed as the oasis', () => {
  // Plain objects inherit 'constructor', so a bare lookup by key would find something there.
  for (const id of ['', 'atlantis', 'constructor']) expect(props(id)).toEqual(props('oasis'));
  expect(props('dunes')).not.toEqual(props('oasis'));
});
