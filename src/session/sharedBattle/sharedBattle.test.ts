/*
 * Checks that snapshots and frames leave a page with the battle they tell of. The first test runs
 * a room, lets one page follow its packets and compares it with a page built from a fresh
 * snapshot. The others apply handmade frames to a battle whose clock stands at 10. There the two
 * receivers of poses are mocks, so positions are read from their calls and not from the actor.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { frameKeys } from '../../battle/players/frameColumns';
import { openedRoom } from '../../direct/authority/testing/seatedBattle';
import { createNetworkMotion } from '../../network/motion/networkMotion';
import { ACTOR_LISTS } from '../../network/wire/actorLists';
import type { BattleFrame, BattlePacket, BattleSnapshot } from '../../network/wire/battlePackets';
import type { ActorValues } from '../../page/handles/sessionHandles';
import type { Actor, BattleState } from '../../records/battleTypes';
import { fakeDocument, type TestPage, testPage } from '../testing/testPage';
import { applyFrame } from './applyFrame';
import { receiveBattle } from './receivedBattle';

beforeEach(() => {
  fakeDocument();
});

afterEach(() => {
  vi.unstubAllGlobals();
});

/** As it comes out of a line. */
const received = <Packet extends BattlePacket>(packet: Packet): Packet => JSON.parse(JSON.stringify(packet));

/** What a player sees of the actors on his page. */
function picture(battle: BattleState): object {
  // Missing fields become null, because toEqual tells null from undefined and one side may lack a
  // key that the other holds as null.
  const seen = (a: Actor) => ({
    ...Object.fromEntries(frameKeys.map((key) => [key, a[key] ?? null])),
    formationId: a.formationId ?? null,
    goal: a.goal ?? null,
  });
  // Keyed by id, so the order within a list does not count, but the list an actor stands in does.
  return Object.fromEntries(
    ACTOR_LISTS.map((list) => [list, Object.fromEntries(battle[list].map((a) => [a.id, seen(a)]))]),
  );
}

test('a page that follows a battle shows in the end what a newcomer is shown at once', () => {
  const options = { framesFollowSnapshot: true };
  const room = openedRoom({ left: 'a', right: 'b', settings: { ownEra: '2030', count: 2 }, options });
  const page = testPage(room.s, { networkMotion: createNetworkMotion() });
  // Until both sides have losses.
  for (let i = 0; i < 100; i++) {
    room.session.advance(0.5);
    for (const packet of room.mail('b').map(received)) {
      // A snapshot replaces the whole state and later frames build on it, so packets must be
      // applied in the order they came.
      if (packet.type === 'battle.snapshot') page.state = receiveBattle(packet.state);
      if (packet.type === 'battle.frame') applyFrame(page, packet, frameKeys);
    }
  }
  // Poses glide towards the last received values. A tick one second ahead lets them arrive before
  // the comparison.
  page.networkMotion.tick(performance.now() + 1000);
  // Joining again brings a new snapshot, which is read as the first packet in the mail.
  room.join('b');
  const newcomer = receiveBattle(received(room.mail('b')[0] as BattleSnapshot).state);
  expect(picture(page.state)).toEqual(picture(newcomer));
  expect(page.state.formations).toEqual(newcomer.formations);
  expect(page.state.wrecks.map(({ id }) => id)).toEqual(newcomer.wrecks.map(({ id }) => id));
});

/**
 * Column 0 of a row or patch is the actor's id, so field columns start at 1.
 */
const X = frameKeys.indexOf('x') + 1;
/**
 * The column of the goal's x; its y is in the next one.
 */
const GOAL = 36;

describe('a frame', () => {
  let page: TestPage;
  let tank: Actor;
  const receive = vi.fn();
  const receiveSparse = vi.fn();

  beforeEach(() => {
    const { s } = openedRoom({ left: 'a', right: 'b' });
    // Above zero, so that a frame can be older than the battle.
    s.elapsed = 10;
    s.network = { player: 'a', room: 'room', team: 0 };
    const motion = { ...createNetworkMotion(), receive, receiveSparse };
    page = testPage(s, { networkMotion: motion });
    [tank] = s.units;
    // The mocks are shared by all tests here, and calls[0] must be the call of the current one.
    vi.clearAllMocks();
  });

  // A frame that changes nothing and has the battle's own time, so it is not too old; what a test
  // passes in overrides these defaults.
  const apply = (changes: object) => {
    const lists = {
      events: [],
      changed: [],
      patches: [],
      added: [],
      removed: [],
      projectiles: [],
      bases: [],
    };
    const frame = { type: 'battle.frame', elapsed: 10, sequence: 5, phase: 'running', ...lists, ...changes };
    applyFrame(page, frame as unknown as BattleFrame, frameKeys);
  };

  test('that is older than the picture changes nothing, one of the same moment does', () => {
    apply({ elapsed: 9.95, phase: 'defeat' });
    expect(page.state.phase).toBe('running');
    apply({ phase: 'defeat' });
    expect(page.state).toMatchObject({ phase: 'defeat', network: { sequence: 5 } });
  });

  // Without an interval the receiver gets every remembered field; with 200 it gets x alone, since
  // the goal is set on the actor directly.
  test.each([
    ['all that is known of the actor', undefined, receive, frameKeys.length],
    ['only what is new when poses come rarely', 200, receiveSparse, 1],
  ])('hands on %s', (_, directPoseInterval, receiver, fields) => {
    // After the id come pairs of column and value: x becomes 100, the goal 50 and 60.
    apply({ directPoseInterval, patches: [[tank.id, X, 100, GOAL, 50, GOAL + 1, 60]] });
    const [actor, values] = receiver.mock.calls[0] as [Actor, ActorValues];
    expect([actor, values.x, Object.keys(values).length]).toEqual([tank, 100, fields]);
    expect(tank.goal).toEqual({ x: 50, y: 60 });
    apply({ patches: [[tank.id, GOAL, null]] });
    expect(tank.goal).toBeNull();
    // The goal is null here and y comes first, so the first pass cannot place 60 and x then makes
    // a point with y 0. The second pass sets y to 60.
    apply({ patches: [[tank.id, GOAL + 1, 60, GOAL, 50]] });
    expect(tank.goal).toEqual({ x: 50, y: 60 });
  });

  test('brings an actor into one list, whichever it stood in', () => {
    // The added record is a copy with hp 7, so the index must lead to the new record and not to
    // the old one.
    apply({ added: [{ bucket: 'scouts', actor: { ...tank, hp: 7 } }] });
    const places = ACTOR_LISTS.filter((list) => page.state[list].some(({ id }) => id === tank.id));
    expect([places, page.state.actorIndex.get(tank.id)?.hp]).toEqual([['scouts'], 7]);
    apply({ removed: [tank.id] });
    expect([page.state.scouts.includes(tank), page.state.actorIndex.has(tank.id)]).toEqual([false, false]);
  });

  test('shows hits, of which it only brings the events', () => {
    // The event carries no time; the expected 10 is that of the battle. With hp 0 the hit counts
    // as a kill.
    apply({ events: [{ id: 1, type: 'unit_damaged', unitId: tank.id, hp: 0 }] });
    expect(page.state.hitEffects).toMatchObject([{ id: tank.id, time: 10, killed: true }]);
    expect(tank.hit).toMatchObject({ time: 10 });
  });

  test('leaves the last 240 events', () => {
    const events = Array.from({ length: 300 }, (_, id) => ({ id, type: 'impact' }));
    apply({ events });
    // Of 300 events the first 60 are dropped, so the oldest one left is events[60].
    expect([page.state.events.length, page.state.events[0]]).toEqual([240, events[60]]);
  });

  test('tells when the next wave is due, also after the first one', () => {
    apply({ elapsed: 130, display: { reinforcementClocks: [30, 0] } });
    // A moment on the battle's clock and not a time left: 70 after the frame's 130.
    expect(page.state.nextReinforcement).toBeCloseTo(200);
  });

  test('changes the battle behind a replay, and not the replay', () => {
    const replay = { isReplay: true, elapsed: 3 };
    // The argument is built before anything is assigned, so replayReturn still gets the real
    // battle.
    Object.assign(page, { replayReturn: { state: page.state }, state: replay });
    apply({ elapsed: 12 });
    expect([replay.elapsed, page.replayReturn?.state.elapsed]).toEqual([3, 12]);
  });

  test('of a malicious player changes neither what records inherit nor what a battle keeps to itself', () => {
    const { actorIndex, units } = page.state;
    // Kept as text because JSON.parse makes "__proto__" an ordinary own key, while in an object
    // literal it would set the prototype.
    const evil =
      '{"__proto__": {"known": true}, "constructor": 1, "localSession": {}, "actorIndex": [], "nav": 1}';
    apply({ display: JSON.parse(evil), added: [{ bucket: 'actorIndex', actor: tank }] });
    apply({ display: { personalActors: [{ ...JSON.parse(evil), id: tank.id }] } });
    const { state } = page;
    // Compared by identity: an equal copy in place of the index, the list or the tank would fail
    // too.
    expect(state.actorIndex === actorIndex && state.units === units && units[0] === tank).toBe(true);
    expect([state.localSession, Object.getPrototypeOf(tank)]).toEqual([undefined, Object.prototype]);
  });
});
