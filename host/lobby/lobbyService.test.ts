/*
 * Plays the lobby through its routes, as pages would, with real lobby services and a mocked world
 * server. Each test starts with fresh tables, a fresh lobby and a clock at 0 that moves when the
 * test assigns `time`. Battles exist as room ids in `fought`, and lines to them as times in
 * `lines`; the mock answers the lobby from these two. `ask` turns refusals into a `status`, so
 * tests compare successes and refusals in the same way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openTables } from '../keptTables';
import { findRoute, Refusal, type Route } from '../route';
import type { WorldServer } from '../world/worldServer';
import { type Lobby, openLobby } from './lobby';
import { lobbyRoutes } from './lobbyRoutes';

/**
 * A cast, not a checked shape: a refused request gives just `status`, so `own` or `rooms` may be
 * undefined despite their types.
 */
type Answer = Record<string, unknown> & {
  rooms: Room[];
  own: { room: string; slot: number };
  homeRoom: Room;
  ownRoom: Room;
};
type Room = {
  id: string;
  state: string;
  revision: number;
  seats: ({ player: string; online: boolean } | null)[];
};

/**
 * In ms, and read by the lobby through the function given to `openLobby`.
 */
let time: number;
/**
 * Ids of rooms in battle. `world.start` adds to it; tests add or clear by hand to begin or end a
 * battle without the lobby's doing.
 */
let fought: Set<string>;
/** When players had a line to a battle for the last time; infinite while they have one. */
let lines: Map<string, number>;
let world: WorldServer;
let lobby: Lobby;
let routes: ReadonlyMap<string, Route>;

beforeEach(() => {
  time = 0;
  fought = new Set();
  lines = new Map();
  world = {
    isFought: (room: string) => fought.has(room),
    // With an infinite entry the difference is minus infinity, cut to 0: he is there. With no
    // entry it is infinite: he never was. With an entry of 300000 and a clock at 410000 it is
    // 110000.
    absence: (_room: string, player: string) =>
      Math.max(0, time - (lines.get(player) ?? Number.NEGATIVE_INFINITY)),
    start: vi.fn(({ id }: { id: string }) => void fought.add(id)),
    ticket: vi.fn((room: string, player: string, spectator = false) => ({ room, token: player, spectator })),
    endDeserted: vi.fn(),
    rematch: vi.fn(() => ({ pending: true })),
    changeSeats: vi.fn(),
    close: vi.fn(),
  } as unknown as WorldServer;
  lobby = openLobby(world, () => time);
  routes = new Map(lobbyRoutes(openTables(), lobby));
});

/** The answer, or the status of the refusal. */
async function ask(id: string, path: string, data?: object, method = data ? 'POST' : 'GET'): Promise<Answer> {
  // Routes are found by the path alone, so the query has to be split off first.
  const { pathname: address, searchParams: query } = new URL(`/api/lobby${path}`, 'http://localhost');
  const body = Buffer.from(JSON.stringify(data ?? null));
  const player = { id, account: null, accounts: [] };
  try {
    const answer = await findRoute(routes, address)?.answer({ method, address, query, player, body });
    return (answer && 'json' in answer ? answer.json : {}) as Answer;
  } catch (error) {
    // Other errors are thrown on, so that a crash fails the test instead of looking like a
    // refusal.
    if (error instanceof Refusal) return { status: error.status } as unknown as Answer;
    throw error;
  }
}

/**
 * Some tests call this without using the result, just to have the player come to the lobby.
 */
const homeOf = async (player: string) => (await ask(player, '/rooms')).homeRoom;
const join = (player: string, room: Room, slot: number) => ask(player, `/rooms/${room.id}/join`, { slot });

test('a player finds the room of another, sits down there, and both fight on the world server', async () => {
  const home = await homeOf('ann');
  const view = await ask('ben', '/session', {});
  expect(view).toMatchObject({ player: 'ben', own: { slot: 0 }, canStart: true });
  expect(view.rooms).toContainEqual(expect.objectContaining({ id: home.id, state: 'waiting' }));

  // Slot 3 is on the other side: the seats handed to `world.start` below show it as team 1.
  expect((await join('ben', home, 3)).own).toEqual({ room: home.id, slot: 3 });
  // Ben sits in the room, but starting goes through `ownRoom`, which refuses whoever is not its
  // host.
  expect(await ask('ben', `/rooms/${home.id}/start`, {})).toMatchObject({ status: 403 });
  expect(await ask('ann', `/rooms/${home.id}/start`, {})).toMatchObject({
    room: home.id,
    token: 'ann',
    ownRoom: { state: 'playing' },
  });
  expect(world.start).toHaveBeenCalledWith(
    expect.objectContaining({
      seats: [
        expect.objectContaining({ player: 'ann', team: 0 }),
        expect.objectContaining({ player: 'ben', team: 1 }),
      ],
    }),
  );
  expect(await ask('ben', `/rooms/${home.id}/battle`, {})).toMatchObject({ token: 'ben' });
  // Ends the battle while both still sit in the room.
  fought.clear();
  expect(await ask('ben', `/rooms/${home.id}/rematch`, {})).toMatchObject({ pending: true });
  // His place is taken by somebody else.
  await ask('ben', '/home', {});
  // Eve was not in the first battle. Finding her in the next call shows that `fightAgain` reads
  // the seats anew.
  await join('eve', home, 4);
  await ask('ann', `/rooms/${home.id}/rematch`, {});
  const seats = ['ann', 'eve'].map((player) => expect.objectContaining({ player }));
  expect(world.rematch).toHaveBeenLastCalledWith(home.id, 'ann', seats);
});

test('alone the battle is a drill on the player’s page, the same until it is closed', async () => {
  const { id } = await homeOf('ann');
  // One taken seat makes `startRoom` choose a drill, which it answers itself without calling the
  // world server.
  const drill = await ask('ann', `/rooms/${id}/start`, {});
  expect(drill).toMatchObject({
    local: true,
    room: id,
    team: 0,
    ownRoom: { state: 'drill', localMode: true },
  });
  // The same seed must give the same faction: for a player set to random, `drillAccess` picks it
  // by the remainder of the seed.
  expect(await ask('ann', `/rooms/${id}/battle`, {})).toMatchObject({
    seed: drill.seed,
    faction: drill.faction,
  });
  expect(await join('ben', drill.homeRoom, 3)).toMatchObject({ status: 409 });
  const close = (data: object) => ask('ann', `/rooms/${id}/close-drill`, data);
  // Drill seeds are drawn from 1 upwards, so 0 matches none and the drill stays open. Without a
  // seed, as next, whichever drill is running is closed.
  expect(await close({ seed: 0 })).toMatchObject({ ownRoom: { state: 'drill' } });
  expect(await close({})).toMatchObject({ ownRoom: { state: 'waiting' } });
  expect(world.start).not.toHaveBeenCalled();
});

test.each([
  ['that is taken', 0],
  ['that is locked', 5],
  ['that does not exist', 6],
  ['by a name', 'constructor'],
])('nobody takes a seat %s', async (_, slot) => {
  const home = await homeOf('ann');
  // Locks slot 5 for the second case; the other cases fail for reasons of their own.
  await ask('ann', `/rooms/${home.id}/locks`, { revision: home.revision, locked: false, lockedSlots: [5] });
  const own = (await ask('ben', '/rooms')).own;
  expect(await ask('ben', `/rooms/${home.id}/join`, { slot })).toHaveProperty('status');
  // A refused join must not cost Ben the seat he had.
  expect((await ask('ben', '/rooms')).own).toEqual(own);
});

test('a host finds a seat at home, however many guests he has', async () => {
  const [home, other] = [await homeOf('ann'), await homeOf('ben')];
  // The host sits elsewhere, so his own first seat looks empty to guests.
  await join('ann', other, 3);
  // Six guests try for the six seats, one each.
  const seats = await Promise.all([0, 1, 2, 3, 4, 5].map((slot) => join(`guest-${slot}`, home, slot)));
  // The guest who was refused has no `own`, hence the optional access. Five get in, and the seat
  // left over is the one Ann finds on coming home.
  expect(seats.filter(({ own }) => own?.room === home.id)).toHaveLength(5);
  expect((await ask('ann', '/home', {})).own).toEqual({ room: home.id, slot: 5 });
});

test('friends who go to each other at once meet in one room', async () => {
  const [anns, bens] = [await homeOf('ann'), await homeOf('ben')];
  await join('ben', anns, 3);
  // Ben has already gone to Ann's room, so her move to his is refused; otherwise they would swap
  // rooms and miss each other.
  expect(await join('ann', bens, 3)).toMatchObject({ status: 409 });
  expect((await ask('ann', '/rooms')).own.room).toBe(anns.id);
});

test('settings are the host’s, and only whoever knows the latest changes them', async () => {
  const { id, revision } = await homeOf('ann');
  // Sends the same revision each time, as a page would that has not loaded the room again.
  const change = (player: string, settings: object) =>
    ask(player, `/rooms/${id}/settings`, { revision, settings });
  expect(await change('ben', { artillery: 12 })).toMatchObject({ status: 403 });
  // A refused change leaves the revision as it was, or the next one would not pass.
  expect(await change('ann', { artillery: 1e9 })).toMatchObject({ status: 400 });
  expect(await change('ann', { artillery: 12 })).toMatchObject({ homeRoom: { settings: { artillery: 12 } } });
  // The accepted change has made the revision outdated, so an otherwise valid value is refused.
  expect(await change('ann', { artillery: 18 })).toMatchObject({ status: 409 });
});

test('whoever is silent or among devices nearby counts as away, and after two minutes of silence his seat is free', async () => {
  const home = await homeOf('ann');
  await join('ben', home, 3);
  // Asked as Ann, so that looking at the seat does not count as a sign of life from Ben.
  const seat = async () => (await homeOf('ann')).seats[3];
  lobby.hall.lookNearby('ben');
  expect(await seat()).toMatchObject({ player: 'ben', online: false });
  // The look at nearby devices has worn off, and 4 s of silence are too few to count as away.
  time = 4000;
  expect(await seat()).toMatchObject({ player: 'ben', online: true });
  // Half a minute of silence shows him as away but leaves him the seat; past 120 s, at 130 s, it
  // is empty.
  time = 30_000;
  expect(await seat()).toMatchObject({ player: 'ben', online: false });
  time = 130_000;
  expect(await seat()).toBeNull();
  expect((await ask('ben', '/rooms')).own.room).not.toBe(home.id);
});

test('many who come only once make room for each other, and for nobody who came again', async () => {
  const [home, first] = [await homeOf('ann'), await homeOf('stranger')];
  // Ann's second visit is what sets her apart from the stranger, who came once.
  await homeOf('ann');
  for (let i = 0; i < 200; i++) await homeOf(`stranger-${i}`);
  // The stranger's room has made way for later ones, while Ann's, which is older, can still be
  // joined.
  expect(await join('ben', first, 3)).toMatchObject({ status: 404 });
  expect((await join('ben', home, 3)).rooms.length).toBeLessThan(60);
});

test('whoever does not come to his seat in a battle gives it up, and a host gets it back when he comes', async () => {
  const home = await homeOf('ann');
  await join('ben', home, 3);
  await join('eve', home, 1);
  await ask('ann', `/rooms/${home.id}/start`, {});
  // The callback that `startRoom` gave to the world server. The test calls it as the server would
  // for a player who has not come.
  const { missed } = vi.mocked(world.start).mock.lastCall?.[0] ?? {};
  // The seats in the latest `changeSeats` call, which tell the server who may fight.
  const fighting = () => vi.mocked(world.changeSeats).mock.lastCall?.[1].map(({ player }) => player);
  missed?.('ben');
  // Ben is sent home, so he loses his place in the battle and his seat in the room.
  expect(fighting()).toEqual(['ann', 'eve']);
  expect((await ask('ben', '/rooms')).own.room).not.toBe(home.id);
  // Ann is the host: she is left out of the battle but keeps her seat, which is why she can return
  // below.
  missed?.('ann');
  expect(fighting()).toEqual(['eve']);
  // `enterBattle` tells the battle its seats once more, now with the host among them, before it
  // gives her the ticket.
  expect(await ask('ann', `/rooms/${home.id}/battle`, {})).toMatchObject({ token: 'ann' });
  expect(fighting()).toEqual(['ann', 'eve']);
});

test('whoever fights or sees the result is here without a word, and his seat is his for two minutes more', async () => {
  const home = await homeOf('ann');
  await join('ben', home, 3);
  fought.add(home.id);
  // An open line to the battle stands in for requests, which Ben does not send in this test.
  lines.set('ben', Number.POSITIVE_INFINITY);
  const seat = async () => (await homeOf('ann')).seats[3];
  time = 300_000;
  expect(await seat()).toMatchObject({ player: 'ben', online: true });
  // The battle is over, but his line is still open, as when he looks at the result.
  fought.clear();
  expect(await seat()).toMatchObject({ player: 'ben', online: true });
  // His line ends now. The two minutes run from here, not from his last request: 110 s later he is
  // away but seated, 130 s later the seat is empty.
  lines.set('ben', time);
  time += 110_000;
  expect(await seat()).toMatchObject({ player: 'ben', online: false });
  time += 20_000;
  expect(await seat()).toBeNull();
});

test('whoever leaves a battle keeps his seat as long as it is fought', async () => {
  const home = await homeOf('ann');
  await join('ben', home, 3);
  fought.add(home.id);
  // Ben has no entry in `lines` and has been silent for five minutes, which outside a battle would
  // have freed his seat.
  time = 300_000;
  expect((await homeOf('ann')).seats[3]).toMatchObject({ player: 'ben', online: false });
});

test('to a battle that others have left nobody comes back who has closed his page two minutes ago', async () => {
  const home = await homeOf('ann');
  await join('ben', home, 3);
  fought.add(home.id);
  // His last line ends at the moment he closes the page, so both count from 60 s.
  lines.set('ben', 60_000);
  // The real decision stays with the lobby: the mock just asks the given `isGone` about Ben and
  // ends the battle if it says yes.
  vi.mocked(world.endDeserted).mockImplementation((isGone) => {
    if (isGone('ben')) fought.delete(home.id);
  });
  // Sets the clock, then asks for the state of Ann's room as the given player.
  const seen = async (player: string, at: number) => {
    time = at;
    return (await ask(player, '/rooms')).rooms.find(({ id }) => id === home.id)?.state;
  };
  const leave = (at: number, closed: boolean) => {
    time = at;
    return ask('ben', '/presence', { away: true, closed });
  };
  await leave(60_000, true);
  // 110 s after closing he still counts as coming back.
  expect(await seen('ann', 170_000)).toBe('playing');
  // Ben's own request at 175 s shows that he is back, before the two minutes are over.
  expect(await seen('ben', 175_000)).toBe('playing');
  // He only looks elsewhere.
  await leave(180_000, false);
  // Seven minutes later he is still not gone, since his page was left open.
  expect(await seen('ann', 600_000)).toBe('playing');
  await leave(610_000, true);
  // As long as nobody has needed the room, he finds his battle there.
  expect(await seen('ben', 800_000)).toBe('playing');
  await leave(810_000, true);
  // Here Ann asks 125 s after he closed the page, and the battle ends. Above, Ben himself was the
  // first to ask after 190 s and still found it.
  expect(await seen('ann', 935_000)).toBe('waiting');
});

test('a running battle takes one newcomer at a time', async () => {
  const home = await homeOf('ann');
  fought.add(home.id);
  expect((await join('ben', home, 3)).own).toMatchObject({ slot: 3 });
  await ask('ben', '/home', {});
  // No time has passed since he was let in, so even the same player has to wait.
  expect(await join('ben', home, 3)).toMatchObject({ status: 409 });
  // Three seconds are enough for the next newcomer.
  time = 3000;
  expect((await join('ben', home, 3)).own).toMatchObject({ slot: 3 });
});

test('what is written in a room is read there only, each line once', async () => {
  const home = await homeOf('ann');
  const write = (player: string, text: string) => ask(player, '/chat', { room: home.id, text });
  const read = (player: string, after = 0) => ask(player, `/chat?room=${home.id}&after=${after}`);
  expect(await write('ben', 'hello')).toMatchObject({ status: 403 });
  await join('ben', home, 1);
  await write('ben', 'one');
  await write('ann', 'two');
  // Reading from outside gives an empty list and not a refusal, unlike writing.
  expect(await read('eve')).toEqual({ messages: [] });
  expect(await read('ann', 1)).toMatchObject({ messages: [{ id: 2, text: 'two' }] });
});

test('an invitation carries one answer from one guest to its host', async () => {
  const pair = (player: string, action: string, fields = {}) => ask(player, '/pair', { action, ...fields });
  const { code } = await pair('ann', 'open', { offer: 'offer', listed: true, roster: 5 });
  expect(code).toMatch(/^[0-9A-F]{14}$/);
  // A host does not find his own invitation in the list, though it is listed for Ben.
  expect(await pair('ann', 'list')).toEqual({ rooms: [] });
  expect(await pair('ben', 'list')).toMatchObject({ rooms: [{ code, roster: 5 }] });
  // Polling is for the host; for others the code is treated as unknown.
  expect(await pair('ben', 'poll', { code })).toMatchObject({ status: 404 });
  expect(await pair('ben', 'join', { code })).toMatchObject({ offer: 'offer', approved: { battles: 0 } });
  // Ben has fetched the offer but not answered, so there is nothing to report yet.
  expect(await pair('ann', 'poll', { code })).toEqual({});
  await pair('ben', 'answer', { code, answer: 'answer' });
  // The first answer closes the invitation to further ones, and Eve's must not replace it.
  expect(await pair('eve', 'answer', { code, answer: 'other' })).toMatchObject({ status: 404 });
  expect(await pair('ann', 'poll', { code })).toMatchObject({ answer: 'answer', approved: { rank: 0 } });
  // One second past the 60 s for which an invitation is valid.
  time = 61_000;
  expect(await pair('ann', 'poll', { code })).toMatchObject({ status: 404 });
  // Far below the route's limit of 256 KiB, so the refusal is about the size of the summary
  // itself.
  const long = 'x'.repeat(33_000);
  expect(await pair('ann', 'open', { offer: 'offer', roster: long })).toMatchObject({ status: 413 });
});

test('a trophy room is open to all, and arranged by its owner alone', async () => {
  await homeOf('ann');
  const space = await ask('ben', '/spaces/ann');
  expect(space).toMatchObject({ editable: false, layout: { walls: 3 } });
  const save = (player: string, layout: object) =>
    ask(player, '/spaces/ann', { revision: space.revision, layout }, 'PUT');
  expect(await save('ben', { cells: [] })).toMatchObject({ status: 403 });
  // A position that is no number, a color that is none, an id used twice, and an entry that is no
  // object.
  const cells = [{ id: 'a', x: 'left', color: 'url(x)' }, { id: 'a' }, 5];
  // Faulty values are replaced or dropped, and the save still succeeds: the walls stay at 3, and
  // one of three cells remains.
  expect(await save('ann', { walls: 1e9, cells })).toMatchObject({
    editable: true,
    layout: { walls: 3, cells: [{ id: 'a', x: -3, color: '#91aaa6' }] },
  });
  // Carries the revision from before the last save, so it would overwrite a layout its sender has
  // not seen.
  expect(await save('ann', { cells: [] })).toMatchObject({ status: 409 });
});

test('two who ask each other are friends', async () => {
  await homeOf('ann');
  await homeOf('ben');
  const tell = (player: string, target: string, action: string) => ask(player, '/social', { target, action });
  // One request alone does not yet make Ann see Ben's room among those she follows.
  expect(await tell('ann', 'ben', 'request')).toMatchObject({
    social: [{ player: 'ann', target: 'ben', friend_state: 'pending' }],
    followedRooms: [],
  });
  const { social, followedRooms } = await tell('ben', 'ann', 'request');
  // Friendship is kept as two records, one for each direction, and both concern Ben.
  expect(social).toHaveLength(2);
  expect(followedRooms).toHaveLength(1);
  // Removal by one side clears both directions, so nothing is left to show.
  expect(await tell('ann', 'ben', 'remove')).toMatchObject({ social: [] });
});
