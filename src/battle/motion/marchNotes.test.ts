/*
 * Puts three actors in one spot with different goals, where coordinates alone can't tell them
 * apart, and checks that each heads for his own goal.
 */
import { expect, test } from 'vitest';
import type { Actor, Point } from '../../records/battleTypes';
import { moveForces } from '../match/movementPass';
import { emptyMatch, field } from '../testing/smallMatch';

const DT = 0.05;
const PLACE = { x: 700, y: 1170 };

test('everybody keeps to his own way, also beside somebody who falls and after a new order', () => {
  const s = emptyMatch();
  const sent = (goal: Point): Actor => Object.assign(field(s, 0, PLACE), { goal, path: [goal] });
  const east = sent({ x: 900, y: 1170 });
  const south = sent({ x: 700, y: 1400 });
  const west = sent({ x: 500, y: 1170 });
  // In each other's place, as far as the first step leaves them there.
  for (const a of [east, south, west]) a.moveSpeed = 0;
  // With no speed this step leaves all three in the same place.
  moveForces(s, DT);
  for (const a of [east, south, west]) a.moveSpeed = 27;
  // Taking out the first moves the other two up in the list between steps.
  s.units.splice(s.units.indexOf(east), 1);
  moveForces(s, DT);
  expect(south).toMatchObject({ x: 700, heading: Math.PI / 2 });
  expect(west).toMatchObject({ y: 1170, heading: Math.PI });

  // Only the route is replaced; the new point lies towards smaller y, hence the opposite heading.
  south.path = [{ x: 700, y: 900 }];
  moveForces(s, DT);
  expect(south.heading).toBe(-Math.PI / 2);
});
