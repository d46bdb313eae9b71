/*
 * Checks how a match is decided at the barracks: by capture, by annihilation, by stalemate or by
 * damage. The tests call updateCapture and damageBase directly instead of running whole battle
 * steps, so soldiers stay where they are put and a finale is recorded but not played. Both sides
 * need somebody alive in most tests, because an empty side ends the match before any barracks is
 * looked at.
 */
import { expect, test } from 'vitest';
import type { ActorData, BattleState } from '../../records/battleTypes';
import { BASES } from '../state/battleTables';
import { emptyMatch, field } from '../testing/smallMatch';
import { damageBase, updateCapture } from './barracksCapture';

const EAST = BASES[1];

/**
 * Moves the clock and the capture by the same tenth of a second: progress and repair count dt,
 * while the stalemate reads s.elapsed.
 */
function siege(s: BattleState, seconds: number): void {
  for (let t = 0; t < seconds * 10; t++) {
    s.elapsed += 0.1;
    updateCapture(s, 0.1);
  }
}

test('a barracks falls after a minute without defenders; a defender stops the clock but turns nothing back', () => {
  const s = emptyMatch();
  const attacker = field(s, 0, { x: EAST.x - 300, y: EAST.y });
  field(s, 1);
  const east = s.bases[1];
  siege(s, 40);
  expect(east).toMatchObject({ captureState: 'capturing', attackers: 1, defenders: 0 });

  const defender = field(s, 1, { x: EAST.x, y: EAST.y + 80 });
  siege(s, 30);
  expect(east.captureState).toBe('contested');
  expect(east.captureProgress).toBeCloseTo(40);

  // Both now stand outside the circle. With nobody attacking, the state stays contested because
  // the progress of 40 is kept; at zero it would be idle.
  defender.x = attacker.x = 2265;
  siege(s, 5);
  expect(east.captureState).toBe('contested');

  attacker.x = EAST.x;
  // 40 and 19.9 make 59.9 seconds, just short of the minute; the next 0.2 complete it.
  siege(s, 19.9);
  expect(s.finale).toBeUndefined();
  siege(s, 0.2);
  expect(s.finale).toMatchObject({ reason: 'barracks_capture', team: 0, baseId: 'base_1' });
  // The finale is announced before the demolition state, because occupy calls beginFinale before
  // besiege reports the change.
  expect(
    s.events.slice(2).map((event) => (event.type === 'capture_state' ? event.state : event.type)),
  ).toEqual(['capturing', 'contested', 'capturing', 'finale_started', 'demolition']);
});

test.each<[string, Partial<ActorData>, number]>([
  ['a rifleman', {}, 1],
  ['a scout team', { type: 'scout', members: 1 }, 0],
  ['a recon vehicle', { type: 'vehicle', role: 'recon_vehicle' }, 0],
  ['a combat drone', { modernRole: 'combat_drone', flying: true }, 1],
  ['another flying machine', { modernRole: 'ball', flying: true }, 0],
  ['somebody under a parachute', { airborne: true }, 0],
])('%s counts as an attacker or not', (_, data, attackers) => {
  // One plain soldier on each side keeps the match going whatever the tested unit counts for.
  // Annihilation would return before the attackers are written.
  const s = emptyMatch();
  field(s, 1);
  field(s, 0);
  field(s, 0, { ...data, x: EAST.x - 200, y: EAST.y });
  updateCapture(s, 0.1);
  expect(s.bases[1].attackers).toBe(attackers);
});

test('a side that is wiped out has lost, and two at once end the match without a winner', () => {
  const s = emptyMatch();
  field(s, 1);
  updateCapture(s, 0.05);
  expect(s.finale).toMatchObject({ reason: 'annihilation', team: 1, baseId: 'base_0' });
  const nobody = emptyMatch();
  updateCapture(nobody, 0.05);
  expect(nobody.finale).toMatchObject({ reason: 'annihilation', team: null, performers: [] });
});

function endSupply(s: BattleState): void {
  s.deploymentLimits.modernWaves = 0;
  s.eraChoices = ['1970', '1970'];
  for (const lab of s.research) Object.assign(lab, { status: 'researching', owner: lab.team });
}

test('a match that neither side can win any more is scored after 30 seconds', () => {
  const s = emptyMatch();
  // 21 soldiers are too many for a stalemate, 20 are not. After the first loss it is the
  // travelling laboratory that holds the clock back.
  const army = Array.from({ length: 21 }, () => field(s, 0));
  field(s, 1);
  endSupply(s);
  s.defeatScoreLosses = [{ infantry: 3 }, { vehicles: 1 }];
  siege(s, 60);
  army[0].alive = false;
  const [lab] = s.research;
  lab.status = 'travelling';
  siege(s, 60);
  expect(s.phase).toBe('running');
  lab.status = 'destroyed';
  siege(s, 20);
  // A pending wave clears stalemateAt, so the 20 seconds already waited are lost and the full 30
  // start again.
  s.pendingOwnReinforcement = true;
  siege(s, 1);
  s.pendingOwnReinforcement = false;
  siege(s, 29);
  expect(s.phase).toBe('running');
  siege(s, 2);
  expect(s.result).toMatchObject({ outcome: 'victory', reason: 'stalemate', score: { totals: [5, 3] } });
});

test('a barracks takes a fifth of a planted charge, mends, and falls when nothing is left of it', () => {
  const s = emptyMatch();
  field(s, 0);
  field(s, 1);
  const west = s.bases[0];
  // A fifth of 500 is 100, and ten seconds of repair at 5 a second give back 50.
  expect(damageBase(s, 'base_0', 500, 'demolition')).toBe(true);
  expect(west.health).toBe(7900);
  siege(s, 10);
  expect(west.health).toBeCloseTo(7950);
  expect(damageBase(s, 'base_0', Number.NaN, 'rocket')).toBe(false);
  expect(damageBase(s, 'base_2', 10, 'rocket')).toBe(false);
  expect(damageBase(s, 'base_0', 1e6, 'rocket')).toBe(true);
  expect(s.finale).toMatchObject({ reason: 'barracks_destroyed', team: 1 });
  expect(damageBase(s, 'base_1', 10, 'rocket')).toBe(false);
});
