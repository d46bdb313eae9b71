/*
 * Runs whole battles in this thread and checks what the loop sends and how far the battle gets.
 * Some tests let faked timers drive the passes, others step by hand with `advance`. Mail is
 * emptied before the step under test, so that an expectation sees just the packets of that step.
 * The faked timers and `battle.clock` are two clocks: the first paces the passes, the second
 * counts the opening down.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openedRoom, type SeatedBattle, seatedBattle } from './testing/seatedBattle';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The timer drives the battle instead of `advance`, and there is no wait for first targets.
 */
const LIVE = { manual: false, openingDeployment: false };

function typesFor(battle: SeatedBattle, player: string): string[] {
  return battle.mail(player).map(({ type }) => type);
}

test('the battle keeps the pace of the clock, makes up for a short stall, and waits while nobody is there', () => {
  const battle = seatedBattle({ options: LIVE });
  // Passes with nobody there still renew the last wall time, so this second isn't made up for when
  // the first player joins.
  vi.advanceTimersByTime(1000);
  expect(battle.s.elapsed).toBe(0);
  battle.join('a');
  battle.mail('a');
  vi.advanceTimersByTime(300);
  expect(battle.s.elapsed).toBeCloseTo(0.3);
  // 300 ms are three passes of 100 ms, and each sends one frame.
  expect(typesFor(battle, 'a')).toEqual(['battle.frame', 'battle.frame', 'battle.frame']);
  // The thread was busy for two seconds.
  const now = performance.now();
  const late = vi.spyOn(performance, 'now').mockImplementation(() => now + 2000);
  vi.advanceTimersByTime(100);
  // The pass sees a gap of two seconds but credits 0.25 at most, which is five ticks of 0.05: 0.3
  // + 0.25 = 0.55.
  expect(battle.s.elapsed).toBeCloseTo(0.55);
  late.mockRestore();
  battle.leave('a');
  vi.advanceTimersByTime(5000);
  expect(battle.s.elapsed).toBeCloseTo(0.55);
  battle.session.dispose();
  expect([battle.s.phase, vi.getTimerCount()]).toEqual(['closed', 0]);
});

test('players have five seconds for their first targets, from when the first of them is there', () => {
  const battle = seatedBattle({ options: { manual: false } });
  vi.advanceTimersByTime(9000);
  battle.join('a');
  // The countdown began when the first player joined, so 4000 of the 5000 ms are gone and the
  // second player finds 1000 left.
  battle.clock.now += 4000;
  battle.join('c');
  for (const player of 'ac') battle.command(player, { type: 'battle.deploy', x: 2000, y: 1000 });
  battle.mail('a');
  vi.advanceTimersByTime(100);
  expect(battle.mail('a')).toMatchObject([
    { elapsed: 0, networkOpening: { remainingMs: 1000, selected: true } },
  ]);
  battle.clock.now += 1000;
  vi.advanceTimersByTime(100);
  expect(typesFor(battle, 'a')).toEqual(['battle.snapshot', 'battle.frame']);
  // The two passes since the deadline add only 0.1 seconds between them: the opening itself is
  // never made up for.
  vi.advanceTimersByTime(100);
  expect(battle.s.elapsed).toBeCloseTo(0.1);
});

test('a fault stops the battle for everybody and is told to everybody', () => {
  const battle = seatedBattle({ options: LIVE });
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  battle.join('a');
  battle.join('c');
  for (const player of 'ac') battle.mail(player);
  // A unit without these fields makes the next step throw.
  Object.assign(battle.s.units[0], { goal: undefined, path: null });
  // Time for five passes, but the first one stops the timer, hence a single error for each player
  // and a single log entry.
  vi.advanceTimersByTime(500);
  for (const player of 'ac') expect(typesFor(battle, player)).toEqual(['battle.error']);
  expect(log).toHaveBeenCalledExactlyOnceWith('Battle engine stopped:', 'room', expect.any(String));
  expect(vi.getTimerCount()).toBe(0);
  log.mockRestore();
});

test('players hear who comes and goes, and frames know it too', () => {
  const battle = openedRoom();
  for (const player of 'ab') battle.mail(player);
  battle.leave('b');
  const gone = { type: 'battle.presence', player: 'b', name: 'B', title: '指挥官', joined: false };
  expect(battle.mail('a')).toMatchObject([gone]);
  battle.session.advance(0.1);
  const online = (player: string) => {
    const [frame] = battle.mail(player);
    return frame.type === 'battle.frame' && frame.display.networkRoster.map(({ connected }) => connected);
  };
  expect(online('a')).toEqual([true, false, true, true]);
  battle.join('b');
  expect(battle.mail('a')).toMatchObject([{ ...gone, joined: true }]);
  // The snapshot comes before the notice of his own arrival, so the page has a battle to show it
  // in.
  expect(typesFor(battle, 'b')).toEqual(['battle.snapshot', 'battle.presence']);
  battle.session.advance(0.1);
  expect(online('a')).toEqual([true, true, true, true]);
  // Everybody once more, whoever stands in the view already.
  const [frame] = battle.mail('b');
  expect(frame.type === 'battle.frame' && frame.added.length).toBeGreaterThan(300);
});

test('a host may spare the second list of all actors', () => {
  const battle = openedRoom({ options: { framesFollowSnapshot: true } });
  for (const player of 'abcd') {
    const added = battle
      .mail(player)
      .flatMap((packet) => (packet.type === 'battle.frame' ? packet.added : []));
    // The frame sent at the end of the opening lists nobody, since the snapshot before it has done
    // so.
    expect(added).toEqual([]);
  }
  battle.session.advance(0.1);
  const [frame] = battle.mail('c');
  // Later frames carry patches for actors known from the snapshot alone.
  expect(frame.type === 'battle.frame' && frame.patches.length).toBeGreaterThan(100);
});
