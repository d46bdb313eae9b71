/*
 * Runs `listPlayers` against a test lobby whose pairing service is a small stub, and checks which
 * requests go out and in which order. The stub writes each request into `told` as action plus
 * offer or code. The tests change the module's variables between turns to play a new invitation, a
 * new guest or a hidden page. `readCode` is checked apart from this.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { DirectProvider } from '../../page/handles/lobbyHandles';
import { setDirect } from '../direct/roomSources';
import { type TestLobby, testLobby } from '../testing/testLobby';
import { readCode } from './codeDialog';
import { listPlayers } from './worldAdverts';

const acceptCode = vi.fn(async () => {});
let offer: string;
let roster: object[];
let world: TestLobby;
/** What the service was told, and what it says of an answer. */
let told: string[];
let reply: object;

beforeEach(() => {
  vi.stubGlobal('orvRoomMode', 'world');
  // Set before the provider is built, because `ownRoom` takes hold of this very roster array.
  [offer, roster, told, reply] = ['first', [{ player: 'ann', slot: 0 }], [], {}];
  const ownRoom = { id: 'own', hostSide: true, roster };
  const provider = {
    setVisible() {},
    setDiscovery() {},
    getState: () => ({ enabled: true, busy: false, message: '', rooms: [], ownRoom }),
    subscribe: () => () => {},
    // Read anew at each call, so assigning `offer` is enough to renew the invitation.
    invitation: () => offer,
    acceptCode,
  } as unknown as DirectProvider;
  world = testLobby();
  world.answers.set('POST /pair', (data) => {
    const { action, offer: text = '', code = '' } = data as Record<string, string>;
    told.push(`${action} ${text}${code}`.trim());
    if (action === 'open') return { code: `code of ${text}` };
    // The roster of the listed room is a number on purpose: the card must still come out, with 0
    // members.
    return action === 'poll' ? reply : { rooms: [{ code: 'X', name: 'Ben', roster: 5 }] };
  });
  setDirect(world.lobby, provider);
  world.lobby.directSelected = true;
});

const turn = async () => {
  told = [];
  await listPlayers(world.lobby);
  return told;
};

test('the player’s device is offered to everybody for as long as its invitation holds', async () => {
  expect(await turn()).toEqual(['open first', 'poll code of first', 'list']);
  expect(world.lobby.publicRooms).toMatchObject([{ id: 'world-X', name: 'Ben', members: 0 }]);
  // The advert still stands, so it is only polled.
  expect(await turn()).toEqual(['poll code of first', 'list']);
  offer = 'second';
  // The old code is closed before the new offer is opened.
  expect(await turn()).toEqual(['close code of first', 'open second', 'poll code of second', 'list']);
  // One second more than the 54 seconds for which an invitation is offered, so the same offer is
  // opened again.
  await world.pass(55_000);
  expect(await turn()).toEqual(['close code of second', 'open second', 'poll code of second', 'list']);
  // Changes the array in place; the seats no longer match those of the advert, which withdraws it.
  roster.push({ player: 'ben', slot: 3 });
  expect((await turn())[0]).toBe('close code of second');
  world.hidden = true;
  // With the page hidden the turn ends after the withdrawal, without polling or listing.
  expect(await turn()).toEqual(['close code of second']);
});

test('whoever answers is let in, and the platform says who he is', async () => {
  reply = { answer: 'answer', approved: { name: 'Ben' } };
  // An accepted answer uses up the invitation, so the code is closed before the others are listed.
  expect(await turn()).toEqual(['open first', 'poll code of first', 'close code of first', 'list']);
  expect(acceptCode).toHaveBeenCalledWith('first', 'answer');
  expect(world.notices).toEqual(['平台已核对 · Ben · 见习预备役 · 0 局 0 胜']);
});

// Spaces and dashes are dropped and letters raised, which must leave 14 hexadecimal digits: 13 are
// too few, and a `g` is none.
test.each([
  [' 0a1b-2c3d 4e5f-67 ', '0A1B2C3D4E5F67'],
  ['0a1b2c3d4e5f6', null],
  ['0a1b2c3d4e5f6g', null],
])('the code %j is read as %j', (text, code) => {
  expect(readCode(text)).toBe(code);
});
