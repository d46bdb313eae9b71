/*
 * Checks how a battle in the player's own room begins, and when his choices are sent to that room.
 * A fake lobby, mounted through the global that the page would provide, answers from `homeRoom`,
 * which a test may alter before it starts. Time moves only through `world.pass`, so a start has to
 * be set going first and awaited after the time has passed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { HomeRoom } from '../../page/handles/lobbyHandles';
import { fakeDocument } from '../../session/testing/testPage';
import { startHome, syncDeployment } from './homeStart';
import { RequestFailure } from './serviceRequests';
import { type TestSession, testSession } from './testing/testSession';

let world: TestSession;
let homeRoom: HomeRoom;
const startRoom = vi.fn(async () => {});
const applyDeployment = vi.fn(async () => {});
const wake = vi.fn();

beforeEach(() => {
  fakeDocument();
  homeRoom = { id: 'home', state: 'waiting', seats: [{ player: 'me' }, null] };
  const lobby = {
    ready: Promise.resolve(),
    requests: {},
    wake,
    suspend() {},
    // `own.room` has to match the id of `homeRoom`; another id would count as a network room and
    // rule out fighting alone.
    getState: () => ({ player: 'me', own: { room: 'home' }, homeRoom }),
    startHome: startRoom,
    applyDeployment,
  };
  vi.stubGlobal('OrvLegacyLobby', { mountLobby: () => lobby });
  world = testSession();
  world.session.lobbyOptions = {} as never;
  // A full reset, as one test leaves a rejection behind that would reach the next; for
  // `applyDeployment` clearing the calls is enough.
  startRoom.mockReset();
  applyDeployment.mockClear();
});

afterEach(() => {
  vi.unstubAllGlobals();
});

const outcome = async () => {
  // Both outcomes are handled before time moves, so a rejection becomes its message and is never
  // left unhandled.
  const started = startHome(world.session).then(
    () => 'done',
    (error: Error) => error.message,
  );
  await world.pass(400);
  return started;
};

// The last column counts the battles fought alone. That takes both an unavailable service and a
// room that waits without a guest; the 409 is an answer of the service, so it is passed on
// although the room would allow it.
test.each([
  ['fights alone', {}, new RequestFailure('x', true), 'done', 1],
  [
    'is told of it when a guest waits with him',
    { seats: [{ player: 'you' }] },
    new RequestFailure('x', true),
    'x',
    0,
  ],
  [
    'is told of it when his battle goes on there',
    { state: 'playing' },
    new RequestFailure('x', true),
    'x',
    0,
  ],
  ['is told why the service refuses', {}, new RequestFailure('房间已满', false, 409), '房间已满', 0],
])('a player whose room can not start a battle %s', async (_, room, failure, result, alone) => {
  Object.assign(homeRoom, room);
  startRoom.mockRejectedValue(failure);
  expect(await outcome()).toBe(result);
  expect(world.bridge.startLocal).toHaveBeenCalledTimes(alone);
});

test('two presses start one battle, and choices reach the room once the player has made them', async () => {
  const first = startHome(world.session);
  expect(startHome(world.session)).toBe(first);
  // This push comes due at 250 ms, finds the start still under way and gives up without sending.
  syncDeployment(world.session);
  await world.pass(340);
  expect(applyDeployment).not.toHaveBeenCalled();
  await world.pass(400);
  await first;
  expect(startRoom).toHaveBeenCalledTimes(1);
  syncDeployment(world.session);
  await world.pass(100);
  // The second change at 100 ms begins the 250 ms anew: nothing has left at 300, and one push
  // leaves at 350.
  syncDeployment(world.session);
  await world.pass(200);
  expect(applyDeployment).not.toHaveBeenCalled();
  await world.pass(50);
  expect(applyDeployment).toHaveBeenCalledTimes(1);
});

test('choices made after a battle find the lobby awake, those made beside one leave it asleep', async () => {
  await outcome();
  Object.assign(document.getElementById('deploymentDialog') ?? {}, { open: true });
  for (const [localActive, times] of [
    [true, 0],
    [false, 1],
  ] as const) {
    world.session.localActive = localActive;
    // Drops the calls of the round before, and the one that the start itself made.
    wake.mockClear();
    syncDeployment(world.session);
    await world.pass(250);
    expect(wake).toHaveBeenCalledTimes(times);
  }
});
