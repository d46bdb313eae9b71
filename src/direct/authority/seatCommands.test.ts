/*
 * Sends commands as a player would and checks the acknowledgement, the notices beside it and the
 * state of the battle. Three outcomes are told apart. What no page sends is thrown out and uses up
 * no sequence number; what comes too late is acknowledged with a reason and does use one; the rest
 * is carried out. Most tests open a battle of their own, while the first group shares one, because
 * a command that is thrown out may leave no trace.
 */
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import type { BattlePacket } from '../../network/wire/battlePackets';
import type { Formation } from '../../records/battleTypes';
import type { SeatCommand } from './session';
import { openedRoom, type SeatedBattle, seatedBattle } from './testing/seatedBattle';

let battle: SeatedBattle;

const GOAL = { x: 2200, y: 1200, heading: 0, command: 'advance', shape: '强盾', era: '1970' };
const POINT = { x: 2000, y: 900 };

/** The acknowledgement, and what the player reads beside it. */
function answersTo(player: string, command: SeatCommand): unknown[] {
  battle.mail(player);
  battle.command(player, command);
  const answers: unknown[] = [];
  for (const packet of battle.mail(player)) {
    if (packet.type === 'battle.ack') answers.push(packet.result ?? null);
    if (packet.type === 'battle.notice') answers.push(packet.message);
  }
  return answers;
}

function formationsOf(player: string): Formation[] {
  const all = [...battle.s.formations, ...(battle.s.networkEnemyFormations ?? [])];
  return all.filter((f) => f.networkOwner === player);
}

function typesOf(packets: BattlePacket[]): string[] {
  return packets.map(({ type }) => type);
}

describe('in a battle that goes on as if nothing had been said', () => {
  // One battle for all rows: if a refused command changed something or used up a number, a later
  // row would feel it.
  beforeAll(() => {
    battle = openedRoom({ settings: { count: 2, rocket: 2, artillery: 12 } });
  });

  // The commands are functions because the table is built before the battle exists, and the ids of
  // b's formations are known only then. An order for no formations at all is refused like one for
  // another player's. Five zones are too few, and a sixth without a proper point is no better.
  // 'constructor' is a name that every plain object inherits, so a careless lookup by type would
  // find something.
  test.each<[string, (theirs: string) => SeatCommand]>([
    ['不能指挥其他玩家的兵团', (theirs) => ({ type: 'battle.order', ...GOAL, ids: [theirs] })],
    ['不能指挥其他玩家的兵团', () => ({ type: 'battle.order', ...GOAL, ids: ['main_1'] })],
    ['不能指挥其他玩家的兵团', () => ({ type: 'battle.order', ...GOAL, ids: [] })],
    ['不能指挥其他玩家的兵团', (theirs) => ({ type: 'battle.promote', id: theirs })],
    ['无效编组', () => ({ type: 'battle.regroup', count: 6, era: '1970' })],
    ['没有可编组的兵团', () => ({ type: 'battle.regroup', count: 2, era: '2030' })],
    ['Invalid rocket command', () => ({ type: 'battle.rocket', ...POINT, id: 'R1' })],
    ['Invalid artillery zones', () => ({ type: 'battle.artillery', points: Array(5).fill(POINT) })],
    [
      'Invalid artillery zones',
      () => ({ type: 'battle.artillery', points: [...Array(5).fill(POINT), { x: -1 }] }),
    ],
    ['Invalid reconnaissance point', () => ({ type: 'battle.recon', x: Number.NaN, y: 0 })],
    ['Unsupported battle command', () => ({ type: 'battle.command', command: 'reinforce', option: '均衡' })],
    ['Unsupported battle command', () => ({ type: 'constructor' })],
  ])('throws out with "%s" what no page sends, and waits for the same number', (fault, command) => {
    const [theirs] = formationsOf('b');
    const last = battle.session.lastSequence('a');
    expect(() => battle.command('a', command(theirs.id))).toThrow(fault);
    expect(battle.session.lastSequence('a')).toBe(last);
    // Only the sender hears of his fault.
    expect(typesOf(battle.mail('b'))).not.toContain('battle.notice');
    // The number after the next is refused, and the proper command below gets through with the
    // next one: the fault has left no gap.
    expect(() => battle.session.onCommand('a', { type: 'battle.surrender', sequence: last + 2 })).toThrow(
      'sequence',
    );
    expect(answersTo('a', { type: 'battle.command', command: 'fire', option: '火炮停火' })).toEqual([null]);
  });
});

describe('in a running battle', () => {
  beforeEach(() => {
    // These tests change the battle, so each gets a fresh one.
    battle = openedRoom({ settings: { count: 2, rocket: 2, artillery: 12 } });
  });

  test('an order moves formations of its player alone', () => {
    const [mine, other] = formationsOf('c');
    // Cloned before the order, since the formations themselves are changed in place and would
    // equal themselves in any case.
    const others = structuredClone([other, ...formationsOf('a'), ...formationsOf('d')]);
    expect(answersTo('c', { type: 'battle.order', ...GOAL, ids: [mine.id] })).toMatchObject([
      { kind: 'formation' },
    ]);
    expect(mine).toMatchObject({ placementId: 1, orderShape: '强盾', explicit: true });
    expect([other, ...formationsOf('a'), ...formationsOf('d')]).toEqual(others);
  });

  test('an order that comes too late is refused to its sender alone, and the rest of it is carried out', () => {
    const [first, second] = formationsOf('a');
    const command = { type: 'battle.order', ...GOAL };
    // Takes the formation away as if it had been lost while the order was under way.
    battle.s.formations = battle.s.formations.filter((f) => f !== first);
    const late = [{ kind: 'late' }, '目标已变化，请重新下令'];
    expect(answersTo('a', { ...command, ids: [first.id] })).toEqual(late);
    expect(answersTo('a', { type: 'battle.promote', id: first.id })).toEqual(late);
    // One id is gone and the other still there: the order goes to the second, and no notice comes.
    expect(answersTo('a', { ...command, ids: [first.id, second.id] })).toMatchObject([{ id: second.id }]);
    // What he had before he grouped his forces anew.
    battle.command('a', { type: 'battle.regroup', count: 1, era: '1970' });
    expect(answersTo('a', { ...command, ids: [second.id] })).toEqual(late);
    // With no men left there is nothing to regroup. That is late, not invalid, as the page
    // couldn't know it yet.
    for (const u of battle.s.units) if (u.networkOwner === 'a') u.alive = false;
    expect(answersTo('a', { type: 'battle.regroup', count: 3, era: '1970' })).toEqual(late);
    // Six commands, four of them refused as late: each has used up its number, unlike those that
    // are thrown out.
    expect(battle.session.lastSequence('a')).toBe(6);
  });

  test('guns fire at the zones of their player until he stops them', () => {
    // Brings in the support of a later batch, so that side 0 has guns to give orders to.
    battle.s.batchId = 2;
    M.replenishSupport(battle.s, 0);
    battle.session.advance(1);
    const guns = battle.s.supportUnits.filter((u) => u.type === 'artillery' && u.networkOwner === 'a');
    expect(guns.length).toBeGreaterThan(0);
    const points = [1, 2, 3, 4, 5, 6].map((i) => ({ x: 100 * i, y: 50 }));
    expect(answersTo('a', { type: 'battle.artillery', points })).toEqual([null]);
    // Of the six points the last three, x 400 to 600, are the zones for 2030.
    const mission = { enabled: true, zones: points.slice(3).map((point) => expect.objectContaining(point)) };
    for (const gun of guns) expect(gun.networkFire?.['2030']).toMatchObject(mission);
    battle.command('a', { type: 'battle.command', command: 'fire', option: '火炮停火' });
    for (const gun of guns) expect(gun.networkFire?.['1970']?.enabled).toBe(false);

    const [launcher] = battle.s.supportUnits.filter((u) => u.type === 'rocket');
    const owner = launcher.networkOwner ?? '';
    const shot = { type: 'battle.rocket', id: launcher.id, ...POINT };
    // The launcher may belong to either player of the side, so the test asks who has it and lets
    // the other one try. Another player's launcher is a fault that throws.
    expect(() => battle.command(owner === 'a' ? 'b' : 'a', shot)).toThrow('Invalid rocket command');
    expect(answersTo(owner, shot)).toEqual([null]);
    expect(launcher.pendingFireArea).toMatchObject(POINT);
    battle.command(owner, { type: 'battle.command', command: 'fire', option: '火箭炮停火' });
    expect(launcher.pendingFireArea).toBeNull();
    // Now the launcher can't be found at all, which is only late and answered with a notice.
    battle.s.actorIndex.delete(launcher.id);
    expect(answersTo(owner, shot)).toEqual([{ kind: 'late' }, '目标已变化，请重新下令']);
  });

  test('a team shares its reconnaissance aircraft, and a charge that comes back goes round', () => {
    const recon = { type: 'battle.recon', ...POINT };
    expect(answersTo('a', recon)).toEqual([true]);
    expect(battle.s.flights).toMatchObject([{ team: 0, networkOwner: 'a' }]);
    // His share is one charge. The second flight is refused although b still has a charge, as the
    // next line shows.
    expect(answersTo('a', recon)).toEqual([{ kind: 'recon_recharging' }, '侦察正在补充，请等待就绪']);
    expect(answersTo('b', recon)).toEqual([true]);
    // The clock is set forward without any ticks, far enough for a charge to come back.
    battle.s.elapsed += 200;
    expect(answersTo('a', recon)).toEqual([true]);
  });

  test('officers get formations of their own, which their player sees at once', () => {
    const [mine] = formationsOf('a');
    battle.mail('a');
    battle.command('a', { type: 'battle.order', ...GOAL, ids: [mine.id], officerAction: 'balance' });
    // The view comes before the acknowledgement, so the new formations are known when the result
    // is read.
    const [view, ack] = battle.mail('a');
    expect(ack).toMatchObject({ type: 'battle.ack', result: { kind: 'officer_balance' } });
    // If the first packet were no snapshot, ids would be false and the comparison below would
    // fail.
    const ids = view.type === 'battle.snapshot' && view.state.formations?.map(({ id }) => id);
    expect(ids).toEqual(formationsOf('a').map(({ id }) => id));
    expect(formationsOf('a').some((f) => f.officerId)).toBe(true);
  });

  test('regrouping shows the new formations, unless he has more to read already', () => {
    battle.mail('a');
    battle.command('a', { type: 'battle.regroup', count: 3, era: '1970' });
    expect(typesOf(battle.mail('a'))).toEqual(['battle.snapshot', 'battle.ack']);
    expect(formationsOf('a').map(({ number }) => number)).toEqual([1, 2, 3]);
    battle.behind.add('a');
    battle.command('a', { type: 'battle.regroup', count: 2, era: '1970' });
    // The whole view is left out for someone who is behind, but not the acknowledgement. The next
    // frame then brings the two formations.
    expect(typesOf(battle.mail('a'))).toEqual(['battle.ack']);
    battle.behind.delete('a');
    battle.session.advance(0.1);
    expect(battle.mail('a')).toMatchObject([{ display: { formations: [{ number: 1 }, { number: 2 }] } }]);
  });

  test('a team has given up when all its players have, and then nobody commands any more', () => {
    battle.mail('b');
    // The notice comes before the acknowledgement, and b reads the same notice without having
    // asked.
    expect(answersTo('a', { type: 'battle.surrender' })).toEqual([
      'A已请求投降，队伍全员同意后结束本局',
      null,
    ]);
    expect(typesOf(battle.mail('b'))).toEqual(['battle.notice']);
    // The consent of a outlasts the going and coming of his friend: when b agrees, the battle ends
    // at once.
    battle.leave('b');
    battle.join('b');
    expect(answersTo('b', { type: 'battle.surrender' })).toEqual([null]);
    // The result is told from side 0, which has given up; c reads the same end as a victory below.
    expect(battle.session.getResult()).toMatchObject({ outcome: 'defeat', reason: 'surrender' });
    expect(() => battle.command('c', { type: 'battle.surrender' })).toThrow('Battle already finished');
    // A ping has no sequence number and is still answered after the end, with the value it came
    // with.
    battle.session.onCommand('c', { type: 'battle.ping', at: 7 });
    expect(battle.mail('c').at(-1)).toEqual({ type: 'battle.pong', at: 7 });
    battle.session.advance(0.1);
    expect(battle.mail('c')).toMatchObject([{ phase: 'victory', result: { outcome: 'victory' } }]);
    battle.session.advance(0.1);
    // The last frame is sent once, and the end is reported once, however often the battle is
    // advanced afterwards.
    expect([battle.mail('c'), battle.finished]).toEqual([[], 1]);
  });
});

test('before the battle every tap sends one regiment, and nothing else is taken', () => {
  // This battle is seated but not yet opened, so it still waits for the players to choose where
  // their first regiments go.
  battle = seatedBattle({ settings: { count: 2 } });
  for (const player of 'abcd') battle.join(player);
  const deploy = { type: 'battle.deploy', ...POINT };
  expect(() => battle.command('a', { type: 'battle.surrender' })).toThrow('请先点击地图布置首次出兵目的地');
  expect(() => battle.command('a', { ...deploy, x: -1 })).toThrow('Invalid deployment point');
  battle.mail('a');
  battle.command('a', deploy);
  const [ack, view] = battle.mail('a');
  // The number is 1 although two commands were thrown out before it. Two taps are required, one
  // for each regiment of the count.
  expect(ack).toMatchObject({
    sequence: 1,
    result: { kind: 'deployment_selected', submitted: 1, required: 2 },
  });
  expect(view).toMatchObject({ state: { networkOpening: { submitted: 1, selected: false, target: POINT } } });
  battle.command('a', deploy);
  // A third tap has no regiment left to send and is refused with a notice.
  expect(answersTo('a', deploy)).toEqual([{ kind: 'deployment_complete' }, '首次部署目的地已确认，等待开战']);
  // Time runs out by the clock of the test, and the next deployment finds the opening closed.
  battle.clock.now += 5000;
  expect(answersTo('a', deploy)).toEqual([{ kind: 'deployment_closed' }]);
  // The goals needn't lie exactly on the point, as regiments stand beside each other. A missing
  // goal counts as 0, 0, about 2193 away, and fails.
  expect(
    formationsOf('a').every((f) => Math.hypot((f.goal?.x ?? 0) - 2000, (f.goal?.y ?? 0) - 900) < 200),
  ).toBe(true);
});

test('whoever watches commands nothing', () => {
  battle = openedRoom();
  battle.join('x', { spectator: true });
  expect(() => battle.command('x', { type: 'battle.surrender' })).toThrow(
    'Spectators cannot command a battle',
  );
  // Someone without a seat is refused for another reason than a spectator, and can't join either
  // unless he comes to watch.
  expect(() => battle.command('nobody', { type: 'battle.surrender' })).toThrow('Not a player');
  expect(() => battle.join('nobody')).toThrow('No player seat');
});
