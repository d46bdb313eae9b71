/*
 * Feeds records with unfit fields through the readers and on into the markup that players see, and
 * checks the finished text. Rooms go both ways, as rooms of the service and as public cards, since
 * each way has its own reader. Further tests cover relations, chat messages, the cells of a space
 * and the description of a checked player.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { messageMarkup } from '../chat/chatMarkup';
import { directRoomMarkup } from '../direct/directCard';
import { describePeer } from '../pairing/confirmedPeer';
import { publicCards } from '../pairing/worldAdverts';
import { countryOptions } from '../rooms/countryBar';
import { friendRequests } from '../rooms/relations';
import { roomMarkup } from '../rooms/roomCard';
import { spaceMarkup } from '../space/spaceDialog';
import { cleanSpace } from '../space/spaceRules';
import { HOSTILE_ROOMS } from '../testing/hostileRecords';
import { testLobby } from '../testing/testLobby';
import { readState } from './readState';

beforeEach(() => {
  vi.stubGlobal('orvRoomMode', 'world');
});

/**
 * The ordinary neighbour: it has to survive beside each bad record, or one stranger could empty
 * the whole list.
 */
const good = { id: 'good', code: 'AA', name: 'Ben', host: 'ben', state: 'waiting' };

test.each(HOSTILE_ROOMS)('a room with %s is shown as text, and hides no other one', (_, fields) => {
  const { lobby } = testLobby();
  const bad = { id: 'bad', code: 'BB', ...fields };
  // Of four entries two remain: null and the one whose id is an object drop out, while the bad
  // room stays because its id is readable.
  const state = readState({ player: 'ann', rooms: [bad, null, { id: {} }, good] });
  lobby.state = state;
  const cards = publicCards([bad, null, { id: 'x' }, good]);
  expect([state.rooms, cards].map((rooms) => rooms.length)).toEqual([2, 2]);
  const painted = [
    ...state.rooms.map((room) => roomMarkup(lobby, room)),
    ...cards.map((card) => directRoomMarkup(lobby, card)),
    countryOptions(state.rooms, 'all'),
  ].map(({ text }) => text);
  for (const text of painted) {
    // The pattern looks for an unescaped tag, overlong words, runs of empty lines and characters
    // that break lines or turn the reading direction.
    expect(text).not.toMatch(/<img src=x|gigabyte|\n\n\n|[\u2028\u202e\u2066]|UklG/);
    expect(text.length).toBeLessThan(60_000);
  }
  // Reading once more what was read changes nothing: a renewed session may take the place of an answer.
  expect(readState(state)).toEqual(state);
});

// The values try both places where text can end up: `"><b>` would close an attribute in double
// quotes, and the image tag would stand between elements.
test('whatever else strangers write is text too', () => {
  const name = '<img src=x onerror=alert(1)>';
  const relation = { player: '"><b>', target: 'ann', friend_state: 'pending', following: false, name };
  const space = cleanSpace({
    name,
    inventory: [{ id: '"><b>', name }],
    layout: { cells: [{ id: '"><b>' }] },
  });
  const texts = [
    friendRequests(readState({ player: 'ann', social: [relation] })),
    messageMarkup({ id: '"><b>', room: '"><b>', name, text: name, created_at: Number.NaN }, true),
    spaceMarkup(space),
  ].map(({ text }) => text);
  for (const text of texts) expect(text).not.toMatch(/<img|"><b>/);
});

test.each([
  [
    { x: Number.POSITIVE_INFINITY, y: Number.NaN, width: 1e300, height: -1 },
    { x: -3, y: 1, width: 100, height: 0 },
  ],
  [
    { color: 'red', interior: 'url(//x)', portal: '//x', item: 5 },
    { color: '#91aaa6', portal: null, item: null },
  ],
  [{ wall: 1e9 }, { wall: 1 }],
])('a cell with %j stands in the room as %j', (fields, cell) => {
  // The given cell comes first and is the one compared. After it come a second cell with the same
  // id, a number in place of a cell, and 200 more, which together exceed the 96 that may remain.
  const cells = [
    { id: 'a', ...fields },
    { id: 'a' },
    5,
    ...Array.from({ length: 200 }, (_, id) => ({ id: `${id}` })),
  ];
  const { layout } = cleanSpace({ layout: { walls: 2, cells } });
  expect(layout.cells[0]).toMatchObject(cell);
  expect(layout.cells.length).toBeLessThanOrEqual(96);
});

test('of a checked player the rank and what he wears are named', () => {
  // `constructor` is a name that every plain object inherits, so a careless lookup would find
  // something; the expected text passes over it and names just the two real pieces.
  const equipped = { rank: { top: 'rank-top-0', left: 'constructor' }, medal: { back: 'medal-back-2' } };
  const peer = { name: 'Ben', rank: 3, battles: 12, wins: 5, warning: true, equipped };
  expect(describePeer(peer)).toBe(
    '平台已核对 · ⚠ 逃离率较高 · Ben · 下士 · 12 局 5 胜 · 上 · 三棱冠、后 · 珐琅罗盘',
  );
});
