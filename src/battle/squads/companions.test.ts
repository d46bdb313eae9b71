/*
 * Checks the choice of leader and the resulting goals through one loss after another: first the
 * leader falls, then his heir.
 */
import { expect, test } from 'vitest';
import { BASES } from '../state/battleTables';
import { addCompanions } from '../testing/addCompanions';
import { emptyMatch, field } from '../testing/smallMatch';
import { autonomousOrders } from './companions';

test('companions follow a vehicle of their era, and gather at their barracks when none is left', () => {
  const s = emptyMatch();
  const modern = { type: 'vehicle', role: 'tank', era: '2030' } as const;
  const leader = field(s, 0, { ...modern, formationId: 'a' });
  addCompanions(s, [leader], 0);
  expect(s.autonomous.map((c) => c.type)).toEqual(['robot', 'robot', 'robot', 'robot', 'drone', 'drone']);
  expect(s.autonomous.map((c) => Boolean(c.flying))).toEqual([false, false, false, false, true, true]);

  leader.alive = false;
  const heir = field(s, 0, { ...modern, x: 2600, formationId: 'b' });
  // Same team but another era, so the search for a leader has to pass it over.
  field(s, 0, { ...modern, era: '1970' });
  autonomousOrders(s);
  for (const c of s.autonomous) {
    expect(c).toMatchObject({ leaderId: heir.id, formationId: 'b' });
    // Flying companions keep 10 to 50 from their leader and the others 38, so 51 covers both
    // kinds.
    expect(Math.hypot(c.goal.x - heir.x, c.goal.y - heir.y)).toBeLessThan(51);
  }

  heir.alive = false;
  autonomousOrders(s);
  // Without a leader the id is cleared, but `formationId` keeps its last value.
  for (const c of s.autonomous) {
    expect(c.leaderId).toBeNull();
    expect(Math.hypot(c.goal.x - BASES[0].x, c.goal.y - BASES[0].y)).toBeLessThan(226);
  }
});
