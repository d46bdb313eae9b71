/*
 * Answers the lobby's calls about rooms, the way home and relations between players. A room's
 * address holds a room id and the name of a wish, and that name picks a handler from one of two
 * tables. What a question returns is the whole reply, while what a change returns is laid over a
 * fresh view of the lobby. Refusals travel as thrown `Refusal`s, and edits of locks and settings
 * are guarded by the room's revision.
 */
import { normalizeSettings } from '../../src/direct/roomSettings';
import { type Fields, fieldsOf, listOf } from '../../src/rules/outsideRecord';
import { isSlot, SEATS } from '../../src/rules/roomSeats';
import { type Call, jsonOf, Refusal, type Route } from '../route';
import { findRoom, type Hall, type Resident, type Room } from './hall';
import { type Lobby, viewOf } from './lobby';
import { closeDrill, enterBattle, fightAgain, ownRoom, startRoom, watchBattle } from './roomBattles';
import { goHome, takeSeat, watch } from './seats';

type Wish = (lobby: Lobby, player: Resident, room: string, given: Fields) => unknown;

export const ROOMS = '/api/lobby/rooms/';

/** These are answered with how the lobby looks then, and with what they bring besides. */
const CHANGES = new Map<string, Wish>([
  ['join', ({ hall, world }, player, room, { slot }) => takeSeat(hall, world, player, room, slot)],
  ['observe', ({ hall, world }, player, room) => watch(hall, world, player, room)],
  ['start', ({ hall, world }, player, room) => startRoom(hall, world, player, room)],
  ['close-drill', ({ hall }, player, room, { seed }) => closeDrill(hall, player, room, seed)],
  ['locks', ({ hall }, player, room, given) => lock(ownRoom(hall, player, room), given)],
  ['settings', ({ hall }, player, room, given) => changeSettings(hall, ownRoom(hall, player, room), given)],
]);

/**
 * Looked up before `CHANGES` and for GET as well as POST, so a name in both tables would never
 * reach the change. With GET the given fields are empty.
 */
const QUESTIONS = new Map<string, Wish>([
  ['battle', ({ hall, world }, player, room) => enterBattle(hall, world, player, room)],
  ['spectate', ({ hall, world }, player, room) => watchBattle(hall, world, player, room)],
  ['rematch', ({ hall, world }, player, room) => fightAgain(hall, world, player, room)],
  ['ping', ({ hall }, _, room) => ({ kind: hall.isFought(findRoom(hall, room)) ? 'worker' : 'lobby' })],
  // Nobody here has to be asked before he is joined.
  ['vote', () => ({})],
]);

/** The rooms as a list, and everything that players do in one of them. */
export function createRoomsRoute(lobby: Lobby): Route {
  const { hall } = lobby;
  return {
    methods: ['GET', 'POST'],
    limit: 64 * 1024,
    answer(call: Call) {
      const player = hall.welcome(call.player.id);
      // `/api/lobby/rooms/r1/join` gives room `r1` and name `join`; further parts are dropped. The
      // bare prefix gives an empty room, which asks for the list.
      const [room, name = ''] = call.address.slice(ROOMS.length).split('/');
      if (room === '') return { json: viewOf(lobby, player) };
      const given = call.method === 'POST' ? fieldsOf(jsonOf(call)) : {};
      const question = QUESTIONS.get(name);
      if (question) return { json: question(lobby, player, room, given) };
      // A change asked for with GET is not looked up at all and ends as a 404.
      const change = call.method === 'POST' ? CHANGES.get(name) : undefined;
      if (!change) throw new Refusal(404);
      const answer = change(lobby, player, room, given);
      // The view is built after the change, so it already shows it. Fields of the answer win over
      // fields of the view with the same name.
      return { json: { ...viewOf(lobby, player), ...fieldsOf(answer) } };
    },
  };
}

/** Back to the player's own room. */
export function createHomeRoute(lobby: Lobby): Route {
  const { hall, world } = lobby;
  return {
    methods: ['POST'],
    limit: 1024,
    answer(call) {
      const player = hall.welcome(call.player.id);
      goHome(hall, world, player);
      return { json: viewOf(lobby, player) };
    },
  };
}

export function createSocialRoute(lobby: Lobby): Route {
  const { hall, relations } = lobby;
  return {
    methods: ['POST'],
    limit: 1024,
    answer(call) {
      const player = hall.welcome(call.player.id);
      const { target, action } = fieldsOf(jsonOf(call));
      if (typeof target !== 'string' || !hall.residents.has(target)) throw new Refusal(404, '找不到这位玩家');
      relations.change(player.id, target, action);
      return { json: viewOf(lobby, player) };
    },
  };
}

/**
 * Replaces both kinds of lock at once: anything but `true` unlocks the room, and slots missing
 * from the new list become free. Entries that are no slots are dropped before the list is cut.
 */
function lock(room: Room, { revision, locked, lockedSlots }: Fields): void {
  isLatest(room, revision);
  room.locked = locked === true;
  room.lockedSlots = listOf(lockedSlots).filter(isSlot).slice(0, SEATS);
  room.revision += 1;
}

function changeSettings(hall: Hall, room: Room, { revision, settings }: Fields): void {
  isLatest(room, revision);
  if (hall.isFought(room)) throw new Refusal(409, '联机作战正在进行，请先返回战局');
  try {
    // Assigned only once the settings have passed, so a refusal leaves both the old settings and
    // the revision as they were.
    room.settings = normalizeSettings(settings);
  } catch {
    throw new Refusal(400, '房间设置无效');
  }
  room.revision += 1;
}

/**
 * Must run before anything is written. If two pages hold revision 4, the first edit makes it 5 and
 * the second gets a 409 instead of overwriting it. A missing revision or the text "4" is refused
 * too.
 */
function isLatest(room: Room, revision: unknown): void {
  if (revision !== room.revision) throw new Refusal(409, '房间设置已变化，请重试');
}
