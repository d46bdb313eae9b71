/*
 * Saves battles by cloning their checkpoint, starts a second session from the clone and checks
 * that both tell the same story. The helpers depend on each other: a battle is played, `resumed`
 * copies it into a new session with its own clock and seats the four players again, and the tests
 * then drive the old and the new battle with equal orders and equal steps. Time moves only through
 * `advance`, the clock objects or fake timers, so that the outcomes can be compared exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrvaneRiVoDesignModel as M } from '../../battle/battleModel';
import { planningClock } from '../../battle/motion/planningClock';
import { reinforce } from '../../battle/reinforcement/waveClocks';
import { opponentApi } from '../../battle/serviceTables';
import { battleFaults } from '../../battle/testing/battleFaults';
import { firstDifference } from '../../battle/testing/firstDifference';
import { openedRoom, type SeatedBattle, seatedBattle } from './testing/seatedBattle';

// How many routes fit into a step depends on the machine; here every step plans all it may.
beforeEach(() => vi.spyOn(planningClock, 'now').mockReturnValue(0));
afterEach(() => vi.restoreAllMocks());

const PLAYERS = ['a', 'b', 'c', 'd'];

/** Saves a battle and goes on with what was saved. The other one may go on as well. */
function resumed(battle: SeatedBattle, now = 0): SeatedBattle {
  // A checkpoint holds the living battle, so without the clone both sessions would change the same
  // objects and the comparison would prove nothing.
  const resume = structuredClone(battle.session.checkpoint());
  const clock = { now };
  const next = seatedBattle({ options: { resume, now: () => clock.now } });
  // The session reads this very object, so a test that sets `next.clock.now` moves the session's
  // time.
  next.clock = clock;
  for (const player of PLAYERS) next.join(player);
  return next;
}

function play(battle: SeatedBattle, seconds: number): void {
  for (let i = 0; i < seconds; i++) battle.session.advance(1);
}

function giveOrders(battle: SeatedBattle, x: number): void {
  // Each player gets a lane of his own: y is 500, 800, 1100 and 1400 for a, b, c and d.
  PLAYERS.forEach((player, i) => {
    const all = [...battle.s.formations, ...(battle.s.networkEnemyFormations ?? [])];
    const ids = all.filter((f) => f.networkOwner === player).map(({ id }) => id);
    const manner = { heading: 0, command: 'rush', shape: '尖刺', era: '1970' };
    battle.command(player, { type: 'battle.order', ids, x, y: 500 + 300 * i, ...manner });
    const points = Array(6).fill({ x, y: 1000 });
    battle.command(player, { type: 'battle.artillery', points });
  });
}

function playedBattle(): SeatedBattle {
  const battle = openedRoom({ settings: { artillery: 12 } });
  battle.s.batchId = 2;
  M.replenishSupport(battle.s, 0);
  giveOrders(battle, 2000);
  for (const a of battle.s.units) a.x += 1500;
  // The save comes after ten seconds in all, with reinforcements of both sides four seconds into
  // the battle.
  play(battle, 6);
  reinforce(battle.s);
  M.opponent.reinforce(battle.s, opponentApi);
  play(battle, 4);
  return battle;
}

test('a battle that was saved and resumed goes on as if nothing had happened', () => {
  const played = playedBattle();
  const saved = resumed(played);
  // Command sequences are not among the saved maps, so a resumed session counts from 0 again.
  expect(saved.session.lastSequence('a')).toBe(0);
  for (const battle of [played, saved]) {
    giveOrders(battle, 2600);
    for (const player of PLAYERS) {
      battle.command(player, { type: 'battle.command', command: 'fire', option: '火炮停火' });
    }
    play(battle, 10);
  }
  const guns = saved.s.supportUnits.filter((u) => u.type === 'artillery');
  // Without a gun the loop below would pass without checking anything.
  expect(guns.length).toBeGreaterThan(0);
  // The ceasefire was given after the resume, so it must still reach the guns through the fire
  // missions they share with their players.
  for (const gun of guns) expect(gun.networkFire?.['1970']?.enabled).toBe(false);
  expect(battleFaults(played.s)).toEqual([]);
  // Orders are counted anew, and formations remember the last one's number.
  for (const { s } of [played, saved]) {
    for (const f of [...s.formations, ...(s.networkEnemyFormations ?? [])]) f.placementId = null;
  }
  expect(firstDifference(played.s, saved.s)).toBeNull();
  expect(firstDifference(played.s.actorIndex, saved.s.actorIndex)).toBeNull();
});

test('an opening goes on with the time that was left, and with the targets that were chosen', () => {
  const battle = seatedBattle();
  for (const player of PLAYERS) battle.join(player);
  battle.command('a', { type: 'battle.deploy', x: 2000, y: 1000 });
  battle.clock.now += 1800;
  const next = resumed(battle);
  const [view] = next.mail('a');
  expect(view).toMatchObject({ state: { networkOpening: { remainingMs: 3200, submitted: 1 } } });
  // The new clock began at 0, so the 3200 ms that were left run out exactly here; `advance(0)`
  // then ends the opening without adding battle time.
  next.clock.now = 3200;
  next.session.advance(0);
  expect(next.mail('b').at(-1)).toMatchObject({ networkOpening: null });
});

test('drawings come back with a saved battle, and signals neither come back nor stand in the way of new ones', () => {
  const battle = openedRoom();
  battle.clock.now = 600_000;
  const draw = (on: SeatedBattle, kind: string, markerId: string) =>
    on.command('a', { type: 'battle.ping-map', markerId, kind, color: 'red', x: 500, y: 500 });
  for (const id of ['s1', 's2', 's3']) draw(battle, 'danger', id);
  draw(battle, 'target', 't1');
  // The new clock stands at 1, far behind the 600000 at which the signals were sent; `markerRates`
  // is not saved, so those times cannot count against s4.
  const next = resumed(battle, 1);
  const [view] = next.mail('a');
  expect(view).toMatchObject({ state: { networkMarkers: [{ markerId: 't1' }] } });
  draw(next, 'danger', 's4');
  expect(next.mail('b')).toContainEqual(expect.objectContaining({ markerId: 's4' }));
});

test('after the end there is nothing to save', () => {
  const battle = openedRoom({ left: 'a', right: 'c' });
  battle.command('a', { type: 'battle.surrender' });
  expect(battle.session.checkpoint()).toBeNull();
});

test('a resumed battle waits until its host lets it go', () => {
  vi.useFakeTimers();
  try {
    const battle = openedRoom();
    const resume = structuredClone(battle.session.checkpoint());
    const clock = { now: 0 };
    const next = seatedBattle({ options: { resume, manual: false, now: () => clock.now } });
    next.join('a');
    // Empties the mailbox of what joining brought, so that the check below sees only later
    // packets.
    next.mail('a');
    vi.advanceTimersByTime(2000);
    expect([next.s.elapsed, next.mail('a')]).toEqual([0, []]);
    clock.now = 1;
    // Only these 100 ms count: the two seconds spent waiting are not caught up.
    vi.advanceTimersByTime(100);
    expect(next.s.elapsed).toBeCloseTo(0.1);
    next.session.dispose();
  } finally {
    // `afterEach` restores only mocks, so the real timers must come back here even when an
    // expectation fails.
    vi.useRealTimers();
  }
});
