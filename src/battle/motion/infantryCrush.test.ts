/*
 * Drives one tank ten units along x and places soldiers just within and just beyond the ground it
 * covers.
 */
import { expect, test } from 'vitest';
import { emptyMatch, field } from '../testing/smallMatch';
import { crushInfantry } from './infantryCrush';

test('a tank runs over the enemies on foot in its way', () => {
  const s = emptyMatch();
  s.collisionMode = 'basic';
  const tank = field(s, 0, { type: 'vehicle', role: 'tank', x: 1010, y: 1000 });
  const place = (x: number, y: number, data = {}) => field(s, 1, { x, y, ...data });
  // The tank's ground runs from x = 987 to 1023 and 11 to each side; these lie 10 aside, 12 behind
  // the start and 12 past the end.
  const victims = [place(1005, 1010), place(988, 1000), place(1022, 1000)];
  // One unit too far each, then an enemy vehicle, a flyer and a comrade right on the track.
  const spared = [
    place(1005, 1012),
    place(1005, 988),
    place(986, 1000),
    place(1024, 1000),
    place(1005, 1000, { type: 'vehicle', role: 'tank' }),
    place(1005, 1000, { flying: true }),
    field(s, 0, { x: 1005, y: 1000 }),
  ];
  const motions = [{ tank, from: { x: 1000, y: 1000 } }];
  // The copy shares its actors with the match, so a wrong kill here would show.
  crushInfantry({ ...s, collisionMode: 'none' }, motions);
  expect(victims.every((a) => a.alive)).toBe(true);

  crushInfantry(s, motions);
  expect(victims.some((a) => a.alive)).toBe(false);
  expect(spared.every((a) => a.alive)).toBe(true);
  expect(s.events.filter((event) => event.type === 'infantry_crushed')).toHaveLength(3);
  expect(s.firstCombatAt).toBe(s.elapsed);
});
