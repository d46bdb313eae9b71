/*
 * Builds the markup for a room of devices: its title and phase, two teams of three seats, and the
 * actions below them. The same card serves the player's own room and those of others, and `own`
 * decides whether an empty seat means moving or joining. Nothing is wired here: the buttons carry
 * data-direct-* attributes that the tables in clickTables.ts act on, so names must agree in both
 * places. directRoomActions can also be called without a room, while the device is still preparing
 * one.
 */
import { roomMode } from '../../page/roomMode';
import type { Lobby } from '../lobby';
import type { DirectCard, Member } from '../lobbyTypes';
import { action, attributes, icon, type Markup, markup, nameMarkup } from '../markup';
import { seatLabel, seatLabelMarkup, seatPicture } from '../rooms/seatLabel';
import { summary } from '../rooms/settingsChips';

/**
 * A state that isn't listed is shown with the words for "inviting".
 */
const PHASES = new Map([
  ['inviting', '等待加入'],
  ['authenticating', '正在连接'],
  ['waiting', '等待开战'],
  ['loading', '正在开战'],
  ['battle', '作战中'],
  ['closed', '已断开'],
  ['idle', '正在准备'],
]);
/** As long as nothing has begun, players may change their seats. */
const OPEN = ['waiting', 'inviting', 'authenticating'];

/** The inside of the card of a room on another device, or of the player's own one. */
export function directRoomMarkup(lobby: Lobby, room: DirectCard, own = false): Markup {
  const phase = PHASES.get(room.state) ?? '等待加入';
  const title = own ? '我的房间' : room.name || room.host?.name || '附近玩家';
  // Seats are numbered through both teams: 0 to 2 stand on the left, 3 to 5 on the right. The same
  // numbers are sent when a seat is pressed, and directRoomActions splits the teams alike.
  const side = (slots: readonly number[]) =>
    slots.map((slot) => directSeat(room, own, room.seats[slot], slot));
  return markup`
    <div class="room-meta${own ? ' home-room-meta' : ''}">
      <b>${nameMarkup(title)}</b>
      <span class="room-source">${roomMode() === 'world' ? '世界之战' : '直连'}</span>
      <span class="room-state">${own && globalThis.orvHosting ? '副官和军长已接管，请尽快点顶部托管返回' : phase}</span>
    </div>
    <div class="room-seat-row direct-seat-row">
      <div class="team left-team">${side([0, 1, 2])}</div>
      <span class="versus">VS</span>
      <div class="team right-team">${side([3, 4, 5])}</div>
    </div>
    <div class="room-parameters">${room.settings && summary({ ...room.settings }, room.settings)}</div>
    <div class="room-actions">${own ? directRoomActions(lobby, room) : joinButton(room)}</div>`;
}

function joinButton({ id }: DirectCard): Markup {
  return action({ class: 'start', 'data-direct-join': id }, 'log-in', '加入');
}

/**
 * An empty seat of the own room offers a move while the state is in OPEN, and is disabled
 * afterwards. An empty seat of another room offers joining with that room's id and this slot. An
 * occupied seat is disabled on either card.
 */
function directSeat(room: DirectCard, own: boolean, member: Member | null, slot: number): Markup {
  const isMine = own && member !== null && member.player === room.localPlayer;
  const isMovable = own && !member && OPEN.includes(room.state);
  // Slots count from 0 but are read from 1, so slot 3 is announced as seat 4.
  const title = member?.name ?? (isMovable ? `换到第${slot + 1}位` : '加入房间');
  const button = attributes({
    class: `seat-circle ${member ? 'occupied' : 'empty'}`,
    'data-direct-move': isMovable ? slot : undefined,
    'data-direct-join': own || member ? undefined : room.id,
    'data-direct-slot': own || member ? undefined : slot,
    disabled: member !== null || (own && !isMovable),
    title,
    'aria-label': title,
  });
  // The player isn't shown the warning about himself.
  const warning = member?.warning && !isMine;
  return markup`
    <div class="seat${isMine ? ' mine' : ''}">
      <button type="button"${button}>${member ? seatPicture(member) : icon('plus')}</button>
      ${warning ? markup`<span class="escape-warning" title="逃离率较高">⚠</span>` : ''}
      <span class="seat-name" title="${seatLabel(member)}">${seatLabelMarkup(member)}</span>
    </div>`;
}

/** What the player can do with the room on his device, which may still be on its way. */
export function directRoomActions(lobby: Lobby, room: DirectCard | null): Markup {
  const { directProvider, directState, directSelected, directBusy, moreConnections } = lobby;
  // Only an explicit false makes the player a guest; a room that is still missing counts as his
  // own.
  const isHosting = room?.hostSide !== false;
  const isConnected = (room?.members ?? 0) > 1;
  // Both teams need at least one player: slots 0 to 2 and slots 3 to 5 are checked apart. Players
  // in slots 0 and 1 alone give false, those in 0 and 3 give true, and a missing room gives false.
  const hasOpponent = [0, 3].every((first) => room?.seats.slice(first, first + 3).some(Boolean));
  const isReady =
    room !== null && directSelected && directState.enabled === true && !directBusy && !directState.busy;

  // Once hosting has taken over in a running battle, the only thing offered is to step back in,
  // and only the hosting side can press it.
  if (room?.state === 'battle' && globalThis.orvHosting)
    return wayButton('replace', 'swords', '作战', '作战', !isHosting);
  // With others in the room a battle needs the host, both teams and the state "waiting". Alone,
  // the button starts a solo battle instead and is never disabled, so a device that isn't ready
  // doesn't stop it.
  const play = isConnected
    ? wayButton(
        'start',
        'swords',
        '作战',
        '作战',
        !(isReady && isHosting && hasOpponent && room?.state === 'waiting'),
      )
    : wayButton('solo', 'swords', '作战', '作战');
  // Further ways to connect are only for a host who is alone; a guest or a room with company gets
  // just the way out.
  if (isConnected || !isHosting) {
    return markup`${[play, wayButton('leave', 'log-out', '离开房间', '', directBusy)]}`;
  }
  const more = wayButton(
    'more',
    'more-horizontal',
    '其他加入方式',
    moreConnections ? '收起' : '更多',
    directBusy,
  );
  const ways: Markup[] = [];
  if (moreConnections && roomMode() === 'world') {
    ways.push(wayButton('pair', 'log-in', '使用私人房间码', '房间码', !isReady));
  } else if (moreConnections) {
    // Scanning leads into another room, so it needs a provider that isn't busy but not a ready
    // room of one's own, as showing a code does.
    if (!directState.codeOnly) {
      ways.push(
        wayButton('qr', 'qr-code', '出示房间二维码', '', !isReady),
        wayButton('scan', 'scan-line', '扫码加入房间', '', !directProvider || directBusy),
      );
    }
    if (directProvider?.joinCode)
      ways.push(wayButton('manual', 'link', '交换连接文本', '离线邀请', !isReady));
  }
  return markup`${[play, more, ...ways]}`;
}

/**
 * An empty label gives a button with an icon alone, whose meaning is then carried by the title and
 * aria-label.
 */
function wayButton(name: string, image: string, title: string, label: string, disabled = false): Markup {
  const kind = `${label ? 'start' : 'icon-button'}${name === 'scan' ? ' direct-scan' : ''}`;
  return action(
    { class: kind, 'data-direct-action': name, title, 'aria-label': title, disabled },
    image,
    label,
  );
}
