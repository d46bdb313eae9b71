/*
 * Calls the commander's support step on a small match and checks the map signal, the fire missions
 * and the aircraft charges it leaves behind. Most tests use the `commander` helper, which places
 * one unit 900 short of the goal. The last one goes through updateOfficer instead, to cover a
 * commander of the other side.
 */
import { expect, test } from 'vitest';
import type { Formation, OfficerIntent } from '../../records/battleTypes';
import { commandView } from '../state/commandView';
import { openedBattle } from '../testing/openedBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { commanderSupport } from './commanderSupport';
import { updateOfficer } from './planOfficer';

function commander(command: OfficerIntent['command'] = 'rush') {
  const s = emptyMatch();
  const intent = { goal: { x: 2400, y: 1200 }, command, strategy: 1, at: 0 };
  const f = { id: 'detachment_1', era: '1970', officerId: 6, officerIntent: intent } as Formation;
  s.formations = [f];
  field(s, 0, { formationId: f.id, x: 1500, y: 1200 });
  // Without a sixth argument the side's recon record serves as both share and pool.
  const call = () => commanderSupport(s, f, 0, s.fires, s.reconSupport);
  return { s, f, call };
}

test('the commander marks a front across his approach, or an arrow to his goal', () => {
  const defending = commander('defend');
  defending.call();
  const { x, y, endX = 0, endY = 0, kind } = defending.f.officerSignal ?? { x: 0, y: 0 };
  // The approach runs along x, so the front stands upright through the goal, from y 975 to 1425,
  // which is 450 long.
  expect([kind, Math.round(Math.hypot(endX - x, endY - y)), Math.round(endX)]).toEqual(['front', 450, 2400]);
  const attacking = commander('rush');
  attacking.call();
  expect(attacking.f.officerSignal).toMatchObject({ kind: 'arrow', endX: 2400, endY: 1200 });
});

test('guns and rockets fire at an enemy at the goal, but not beside own units, and every 15 seconds', () => {
  const { s, f, call } = commander();
  const gun = field(s, 0, { type: 'artillery', x: 300, y: 1200 });
  const launcher = field(s, 0, { type: 'rocket', x: 300, y: 1400, supportStage: 'ready' });
  s.supportUnits = [gun, launcher];
  s.units = s.units.filter((u) => u.formationId === f.id);
  const enemy = field(s, 1, { x: 2500, y: 1200, known: true });
  // This friend is 200 from the enemy, inside the safety radius of 350; the commander's own unit
  // is 1000 away.
  const friend = field(s, 0, { x: 2700, y: 1200 });
  call();
  expect(s.fires['1970'].enabled).toBe(false);
  friend.alive = false;
  // The covered enemy already cost the first call its turn, so nothing happens before 15 seconds
  // have passed, even with the friend gone.
  call();
  expect(s.fires['1970'].enabled).toBe(false);
  s.elapsed = 15;
  call();
  expect(s.fires['1970']).toMatchObject({ enabled: true, zones: [{ x: enemy.x, y: enemy.y }] });
  expect(launcher.pendingFireArea).toMatchObject({ x: enemy.x, y: enemy.y });
  expect(s.flights).toEqual([]);
});

test('an aircraft looks at a goal without known enemies, and a share of the calls also costs the pool one', () => {
  const { s, f, call } = commander();
  call();
  expect([s.flights.length, s.reconSupport.charges]).toEqual([1, 1]);
  const share = { charges: 1, capacity: 1, rechargeSeconds: 200, rechargeAt: null };
  const pool = { charges: 3, capacity: 4, rechargeSeconds: 200, rechargeAt: null };
  // Makes the next call due, as the first one at the start has used up its period.
  s.elapsed = 15;
  commanderSupport(s, f, 0, s.fires, share, pool);
  expect(share).toMatchObject({ charges: 0, rechargeAt: null });
  // The recharge time is 15 plus 200 seconds, and it is booked on the pool alone.
  expect(pool).toMatchObject({ charges: 2, rechargeAt: 215 });
});

test("a commander of the right side doesn't spend the left side's aircraft", () => {
  const s = openedBattle(1);
  const f: Formation = { ...s.formations[0], id: 'right', officerId: 6, number: null };
  s.networkEnemyFormations = [f];
  field(s, 1, { formationId: f.id, x: 3000 });
  updateOfficer(commandView(s, 1), f);
  expect(f.officerIntent).toBeDefined();
  // The intent shows that planning took place, while the unset time shows that no support call was
  // booked.
  expect([s.flights.length, f.officerSupportAt]).toEqual([0, undefined]);
});
