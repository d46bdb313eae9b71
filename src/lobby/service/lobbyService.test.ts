/*
 * Runs the lobby against prepared answers and checks what it asks for, what it holds afterwards
 * and which callbacks it fires. The order of rooms and the preview of a seat are tested as plain
 * functions. The other tests set an answer for a method and route, then drive the lobby through
 * its own functions, and some replace an answer midway to play a change on the service. `asked`
 * keeps the routes in the order of the requests, and `notices` the words shown to the player.
 */
import { expect, test, vi } from 'vitest';
import { RequestFailure } from '../../network/world/serviceRequests';
import { applyDeployment } from '../clicks/deploymentPush';
import { startHome } from '../clicks/homeStart';
import { chooseSeat } from '../clicks/roomChoices';
import { readState } from '../outside/readState';
import { annsLobby, room, settle, testLobby } from '../testing/testLobby';
import { act } from './lobbyActions';
import { suspend, wake } from './lobbyLife';
import { initialize, refreshRooms } from './refreshRooms';
import { stableRoomOrder } from './roomOrder';
import { previewSeatMove } from './seatPreview';

/**
 * Gives back a function, so the failure is thrown when the route is asked for and not while the
 * answer is set up. From 500 on the second argument is true, as it is when the lobby itself is
 * offline.
 */
const refused = (text: string, status: number) => () => {
  throw new RequestFailure(text, status >= 500, status);
};

/** Ben's room is there to sit down in. */
const twoRooms = (state = 'waiting', seats = {}) =>
  annsLobby(undefined, { rooms: [room('ben', { state }, seats)] });

// A lead must be greater than 50 ms to move a room: 100 − 49 = 51 puts `b` ahead, 100 − 50 = 50
// doesn't. In the last row `b` is 98 ms slower and still leads, because it was visited.
test.each([
  [
    'rooms stay where they are, and new ones follow, the newest first',
    ['b', 'a'],
    {},
    [],
    ['b', 'a', 'd', 'c'],
  ],
  ['51 ms are worth a place', ['a', 'b'], { a: 100, b: 49 }, [], ['b', 'a', 'd', 'c']],
  ['50 ms are not', ['a', 'b'], { a: 100, b: 50 }, [], ['a', 'b', 'd', 'c']],
  [
    'a room that was visited before goes ahead of faster ones',
    ['a', 'b'],
    { a: 1, b: 99 },
    ['b'],
    ['b', 'a', 'd', 'c'],
  ],
])('%s', (_, previous, speeds, recent, order) => {
  // The index becomes the day, so `a` is the oldest room and `d` the newest. Neither `c` nor `d`
  // has a previous place, which is why the expected orders end in `d`, `c`.
  const rooms = ['a', 'b', 'c', 'd'].map((id, day) => ({ id, createdAt: `2026-01-0${day + 1}` }));
  const latencies = new Map(Object.entries(speeds).map(([id, ms]) => [id, { ms }]));
  expect(stableRoomOrder(rooms, previous, latencies, recent)).toEqual(order);
});

test('a player is seen on the seat that he asked for, unless somebody else has it', () => {
  const state = readState(twoRooms('waiting', { 3: 'ben' }));
  // The move has to show everywhere at once: `own` and `ownRoom` name the new room, the seat at
  // home is empty, and ann sits on seat 4.
  const moved = previewSeatMove(state, { room: 'ben', slot: 4 });
  expect(moved).toMatchObject({ own: { room: 'ben', slot: 4 }, ownRoom: { id: 'ben' } });
  expect(moved.homeRoom?.seats.filter(Boolean)).toEqual([]);
  expect(moved.rooms[0].seats[4]).toMatchObject({ player: 'ann' });
  expect(previewSeatMove(state, { room: 'ben', slot: 3 }).rooms[0].seats[3]).toMatchObject({ player: 'ben' });
});

test('of several seats that are pressed, the first and the latest are asked for', async () => {
  const { lobby, answers, asked } = testLobby();
  answers.set('POST /session', () => twoRooms());
  await initialize(lobby);
  const slots: unknown[] = [];
  answers.set('POST /rooms/ben/join', (data) => {
    slots.push(data);
    return annsLobby(undefined, { rooms: [room('ben', {}, { 5: 'ann' })], own: { room: 'ben', slot: 5 } });
  });
  // The first press is sent at once, which empties `seatPending`. While that request runs, 2 is
  // put there and then replaced by 5, so the loop in `drainSeat` finds only 5 when it comes round
  // again.
  for (const slot of [1, 2, 5]) chooseSeat(lobby, 'ben', slot);
  // No answer can have arrived yet: this seat comes from the preview of the latest press.
  expect(lobby.state?.own).toEqual({ room: 'ben', slot: 5 });
  await settle();
  expect(slots).toEqual([{ slot: 1 }, { slot: 5 }]);
  expect(asked.at(-1)).toBe('POST /rooms/ben/join');
});

test('a refused action leaves the lobby as the service knows it, and a press meanwhile is dropped', async () => {
  const { lobby, answers, notices } = testLobby();
  answers.set('POST /session', () => twoRooms());
  answers.set('POST /rooms/ben/join', refused('该席位已有玩家', 409));
  await initialize(lobby);
  const second = vi.fn();
  chooseSeat(lobby, 'ben', 3);
  // The join is still under way, so `busy` makes `act` return without calling `second` or keeping
  // it for later.
  await act(lobby, second);
  await settle();
  expect(second).not.toHaveBeenCalled();
  expect(notices).toEqual(['该席位已有玩家']);
  // The preview never touches `confirmedState`, so it can be rendered again after the refusal. The
  // intent must be forgotten before that, or the same render would put ann on the refused seat
  // once more.
  expect(lobby.state?.own).toEqual({ room: 'ann', slot: 0 });
  await act(lobby, second);
  expect(second).toHaveBeenCalledTimes(1);
});

test('when the service has forgotten the player, he is known again, and repeats what he wanted to change', async () => {
  const { lobby, answers, notices, asked } = testLobby();
  answers.set('POST /session', () => twoRooms());
  await initialize(lobby);
  answers.set('GET /rooms', refused('', 401));
  answers.set('POST /rooms/ben/join', refused('', 401));
  // The renewed session already carries the rooms, so a question is answered from it and isn't
  // sent a second time.
  expect(await refreshRooms(lobby)).toBe(true);
  chooseSeat(lobby, 'ben', 3);
  await settle();
  expect(notices).toEqual(['大厅已恢复，请重新选择房间或席位']);
  // One session comes from `initialize`, one from the refused question and one from the refused
  // join.
  expect(asked.filter((route) => route === 'POST /session')).toHaveLength(3);
});

test('a page of rooms that is no more leads to the first one, also within an action', async () => {
  const { lobby, answers, asked } = testLobby();
  const next = 'x'.repeat(300);
  answers.set('POST /session', () => ({ ...twoRooms(), next }));
  await initialize(lobby);
  answers.set(`GET /rooms?before=${next}`, () => annsLobby());
  answers.set('GET /rooms', () => twoRooms());
  // Within an action `busy` is true, and `refreshRooms` then hands out a load that is under way
  // even when a reset is wanted. The load of the vanished page must therefore clear `loading`
  // before it starts over; otherwise it would wait for its own promise and never end.
  await act(lobby, () => refreshRooms(lobby, { advance: true }));
  expect(asked.slice(1)).toEqual([`GET /rooms?before=${next}`, 'GET /rooms']);
  expect(lobby).toMatchObject({ busy: false, cursor: '', loading: null });
  expect(lobby.state?.rooms.map(({ id }) => id)).toEqual(['ann', 'ben']);
});

test('each battle takes the player along once, also when he hid his page while he waited for it', async () => {
  const onBattle = vi.fn();
  const { lobby, answers } = testLobby({ onBattle });
  const show = async (state: string) => {
    answers.set('GET /rooms', () => annsLobby(room('ann', { state }, { 0: 'ann' })));
    await refreshRooms(lobby);
  };
  await show('waiting');
  // The room still waits, so `suspend` leaves `openedRoom` empty and the battle that follows
  // counts as new.
  suspend(lobby);
  wake(lobby);
  await show('playing');
  await show('playing');
  expect(onBattle).toHaveBeenCalledTimes(1);
  // Here the room is being fought in, and `suspend` notes it in `openedRoom`, so the refresh after
  // waking doesn't bring the player back.
  suspend(lobby, { battle: true });
  wake(lobby);
  await show('playing');
  expect(onBattle).toHaveBeenCalledTimes(1);
  // A waiting room clears `openedRoom`, without which the next battle in the same room would pass
  // for the old one.
  await show('waiting');
  await show('playing');
  expect(onBattle).toHaveBeenCalledTimes(2);
});

test.each([
  ['has been decided', 'waiting', '01234567', true],
  ['is still fought', 'playing', '01234567', false],
  ['is no longer the one that counts', 'waiting', '76543210', false],
])(
  'whoever has left a battle for the rooms sees how it ended, when it %s',
  async (_, state, match, isTaken) => {
    const last = '01234567-89ab-cdef-0123-456789abcdef';
    vi.stubGlobal('localStorage', { getItem: () => last });
    // The key is a room id with `:5` behind it and is compared by its beginning. With `76543210`
    // in front it belongs to another room, so nothing is owed to the player although the
    // remembered room is at rest.
    const currentMatch = { key: `${match}${last.slice(8)}:5` };
    vi.stubGlobal('OrvaneRiVoPersonal', { getAccount: () => ({ currentMatch }) });
    const onBattle = vi.fn();
    const { lobby, answers } = testLobby({ onBattle });
    // Meanwhile the lobby has put him back into his own room.
    answers.set('GET /rooms', () => annsLobby(undefined, { rooms: [room(last, { state })] }));
    await refreshRooms(lobby);
    expect(onBattle.mock.calls).toEqual(isTaken ? [[last]] : []);
    vi.unstubAllGlobals();
  },
);

test('whoever watches a room waits for its battle, is taken to each one once, and no longer reads that he waits', async () => {
  const onObserve = vi.fn();
  const { lobby, answers } = testLobby({ onObserve });
  const notice = vi.spyOn(lobby.display, 'notice');
  // The last value is the total of calls so far. The second `playing` adds none, because
  // `observedRoom` already holds the room; `waiting` empties it, and so the fifth round raises the
  // total to 2.
  for (const [state, words, battles] of [
    ['waiting', '等待房主开战', 0],
    ['playing', '', 1],
    ['playing', '', 1],
    ['waiting', '等待房主开战', 1],
    ['playing', '', 2],
  ] as const) {
    answers.set('GET /rooms', () =>
      annsLobby(undefined, { observation: 'ben', rooms: [room('ben', { state })] }),
    );
    await refreshRooms(lobby);
    expect([notice.mock.lastCall, onObserve.mock.calls.length]).toEqual([[words], battles]);
  }
});

test('a drill that has ended or made room for another one is closed on the page', async () => {
  const onCloseDrill = vi.fn();
  const { lobby, answers } = testLobby({ onCloseDrill });
  // The first 1 has nothing before it and the second is the same drill, so neither closes
  // anything. 2 closes 1, and null, which also turns `localMode` off, closes 2.
  for (const localSeed of [1, 1, 2, null]) {
    const drill = { state: 'drill', localMode: localSeed !== null, localSeed };
    answers.set('GET /rooms', () => annsLobby(room('ann', drill, { 0: 'ann' })));
    await refreshRooms(lobby);
  }
  expect(onCloseDrill.mock.calls).toEqual([[{ room: 'ann', seed: 1 }], [{ room: 'ann', seed: 2 }]]);
});

test('a lost home room is brought back by a new session, not more than once in a while', async () => {
  const { lobby, answers, asked, pass } = testLobby();
  answers.set('POST /session', () => annsLobby());
  answers.set('GET /rooms', () => ({ ...twoRooms(), homeRoom: null }));
  expect(await refreshRooms(lobby)).toBe(true);
  // The first repair has set `repairAfter`, so this page is shown as it came, without a home room.
  expect(await refreshRooms(lobby)).toBe(false);
  expect(lobby.worldConnection).toBe('missing');
  // The pause lasts 8000 ms as long as `reconnectUntil` isn't set. It is over at exactly that
  // moment, since only an earlier time holds a repair back.
  await pass(8000);
  expect(await refreshRooms(lobby)).toBe(true);
  expect(asked.filter((route) => route === 'POST /session')).toHaveLength(2);
});

test('the player’s own battle begins with what he has chosen, after the last one is closed', async () => {
  const onStart = vi.fn();
  const { lobby, answers, asked } = testLobby({ onStart });
  const home = (fields: object) => annsLobby(room('ann', fields, { 0: 'ann' }));
  const drill = { state: 'drill', localMode: true, localSeed: 5 };
  answers.set('POST /session', () => home(drill));
  answers.set('GET /rooms', () => home(drill));
  // Closing also changes what later questions are told, so the room is no longer in a drill when
  // it is read again.
  answers.set('POST /rooms/ann/close-drill', () => {
    answers.set('GET /rooms', () => home({}));
    return home({});
  });
  const settings = vi.fn();
  answers.set('POST /rooms/ann/settings', settings);
  answers.set('PUT /profile', () => ({}));
  answers.set('POST /rooms/ann/start', () => ({ ...home(drill), local: true, room: 'ann', seed: 7 }));
  await startHome(lobby, { name: 'Ann', persona: '疯子', mapId: 'snow', mode: 'x' });
  // The whole argument is compared: `name` and `mode` must not reach the settings of the room.
  expect(settings).toHaveBeenCalledWith({ revision: 1, settings: { persona: '疯了', mapId: 'snow' } });
  expect(onStart).toHaveBeenCalledWith(expect.objectContaining({ seed: 7 }));
  // How often the lobby reads or opens a session is left open here; only the order of the changes
  // is fixed.
  const changes = asked.filter((route) => !route.startsWith('GET') && route !== 'POST /session');
  expect(changes).toEqual([
    'POST /rooms/ann/close-drill',
    'PUT /profile',
    'POST /rooms/ann/settings',
    'POST /rooms/ann/start',
  ]);
});

test('choices also reach a room that another page has changed meanwhile', async () => {
  const { lobby, answers } = testLobby();
  const home = (revision: number) => () => annsLobby(room('ann', { revision }, { 0: 'ann' }));
  answers.set('POST /session', home(1));
  answers.set('GET /rooms', home(2));
  const accepted = vi.fn();
  answers.set('POST /rooms/ann/settings', (data) => {
    // An attempt with the outdated revision 1 may happen, but only one with 2 is accepted.
    // `refused` merely builds the function that throws, hence the call behind it.
    if ((data as { revision: number }).revision !== 2) refused('房间设置已变化，请重试', 409)();
    accepted(data);
  });
  expect(await applyDeployment(lobby, { mapId: 'snow' })).toBe(true);
  expect(accepted).toHaveBeenCalledExactlyOnceWith({
    revision: 2,
    settings: expect.objectContaining({ mapId: 'snow' }),
  });
});

// `unavailable` is true where no home room can be had, and false where the room is there but taken
// by a battle.
test.each([
  ['the service is away', refused('', 503), true],
  ['the room is missing', () => ({ ...annsLobby(), homeRoom: null }), true],
  ['others fight there', () => annsLobby(room('ann', { state: 'playing' }, { 0: 'ann' })), false],
])('no battle begins at home when %s', async (_, answer, unavailable) => {
  const { lobby, answers } = testLobby();
  // Both routes get the same answer, so a renewed session can't bring the missing room back.
  answers.set('POST /session', answer);
  answers.set('GET /rooms', answer);
  await expect(startHome(lobby, {})).rejects.toMatchObject({ unavailable });
});
