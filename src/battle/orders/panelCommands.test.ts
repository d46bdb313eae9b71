/*
 * Presses the buttons of the command panel through issue and reads the formations, the input mode
 * and the recorded events afterwards. The first group covers refusal, movement, joint defence,
 * fire and the march shape, and who is left out of a command. The second shares the forces out
 * again and counts the vehicles per formation, with the expected numbers following from the 80
 * percent rule for the wings. Its last test also plays the support ticks, because helpers have to
 * find their new stations once the fight is over.
 */
import { describe, expect, test } from 'vitest';
import { supportFormations } from '../../ai/squadSupport/supportTick';
import type { Actor, CommandId, CommandOption } from '../../records/battleTypes';
import { isWithin } from '../../rules/distances';
import { coordinationTickApi } from '../serviceTables';
import { pairEscorts } from '../squads/escortPairing';
import { create } from '../state/createBattle';
import { centroid } from '../state/forces';
import { selectFormation } from '../stations/orderPreviews';
import { arrive, formation, membersOf, openedBattle } from '../testing/openedBattle';
import { mapClick } from './mapClick';
import { issue, setMarchShape } from './panelCommands';

/**
 * Keeps the command events alone, in the order they were emitted, as pairs of command and option.
 */
function commandEvents(s: ReturnType<typeof openedBattle>) {
  return s.events.flatMap((event) => (event.type === 'command' ? [[event.command, event.option]] : []));
}

describe('the command panel', () => {
  // The option is checked before the phase, so both battles have to throw. Every object inherits
  // toString, and such a name must not pass for a command.
  test.each([
    ['advance', '并行'],
    ['fire', '均衡'],
    ['reinforce', '强盾'],
    ['toString', undefined],
  ])('%s with %s is refused', (command, option) => {
    for (const s of [create(1), openedBattle()]) {
      expect(() => issue(s, command as never, option as never)).toThrow('Invalid command option');
    }
  });

  test('an advance digs the formations in first, and sends them on in the new shape', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    const { goal } = f;
    issue(s, 'advance', '尖刺');
    // An advance sets the march shape first, and in a running battle that issues a defend command
    // of its own. This gives two events and two steps of the sequence for one button.
    expect(commandEvents(s)).toEqual([
      ['defend', '尖刺'],
      ['advance', '尖刺'],
    ]);
    expect(s.sequence).toBe(2);
    expect(f).toMatchObject({ goal, stage: 'advance', shape: '尖刺', hold: false, defenseAnchor: null });
    expect(s.inputMode).toEqual({ kind: 'formations', ids: ['wing_2', 'main_1', 'wing_3'] });
  });

  test('a selected formation digs in alone', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    s.selectedFormation = f.id;
    issue(s, 'defend', '口袋', true);
    expect(f).toMatchObject({ hold: true, stage: 'defend_hold', defenseAnchor: centroid(s, f) });
    expect(formation(s, 'wing_2').stage).toBe('advance');
    // The last argument of issue was true, so the sequence stays at 0.
    expect([s.sequence, s.inputMode]).toEqual([0, { kind: 'formation', id: f.id }]);
    // A selected id that no formation has leaves an empty list; the command does not fall back to
    // all formations. The shape of main_1 therefore remains 口袋.
    s.selectedFormation = 'gone';
    issue(s, 'defend', '强盾');
    expect([f.shape, s.inputMode]).toEqual(['口袋', { kind: 'formations', ids: [] }]);
  });

  test('a regiment that keeps its arrangement stays as wide as it was ordered', () => {
    const s = openedBattle();
    const f = formation(s, 'main_1');
    // The extent of the stations across the y axis, taken from the slots and not from where the
    // units are.
    const width = () => {
      const ys = f.stationSlots.map(({ y }) => y);
      return Math.max(...ys) - Math.min(...ys);
    };
    selectFormation(s, f.id);
    mapClick(s, 2500, 1170, { command: 'advance', shape: '强盾', pocketScale: 1.4 });
    arrive(membersOf(s, f));
    const ordered = width();
    // Both commands assign the stations anew. The width must not shrink from the ordered scale of
    // 1.4 to 1, nor grow with each command; one decimal allows a deviation of 0.05.
    for (const command of ['defend', 'advance'] as const) {
      issue(s, command, '保持');
      arrive(membersOf(s, f));
      expect(width() / ordered).toBeCloseTo(1, 1);
    }
  });

  test.each<[CommandId, CommandOption]>([
    ['defend', '口袋'],
    ['defend', '联防'],
    ['reinforce', '均衡'],
  ])('remnants on their way into another regiment obey %s %s', (command, option) => {
    const s = openedBattle();
    const f = formation(s, 'wing_2');
    // Sets up a merge under way by hand; either way of obeying has to clear both fields.
    Object.assign(f, { mergeInto: 'main_1', mergeGoal: { x: 2000, y: 1000 } });
    issue(s, command, option);
    expect(f).toMatchObject({ mergeInto: null, mergeGoal: null });
  });

  test.each<[CommandId, CommandOption]>([
    ['defend', '口袋'],
    ['advance', '尖刺'],
    ['defend', '联防'],
    ['reinforce', '主力'],
  ])('an officer goes on with his own plan when the others hear %s %s', (command, option) => {
    const s = openedBattle();
    const led = formation(s, 'wing_2');
    led.officerId = 1;
    // A deep copy taken before the command. The formation and its units are changed in place, so a
    // plain reference would always equal itself.
    const plan = structuredClone([led, membersOf(s, led)]);
    issue(s, command, option);
    expect([led, membersOf(s, led)]).toEqual(plan);
    expect(s.inputMode).not.toMatchObject({ ids: expect.arrayContaining(['wing_2']) });
  });

  test('the joint line is laid where the units are, and an advance takes them off it', () => {
    const s = openedBattle();
    issue(s, 'defend', '联防');
    // No joint line exists yet, so it is laid at the mean x of the units.
    const mean = s.units.reduce((sum, u) => sum + u.x, 0) / s.units.length;
    expect(s.jointDefense?.x).toBeCloseTo(mean);
    expect(s.inputMode).toEqual({ kind: 'joint_defense' });
    expect(formation(s, 'main_1').jointSector).toBeTruthy();
    issue(s, 'advance', '联防');
    expect(formation(s, 'main_1').jointSector).toBeNull();
  });

  test('fire commands open their input mode, under their older names too', () => {
    const s = openedBattle();
    // The ids are out of order on purpose: compared as plain text, R10 would come before R2.
    s.supportUnits = ['R10', 'R2'].map((id) => ({ ...s.units[0], id, type: 'rocket' }) as Actor);
    issue(s, 'fire', '火箭炮');
    expect(s.inputMode).toEqual({ kind: 'rockets', ids: ['R2', 'R10'], index: 0 });
    issue(s, 'fire', '震慑' as never);
    expect(s.inputMode).toEqual({ kind: 'fire', era: 'all', points: [] });
    s.fires['2030'].enabled = true;
    issue(s, 'fire', '停火' as never);
    expect(s.fires['2030'].enabled).toBe(false);
    // The older name 停火 is translated before it is stored, so state and panel show the present
    // one.
    expect([s.option, s.commandOptions.fire]).toEqual(['火炮停火', '火炮停火']);
  });

  test('a march shape that no command offers changes nothing', () => {
    const s = openedBattle();
    // A refused shape returns false before anything is written.
    expect(setMarchShape(s, '并行')).toBe(false);
    expect(s.marchShape).toBe('强盾');
    expect(setMarchShape(s, '聚集')).toBe(true);
    expect([s.marchShape, s.commandOptions.rush]).toEqual(['聚集', '聚集']);
  });
});

describe('sharing the forces out again', () => {
  const vehiclesOf = (s: ReturnType<typeof openedBattle>) =>
    s.formations.map((f) => membersOf(s, f).filter((u) => u.type === 'vehicle').length);

  test('evenly, or with the strongest in the main formation', () => {
    const s = openedBattle(5);
    issue(s, 'reinforce', '主力');
    // 50 vehicles in 5 formations: each wing gets 80 percent of an even share of 10, which is 8,
    // and the main formation keeps 50 - 4 × 8 = 18. It stands third in the list.
    expect(vehiclesOf(s)).toEqual([8, 8, 18, 8, 8]);
    const main = membersOf(s, formation(s, 'main_1')).filter((u) => u.type === 'vehicle');
    // The pool is sorted by falling firepower and the main formation is served first, so even its
    // weakest vehicle has 6.
    expect(Math.min(...main.map((u) => u.firepower))).toBe(6);
    issue(s, 'reinforce', '均衡');
    expect(vehiclesOf(s)).toEqual([10, 10, 10, 10, 10]);
  });

  test('works without a main formation, and with none at all', () => {
    const s = openedBattle(2);
    for (const f of s.formations) f.main = false;
    issue(s, 'reinforce', '主力');
    // Without a main formation the first one takes its part: the other gets 80 percent of 25,
    // which is 20, and 30 remain.
    expect(vehiclesOf(s)).toEqual([30, 20]);
    // Nobody is left to command now, so the redistribution returns before it would remove the
    // incoming formations.
    for (const f of s.formations) f.incoming = true;
    issue(s, 'reinforce', '均衡');
    expect(vehiclesOf(s)).toEqual([30, 20]);
  });

  test.each([
    ['squads', false],
    ['soldiers without vehicles', true],
  ])('calls %s to their new regiments that are helping in a fight, for when it is over', (_, onFoot) => {
    const s = openedBattle(2);
    for (const u of membersOf(s, s.formations[0])) if (u.type === 'vehicle') u.alive = !onFoot;
    pairEscorts(s);
    arrive(s.units);
    issue(s, 'defend', '强盾');
    const playUntil = (time: number) => {
      s.elapsed = time;
      supportFormations(s, coordinationTickApi);
    };
    // A single unit of the first formation counts as having fought at 100, which draws help from
    // the other one during the two ticks that follow.
    Object.assign(membersOf(s, s.formations[0]).at(-1) ?? {}, { lastCombatAt: 100 });
    playUntil(100);
    playUntil(106);
    // Collected before the redistribution, while the units are still marked as helping.
    const helpers = s.units.filter((u) => u.battleSupport);
    issue(s, 'reinforce', '均衡');
    playUntil(120);
    // Without any helper the check below would pass on an empty list.
    expect(helpers.length).toBeGreaterThan(0);
    // A helper is lost when it has no station, or when its goal lies more than 50 away from it.
    const lost = helpers.filter(({ goal, formationStation: station }) => {
      return !station || !isWithin(goal, station, 50);
    });
    expect(lost).toHaveLength(0);
  });
});
