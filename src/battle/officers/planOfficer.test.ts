/*
 * These tests run officers and the computer's groups on opened battles and read the orders left on
 * the formations. Most of them build a formation with led or openedBattle, move the clock, the
 * marks or the enemies, and call updateOfficer again. An unchanged s.sequence serves as the sign
 * that no new order went out. The last two call planGroup for the computer's side instead.
 */
import { expect, test } from 'vitest';
import type { BattleState, Formation } from '../../records/battleTypes';
import { HEIGHT, WIDTH } from '../../rules/battlefield/battlefieldLayout';
import { centroid } from '../state/forces';
import { formation, membersOf, openedBattle } from '../testing/openedBattle';
import { openedMatch } from '../testing/playedMatch';
import { planGroup } from './aiGroups';
import { assignOfficer } from './assignOfficer';
import { applyPersonal } from './personalProfiles';
import { updateOfficer } from './planOfficer';

/** The second formation under an officer who may do what the flags say. */
function led(strategies: boolean[]): { s: BattleState; f: Formation } {
  const s = openedBattle(2);
  const officer = { level: 6, unlocked: 6, strategies };
  // The profile has to be in place before the officer is assigned, since assigning already makes
  // him plan with these flags.
  applyPersonal(s, 0, null, { officers: [officer] });
  assignOfficer(s, 'wing_2');
  return { s, f: formation(s, 'wing_2') };
}

test('an officer gives his order like a player, without touching what the player has selected', () => {
  const s = openedBattle(2);
  // The player's shape differs from the one the officer's formation ends up with, so a mix-up in
  // either direction would show.
  s.marchShape = '尖刺';
  s.inputMode = { kind: 'recon' };
  const mode = s.inputMode;
  assignOfficer(s, 'wing_2');
  const f = formation(s, 'wing_2');
  expect(f).toMatchObject({
    number: null,
    officerId: 1,
    officerStrategy: 1,
    orderTask: 'rush',
    shape: '保持',
  });
  expect(membersOf(s, f).every((u) => u.commandActive)).toBe(true);
  expect(s.marchShape).toBe('尖刺');
  // toBe compares identity: an equal copy of the input mode would fail too.
  expect(s.inputMode).toBe(mode);
  expect(new Set(s.events.map((event) => event.id)).size).toBe(s.events.length);
});

test('an officer thinks again at the pace of his level and repeats no order', () => {
  const { s, f } = led([true]);
  // At level 6 the wait is 7 - 0.75 * 6 = 2.5 seconds.
  expect(f.officerNextAt).toBe(s.elapsed + 2.5);
  const { sequence } = s;
  // After 2.4 of the 2.5 seconds he isn't due, so the intent keeps its old time. The last 0.1
  // renews the intent but issues no order, because the goal and command still match.
  s.elapsed += 2.4;
  updateOfficer(s, f);
  expect(f.officerIntent?.at).toBe(s.elapsed - 2.4);
  s.elapsed += 0.1;
  updateOfficer(s, f);
  expect(f.officerIntent?.at).toBe(s.elapsed);
  expect(s.sequence).toBe(sequence);
});

test('an officer at his mark leaves the soldiers to their work', () => {
  const { s, f } = led([true]);
  const { x, y } = centroid(s, f);
  const officers = s.personalProfiles?.$local.officers;
  // The mark lies 60 away, within the 130 that count as arrived, so the target order becomes
  // "defend" with strategy 3.
  applyPersonal(s, 0, null, { officers, signals: [{ kind: 'target', x: x + 60, y }] });
  updateOfficer(s, f);
  expect(f).toMatchObject({ hold: true, officerStrategy: 3 });
  const { sequence } = s;
  // One second is longer than the 0.6 after which marks are looked at again, so he does think here
  // and still leaves the order alone.
  s.elapsed += 1;
  updateOfficer(s, f);
  expect(s.sequence).toBe(sequence);
});

test('an officer who may do nothing holds where he stands', () => {
  const { f } = led([false]);
  expect(f).toMatchObject({ officerStrategy: 0, task: 'defend', hold: true });
});

test('a threatened laboratory interrupts the plan, which is taken up again afterwards', () => {
  const { s, f } = led([true, true]);
  const [lab] = s.research;
  Object.assign(lab, { status: 'researching', owner: 0 });
  // The raider stands right on the laboratory. Forcing the update spares the test the wait for the
  // officer's next turn.
  const raider = { id: 'raider', team: 1, x: lab.x, y: lab.y, alive: true, known: true, hp: 1, maxHp: 1 };
  s.enemies.push(raider as BattleState['enemies'][number]);
  updateOfficer(s, f, true);
  expect(f.officerDefenseResponse).toMatchObject({ kind: 'lab', labId: lab.id, targetId: 'raider' });
  expect(f.orderTask).toBe('advance');
  expect(Math.hypot((f.goal?.x ?? 0) - lab.x, (f.goal?.y ?? 0) - lab.y)).toBeLessThan(60);
  // Read before the next update, which clears the response together with the plan stored in it.
  const resumed = f.officerDefenseResponse?.resume;
  s.enemies.pop();
  updateOfficer(s, f, true);
  expect(f.officerDefenseResponse).toBeUndefined();
  expect(f).toMatchObject({ orderTask: 'rush', officerIntent: resumed?.intent });
});

test('on the lowest level the computer holds five bands of the map', () => {
  const s = openedMatch({ seed: 1, own: 'china', enemy: 'usa' });
  const { command, option } = s;
  const orders = s.enemyGroups.map((group, i) => {
    planGroup(s, group, 1, []);
    const { x, y } = group.goal ?? { x: 0, y: 0 };
    // The centres of the bands lie at 0.1, 0.3, 0.5, 0.7 and 0.9 of the height. The 60 leaves room
    // for a goal that isn't exactly on the centre.
    expect(Math.abs(y - (HEIGHT * (i + 0.5)) / 5)).toBeLessThan(60);
    return [group.number, group.main, group.orderTask, x > WIDTH / 2, group.officerLevel];
  });
  expect(orders).toEqual([
    [1, true, 'defend', true, 2],
    [2, false, 'defend', true, 2],
    [3, false, 'defend', true, 2],
    [4, false, 'advance', false, 2],
    [5, false, 'rush', false, 2],
  ]);
  // Planning for the computer must leave the player's own command and option as they were.
  expect([s.command, s.option]).toEqual([command, option]);
});

test('the computer attacks in any case once there are no more waves and the player has hardly anybody left', () => {
  const s = openedMatch({ seed: 1, own: 'china', enemy: 'usa' });
  s.eraChoices = ['1970', '1970'];
  s.deploymentLimits.modernWaves = 0;
  const [group] = s.enemyGroups;
  planGroup(s, group, 1, []);
  expect(group.orderTask).toBe('defend');
  // At most twenty infantry stay. The group defended a moment ago with the same waves and eras, so
  // the losses alone turn it to "rush".
  s.units = s.units.filter((u) => u.type === 'infantry').slice(0, 20);
  planGroup(s, group, 1, []);
  expect(group.orderTask).toBe('rush');
});
