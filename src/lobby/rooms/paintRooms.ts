/*
 * Brings the lobby's page in line with the last state of the service. `paintRooms` goes from the
 * player's own room through requests, countries and the list of rooms to the rooms of friends, the
 * preview and the direct rooms. The own room is left out of both lists, as it has its own place.
 * Elements are reused where possible, so that repainting doesn't disturb a name being typed.
 */
import { hide } from '../../page/writeChanges';
import { homeMarkup, paintDirect } from '../direct/paintDirect';
import type { LobbyFrame } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import type { WorldRoom } from '../lobbyTypes';
import { type Markup, markup, setMarkup } from '../markup';
import { worldOrder } from '../service/render';
import type { VoiceToolbar } from '../voice/voiceToolbar';
import { cardOf, dropCards, updateHome } from './cards';
import { countryOptions } from './countryBar';
import { friendRequests, relationPriority, STRANGERS } from './relations';
import { roomMarkup } from './roomCard';

const NOBODY_NEAR = markup`<p class="social-hint">关注玩家或加为好友，他们所在的房间会显示在这里。</p>`;

/** Paints what the service has said about rooms and players. What looks as before is left alone. */
export function paintRooms(lobby: Lobby, frame: LobbyFrame, toolbar: VoiceToolbar): void {
  const { state } = lobby;
  // Before the first state there is nothing to paint, and the page stays as it is.
  if (!state) return;
  updateHome(frame.homeSlot, homeMarkup(lobby));
  setMarkup(frame.friendRequests, friendRequests(state));
  setMarkup(frame.countries, countryOptions(state.rooms, lobby.country));
  paintCards(
    lobby,
    frame,
    state.rooms.filter(({ id }) => id !== state.homeRoom?.id),
  );
  const near = nearRooms(lobby);
  // The hint replaces an empty list here only; the preview gets `near` itself and stays empty.
  setMarkup(frame.socialRooms, near.text ? near : NOBODY_NEAR);
  paintPreview(lobby, frame, near);
  hide(frame.firstPage, lobby.cursor === '');
  paintDirect(lobby, frame, toolbar);
}

function paintCards(lobby: Lobby, { cards }: LobbyFrame, rooms: readonly WorldRoom[]): void {
  // Cards of vanished rooms go first; the others keep their element, found by room id. `cardOf`
  // makes a new card without putting it into the page.
  dropCards(cards, rooms);
  for (const room of rooms) {
    const card = cardOf(cards, room.id, 'room-row');
    card.dataset.id = room.id;
    setMarkup(card, roomMarkup(lobby, room));
  }
}

/** Where the player's friends are. */
function nearRooms(lobby: Lobby): Markup {
  const { state } = lobby;
  if (!state) return markup``;
  const near = state.rooms
    .filter(({ id }) => id !== state.homeRoom?.id)
    .map((room) => ({ room, priority: relationPriority(state, room) }))
    .filter(({ priority }) => priority < STRANGERS)
    .sort((a, b) => a.priority - b.priority || worldOrder(lobby, a.room, b.room));
  return markup`${near.map(
    ({ room }) => markup`<article class="room-row" data-id="${room.id}">${roomMarkup(lobby, room)}</article>`,
  )}`;
}

function paintPreview(lobby: Lobby, { preview }: LobbyFrame, near: Markup): void {
  const home = lobby.state?.homeRoom;
  const list = preview?.querySelector('.preview-room-list');
  if (list) setMarkup(list, near);
  // Without a home room the empty markup clears the place. `updateHome` rather than `setMarkup`,
  // since the own room's card holds the name field.
  updateHome(preview?.querySelector('.preview-home') ?? null, home ? roomMarkup(lobby, home) : markup``);
}
