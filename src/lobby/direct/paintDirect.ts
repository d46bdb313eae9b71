/*
 * Repaints the lobby from its current state: the home room, the source buttons, the cards of both
 * kinds of rooms, the texts, and the chat and voice controls. paintDirect runs the steps in order,
 * as device cards must exist before arrange can place them beside those of the service. The cards
 * of service rooms are only looked up, hidden and ordered here, whereas those of devices are also
 * filled. A paint that comes during a press is put off and leaves a mark on the lobby.
 */
import { disable, hide, setAttr, setText } from '../../page/writeChanges';
import type { LobbyFrame } from '../frame/lobbyFrame';
import { isResting, type Lobby, type WorldConnection } from '../lobby';
import type { DirectCard, WorldRoom } from '../lobbyTypes';
import { type Markup, markup, setMarkup } from '../markup';
import { cardRooms } from '../outside/cardRoom';
import { cardOf, dropCards, updateHome } from '../rooms/cards';
import { fitCountries } from '../rooms/countryBar';
import { roomMarkup } from '../rooms/roomCard';
import { paintMicrophone, type VoiceToolbar } from '../voice/voiceToolbar';
import { directRoomActions, directRoomMarkup } from './directCard';
import {
  canResume,
  directOwnSelected,
  isDirectOwnShared,
  isWorldOfDevices,
  runsDirectRooms,
} from './directVisibility';
import { secondsLeft } from './worldReconnect';

const CONNECTIONS: Readonly<Record<WorldConnection, string>> = {
  ready: '已连接',
  missing: '已连接 · 房间恢复中',
  pending: '正在连接大厅',
  closed: '世界服务未开放',
  failed: '未连接或异常',
};
const MOST_NEARBY = 32;

/** Paints everything that depends on the chosen source, and the rooms of other devices. */
export function paintDirect(lobby: Lobby, frame: LobbyFrame, toolbar: VoiceToolbar): void {
  if (isResting(lobby) || lobby.options.isBattleActive()) return;
  // Replacing a button between press and release could lose its click, so the paint is skipped and
  // only noted in directDeferred.
  if (lobby.pressing) {
    lobby.directDeferred = true;
    return;
  }
  const { state, worldSelected } = lobby;
  updateHome(frame.homeSlot, homeMarkup(lobby));
  paintHosted(lobby, frame.hosted);
  paintSources(lobby, frame);
  hide(frame.socialRooms, !worldSelected);
  hide(frame.countryBar, !worldSelected);
  if (worldSelected) fitCountries(frame.countryBar);
  hide(frame.more, !worldSelected || !state?.next);

  const devices = cardsOfDevices(lobby);
  // Lower-cased once here, because contains lowers only the text it searches.
  const sought = frame.search.value.trim().toLocaleLowerCase();
  const worldCount = paintWorldCards(lobby, frame, sought);
  paintDeviceCards(lobby, frame, devices, sought);
  // Rooms of devices come before those of the service. A room without a card yet adds nothing to
  // the list instead of leaving a gap.
  arrange(frame.worldRooms, [
    ...devices.flatMap(({ id }) => frame.directCards.get(id) ?? []),
    ...(state?.rooms ?? []).flatMap(({ id }) => frame.cards.get(id) ?? []),
  ]);
  setText(frame.roomCount, `房间 ${worldCount + devices.length}`);
  setText(frame.connection, connectionText(lobby, devices.length));
  paintRetry(lobby, frame.retry);
  // The chat goes through the service, so it is closed offline, and also while the player shares a
  // device room with others.
  const isClosed = isDirectOwnShared(lobby) || !lobby.options.online;
  for (const root of frame.chatRoots) {
    for (const control of root.querySelectorAll<HTMLInputElement>('.chat-form input, .chat-form button')) {
      disable(control, isClosed);
    }
  }
  // Stopped before the microphone is painted, so that the toolbar shows the state after the stop.
  if (lobby.directSelected && lobby.voice.running) lobby.voice.stop();
  paintMicrophone(lobby, toolbar);
}

/** The player's own room, from whichever source he has one. */
export function homeMarkup(lobby: Lobby): Markup {
  const { directSelected, directOwn, directState, state, worldConnection } = lobby;
  if (directSelected && directOwn && directOwnSelected(lobby))
    return directRoomMarkup(lobby, directOwn, true);
  // No own device room is there yet, so a status stands in its place, with the actions that are
  // possible without one.
  if (directSelected) {
    return markup`
      <p class="direct-room-status">${directState.message || '正在准备直连房间'}</p>
      <div class="room-actions">${directRoomActions(lobby, null)}</div>`;
  }
  if (state?.homeRoom) return roomMarkup(lobby, state.homeRoom);
  // Only these two states promise a room that is on its way; the others fall back to the words for
  // a failed connection.
  const texts: Partial<Record<WorldConnection, string>> = {
    missing: '正在恢复我的房间',
    pending: '正在连接大厅',
  };
  return markup`<p class="direct-room-status">${texts[worldConnection] ?? '未连接或异常'}</p>`;
}

/** A battle that waits for its player: one of this device, or one between devices that can go on. */
function paintHosted(lobby: Lobby, button: HTMLButtonElement | null): void {
  if (!button) return;
  const resumes = canResume(lobby);
  setAttr(button, 'data-active', resumes || lobby.options.hasHosted());
  button.title = resumes ? '原玩家重新加入后，点击托管继续上一局' : '托管';
  // The attribute makes a press run the provider's resume through the click table. It must go
  // again once nothing can be resumed, or the button would keep asking for it.
  if (resumes) button.dataset.directAction = 'resume';
  else delete button.dataset.directAction;
}

function paintSources(lobby: Lobby, { sources, worldTitle }: LobbyFrame): void {
  const { online, checkWorld } = lobby.options;
  // On a page of device rooms the mode of the devices decides which source counts as chosen;
  // elsewhere it is the player's selection.
  const isWorld = runsDirectRooms(lobby) ? isWorldOfDevices(lobby) : lobby.worldSelected;
  for (const button of sources.querySelectorAll<HTMLButtonElement>('[data-source-filter]')) {
    const isWorldButton = button.dataset.sourceFilter === 'world';
    setAttr(button, 'aria-pressed', isWorldButton === isWorld);
    if (!isWorldButton) continue;
    // Offline the button stays usable if the page supplies checkWorld.
    disable(button, !online && !checkWorld);
    button.title = online ? '显示世界房间' : '连接平台后可进入世界';
  }
  setText(worldTitle, isWorld ? '世界之战' : '附近房间');
}

function cardsOfDevices(lobby: Lobby): DirectCard[] {
  if (isWorldOfDevices(lobby)) return lobby.publicRooms;
  if (!lobby.directSelected) return [];
  const { rooms } = lobby.directState;
  // The list is cut before the own room is taken out, which already stands in the home slot. Of 40
  // rooms the first 32 are read, and 31 cards remain if the own one is among them.
  return cardRooms(rooms?.slice(0, MOST_NEARBY), MOST_NEARBY).filter(({ id }) => id !== lobby.directOwn?.id);
}

/** Answers how many of the service's rooms are in sight. */
function paintWorldCards(lobby: Lobby, { cards }: LobbyFrame, sought: string): number {
  let count = 0;
  for (const room of lobby.state?.rooms ?? []) {
    const card = cards.get(room.id);
    // A room whose card hasn't been made yet is neither shown nor counted.
    if (!card) continue;
    const isShown = lobby.worldSelected && matchesFilter(room, lobby.country, sought);
    hide(card, !isShown);
    if (isShown) count += 1;
  }
  return count;
}

function matchesFilter({ country, name, seats }: WorldRoom, wanted: string, sought: string): boolean {
  if (wanted !== 'all' && country !== wanted) return false;
  // One hit is enough, in the room's name or that of a seated player; free seats count as empty
  // text. An empty search matches every room of the wanted country.
  return [name, ...seats.map((seat) => seat?.name ?? '')].some((text) => contains(text, sought));
}

function paintDeviceCards(
  lobby: Lobby,
  { directCards }: LobbyFrame,
  rooms: readonly DirectCard[],
  sought: string,
): void {
  dropCards(directCards, rooms);
  for (const room of rooms) {
    const card = cardOf(directCards, room.id, 'room-row direct-room-row');
    card.dataset.directRoom = room.id;
    setMarkup(card, directRoomMarkup(lobby, room));
    // Cards that don't match are hidden rather than removed, so they keep their place in the list.
    // Unlike service rooms, only the room's and the host's names are searched, not those of the
    // other players.
    hide(card, ![room.name, room.host?.name ?? ''].some((text) => contains(text, sought)));
  }
}

function contains(text: string, sought: string): boolean {
  return text.toLocaleLowerCase().includes(sought);
}

/** A card that stands where it belongs isn't touched, and a button in use stays in use when its card must move. */
function arrange(list: HTMLElement, cards: readonly HTMLElement[]): void {
  const used = document.activeElement;
  // `next` is the first element not yet matched. With A B C on the page and B A C wanted, B is
  // inserted before A, then A and C are found in place and stay untouched. At the end of the list
  // `next` is null, and insertBefore appends.
  let next = list.firstElementChild;
  for (const card of cards) {
    if (card === next) next = card.nextElementSibling;
    else list.insertBefore(card, next);
  }
  // Moving an element in the document takes the focus from it, so it is given back, without
  // scrolling the list.
  if (used instanceof HTMLElement && list.contains(used)) used.focus({ preventScroll: true });
}

function connectionText(lobby: Lobby, devices: number): string {
  if (isWorldOfDevices(lobby)) return devices > 0 ? '点击房间空位加入' : '正在查找世界房间';
  if (lobby.directSelected) return lobby.directState.message || '正在检查直连';
  return CONNECTIONS[lobby.worldConnection];
}

function paintRetry(lobby: Lobby, button: HTMLButtonElement): void {
  const { worldSelected, worldConnection, state, reconnectUntil } = lobby;
  const isRunning = reconnectUntil > 0;
  // Shown for the world source only: during a running attempt, or when the connection stands but
  // the player's room is missing. While the attempt runs, the button is disabled and counts down
  // the seconds.
  hide(button, !worldSelected || !(isRunning || (worldConnection === 'missing' && !state?.homeRoom)));
  disable(button, isRunning);
  setText(button, isRunning ? `正在连续连接 ${secondsLeft(lobby)}秒` : '连续连接世界之战10秒');
}
