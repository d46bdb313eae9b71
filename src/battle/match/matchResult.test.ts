/*
 * Checks how matches end and what is reported afterwards. The finale tests start a closing scene
 * and play it through step, counting tenths of a second up to the moment when the result appears.
 * The others end a battle directly by surrender or departure, or check the score table and the
 * displayed name.
 */
import { expect, test } from 'vitest';
import { dispose } from '../state/battleCleanup';
import { BASES } from '../state/battleTables';
import { create } from '../state/createBattle';
import { emptyMatch, field } from '../testing/smallMatch';
import { damageBase, updateCapture } from './barracksCapture';
import { beginFinale } from './battleFinale';
import { battleScore } from './battleScore';
import { step } from './battleStep';
import { displayName, finishDeparture, surrender } from './matchResult';

test('soldiers of the winner blow up the barracks that they took, and the match is won', () => {
  const s = emptyMatch();
  const [, east] = BASES;
  field(s, 1);
  // All twenty are within call range, but only the sixteen nearest can be drawn. The one at 400 is
  // beyond the limit of 360.
  for (let i = 0; i < 20; i++) field(s, 0, { x: east.x - 100 - i, y: east.y });
  const far = field(s, 0, { x: east.x - 400, y: east.y });
  beginFinale(s, 0, 'barracks_capture');
  const performers = s.finale?.performers ?? [];
  expect(performers.length).toBeGreaterThanOrEqual(1);
  expect(performers.length).toBeLessThanOrEqual(7);

  // Stops at age 4.9, just before the end at 5. The walk takes 2.5 seconds after a delay below
  // 0.6, so everybody has planted long before.
  for (let i = 0; i < 49; i++) step(s, 0.1);
  expect(s.phase).toBe('running');
  const planted = s.events.filter((event) => event.type === 'demolition_installing');
  expect(planted).toHaveLength(performers.length);
  for (const { id } of performers) {
    const soldier = s.actorIndex.get(id);
    expect(soldier?.posture).toBe('crouched');
    expect(Math.abs((soldier?.x ?? 0) - east.x)).toBeCloseTo(60);
  }
  expect(far.x).toBe(far.goal.x);

  step(s, 0.1);
  expect(s.result).toMatchObject({ outcome: 'victory', reason: 'barracks_capture' });
  expect(s.bases[1]).toMatchObject({ captureState: 'captured', capturedBy: 0 });
  const { elapsed } = s;
  // A step after the result returns before it touches the clock.
  step(s, 0.1);
  expect(s.elapsed).toBe(elapsed);
});

test('a destroyed barracks ends the match seven seconds later, and nobody comes to harm in them', () => {
  const s = emptyMatch();
  const soldier = field(s, 1);
  field(s, 0, { x: soldier.x - 50, y: soldier.y });
  damageBase(s, 'base_0', 8000, 'rocket');
  // Age 6.9: the stage has been quiet since 5, and the result is due at 7. The six rocket impacts
  // come from the blast at 3.
  for (let i = 0; i < 69; i++) step(s, 0.1);
  expect(s).toMatchObject({ phase: 'running', finale: { stage: 'quiet' } });
  expect(s.events.filter((event) => event.type === 'impact' && event.kind === 'rocket')).toHaveLength(6);
  step(s, 0.1);
  expect(s.result).toMatchObject({ outcome: 'defeat', reason: 'barracks_destroyed' });
  // The soldier lives although an enemy stands 50 away, because steps in a finale never reach the
  // passes for fire and projectiles.
  expect(s.units).toHaveLength(1);
});

test('two armies that end each other end the match in a draw', () => {
  const s = emptyMatch();
  updateCapture(s, 0.1);
  // Without performers the scene still takes its five seconds.
  for (let i = 0; i < 50; i++) step(s, 0.1);
  expect(s.result).toMatchObject({ outcome: 'draw', reason: 'annihilation' });
});

test('who gives up or leaves has lost', () => {
  const s = emptyMatch();
  s.elapsed = 0.5;
  s.sequence = 3;
  expect(surrender(s)).toBe(true);
  // Three orders in half a second would make 360 a minute; 180 shows that at least one full second
  // is counted.
  expect(s.result).toMatchObject({ outcome: 'defeat', reason: 'surrender', ordersPerMinute: 180 });
  expect(surrender(s)).toBe(false);
  expect(finishDeparture(s, true)).toBe(false);

  // A battle that hasn't begun to run can still be ended by a departure.
  const left = create();
  expect(finishDeparture(left, true, true)).toBe(true);
  expect(left.result).toMatchObject({
    ...{ outcome: 'victory', reason: 'departure' },
    ...{ abandoned: false, opponentLeft: false, disconnected: true },
  });
});

test('a departure that is told late neither revives nor breaks a closed battle', () => {
  const s = create();
  dispose(s);
  expect(finishDeparture(s, true)).toBe(false);
  expect(s).toMatchObject({ phase: 'closed', result: null });
});

test('the score counts what each side took from the other', () => {
  const s = create();
  s.defeatScoreLosses = [{ infantry: 4 }, { vehicles: 2, rockets: 1 }];
  const { rows, totals } = battleScore(s);
  // Each side scores the other's losses: two vehicles at 5 and a rocket launcher at 25 make 35,
  // four soldiers make 4.
  expect(totals).toEqual([35, 4]);
  // Kinds of equal value keep the order of the rules, as vehicles, specialUnits and aircraft do at
  // 5.
  expect(rows.map((row) => row.id)).toEqual([
    ...['rockets', 'artillery', 'vehicles', 'specialUnits', 'aircraft'],
    ...['robots', 'drones', 'infantry', 'engineers', 'scoutPeople'],
  ]);
  expect(rows[2].counts).toEqual([2, 0]);
});

// Spaces around a name are cut off, and a blank or a number gives the default name. The last row
// keeps twelve characters, each emoji counting as one although it takes two units in a string.
test.each([
  ['  小红  ', '小红'],
  ['   ', 'Orvane厉害哦'],
  [42, 'Orvane厉害哦'],
  ['一二三四五六七八九十😀😀十三', '一二三四五六七八九十😀😀'],
])('%o is shown as %s', (value, shown) => {
  expect(displayName(value)).toBe(shown);
});
