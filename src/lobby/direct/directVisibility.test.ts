/*
 * Checks when a saved battle may be resumed, by connecting a fake provider to a test lobby and
 * asking canResume. The saved match is there in each row, so the player's own room alone decides
 * the outcome.
 */
import { expect, test } from 'vitest';
import type { DirectProvider } from '../../page/handles/lobbyHandles';
import { testLobby } from '../testing/testLobby';
import { canResume } from './directVisibility';
import { setDirect } from './roomSources';

test.each([
  ['the host is alone again', { state: 'inviting' }, true],
  ['all are back in his room', { state: 'waiting' }, true],
  ['his room is gone', null, true],
  ['he is a guest in the room', { state: 'waiting', hostSide: false }, false],
  ['it begins', { state: 'loading' }, false],
  ['it runs', { state: 'battle' }, false],
])('whether a saved battle can go on when %s', (_, room, expected) => {
  // Each row is spread last and so overrides the defaults, as hostSide: false does for the guest;
  // null stays null and stands for no room.
  const ownRoom = room && { id: 'own', hostSide: true, roster: [{ player: 'ann', slot: 0 }], ...room };
  const { lobby } = testLobby();
  setDirect(lobby, {
    setVisible() {},
    setDiscovery() {},
    getState: () => ({ savedMatch: true, rooms: [], ownRoom }),
    subscribe: () => () => {},
  } as unknown as DirectProvider);
  expect(canResume(lobby)).toBe(expected);
});
