/*
 * Builds the inside of a room's card: a row with name, state and latency, the seats of both sides,
 * the settings, and the buttons. What appears depends on who is looking: host, seated player or
 * passer-by. Nothing is handled here. The buttons carry data attributes that name the action and
 * its room, seat or player, and a seat shows as pressed by what `lobby.selection` holds for the
 * room.
 */
import { ownEntry } from '../../rules/outsideRecord';
import { SEATS_OF_A_SIDE, teamOfSlot } from '../../rules/roomSeats';
import type { Lobby } from '../lobby';
import type { LobbyState, Member, WorldRoom } from '../lobbyTypes';
import { action, attributes, icon, type Markup, markup, nameMarkup } from '../markup';
import { isFought } from '../service/render';
import { socialButtons } from './relations';
import { factionName, seatLabel, seatLabelMarkup, seatPicture } from './seatLabel';
import { summary } from './settingsChips';

const STATES: Readonly<Record<string, string>> = {
  waiting: '等待中',
  drill: '演习中',
  playing: '作战中',
  ended: '已结束',
};

/** The inside of a room's card. */
export function roomMarkup(lobby: Lobby, room: WorldRoom): Markup {
  const { state } = lobby;
  if (!state) return markup``;
  const side = (slots: readonly number[]) =>
    slots.map((slot) => seat(lobby, state, room, room.seats[slot] ?? null, slot));
  return markup`
    ${metaRow(lobby, state, room)}
    <div class="room-seat-row">
      <div class="team left-team">${side([0, 1, 2])}</div>
      <span class="versus">VS</span>
      <div class="team right-team">${side([3, 4, 5])}</div>
    </div>
    <div class="room-parameters">${summary(room.settings, room.effective)}</div>
    <div class="room-actions">${roomActions(lobby, state, room)}</div>`;
}

function metaRow({ latencies }: Lobby, state: LobbyState, room: WorldRoom): Markup {
  const isHome = room.id === state.homeRoom?.id;
  // Undefined until something is measured; the row then shows a dash, while a measured 0 stays 0.
  const latency = latencies.get(room.id);
  const way =
    latency?.kind === 'worker'
      ? '客户端经大厅到战局节点的实测往返时间'
      : '客户端到大厅的实测往返时间；等待房间尚未分配战局节点';
  // At home the name is an input. `updateHome` in the cards module finds it by
  // `data-own-player-name` and spares the `room-meta` row around it, so both names must stay.
  const title = isHome
    ? markup`
      <button type="button" class="home-room" data-home="${room.id}" title="返回自己的房间">我的房间</button>
      ${ownNameField(state)}`
    : markup`<b>${nameMarkup(room.name)}</b>`;
  return markup`
    <div class="room-meta${isHome ? ' home-room-meta' : ''}">
      ${title}
      <span class="room-state">${ownEntry(STATES, room.state) ?? room.state}</span>
      <span class="room-latency" title="${way}">${latency?.ms ?? '—'} ms</span>
      ${room.host === state.player ? '' : socialButtons(state, room.host)}
    </div>`;
}

function ownNameField({ profile }: LobbyState): Markup {
  const chosen = document.getElementById('playerName');
  // What stands in the page's name field wins over the profile, so a repaint doesn't bring back an
  // older name. A missing or empty field falls back to the profile.
  const name = (chosen instanceof HTMLInputElement && chosen.value) || profile.name;
  return markup`
    <input type="text" class="own-player-name" data-own-player-name maxlength="24" aria-label="我的名字"
      title="修改我的名字" autocomplete="nickname" spellcheck="false" value="${name}">`;
}

function roomActions({ selection }: Lobby, state: LobbyState, room: WorldRoom): Markup {
  const { id, host } = room;
  const isHost = host === state.player;
  const isOwnDrill = isHost && isDrill(room);
  const isSeated = state.own?.room === id;
  // Watching is shut for ended rooms and for drills, but the button stays visible.
  const isClosed = room.state === 'ended' || isDrill(room);
  const buttons = [
    action({ 'data-space': host, title: '军功房间' }, 'award', '军功'),
    action({ class: 'observe', 'data-observe': id, title: '观战', disabled: isClosed }, 'eye', '观战'),
  ];
  if (isFought(room)) {
    // Needs a chosen seat: the button is disabled until `selection` has an entry for this room.
    buttons.push(action({ class: 'start', 'data-join': id, disabled: !selection.has(id) }, 'log-in', '参战'));
  }
  // The host may also start from his own drill, not only while the room is waiting.
  if (isHost && (room.state === 'waiting' || isOwnDrill)) {
    buttons.push(action({ class: 'start', 'data-start': id, disabled: !state.canStart }, 'swords', '开战'));
  }
  // The player's own room offers no way to leave it.
  if (isSeated && id !== state.homeRoom?.id) {
    buttons.push(action({ 'data-leave': id, title: '离开当前房间' }, 'log-out', '离开'));
  }
  if (isSeated && isFought(room)) {
    // On the way back to a battle the button shows only its icon, so the aria-label has to carry
    // the words.
    const [title, text] = isDrill(room) ? ['继续上局', '继续上局'] : ['返回战局', ''];
    buttons.push(action({ 'data-battle': id, title, 'aria-label': title }, 'play', text));
  }
  if (isOwnDrill) {
    buttons.push(action({ 'data-close-drill': id, title: '结束演习局' }, 'square', '结束演习局'));
  }
  // One side played by the computer is enough for the label, which goes away when the room has
  // ended.
  const isComputers = room.state !== 'ended' && room.effective.aiSides.includes(true);
  return markup`${buttons}${isComputers ? markup`<span class="ai-label">${room.effective.persona}</span>` : ''}`;
}

function seat(lobby: Lobby, state: LobbyState, room: WorldRoom, member: Member | null, slot: number): Markup {
  const isMine = member !== null && member.player === state.player;
  // Without `locksEnabled` in the policy, locks recorded in the room have no effect. With it, a
  // lock on the whole room shuts each seat.
  const isLocked = state.policy.locksEnabled && (room.locked || room.lockedSlots.includes(slot));
  const isEnded = room.state === 'ended';
  const isClosed = isLocked || isEnded;
  // Counts within the side: with three seats a side, slot 4 is 4 % 3 + 1 = 2, the second on the
  // right. The aria-label counts through the whole room and calls it the fifth.
  const place = `${teamOfSlot(slot) === 0 ? '左方' : '右方'}第${(slot % SEATS_OF_A_SIDE) + 1}位`;
  const closed = isEnded ? '已结束' : '作战槽已锁定';
  // An occupied seat can be pressed only by the player who sits there, even if it is locked; an
  // empty one by whoever looks, unless it is locked. An ended room disables them all.
  const button = attributes({
    class: `seat-circle ${member ? 'occupied' : 'empty'}`,
    'data-room': room.id,
    'data-slot': slot,
    'aria-pressed': String(lobby.selection.get(room.id) === slot),
    disabled: isEnded || (member ? !isMine : isLocked),
    title: member ? `${member.name} · ${factionName(member)}` : isClosed ? closed : `加入${place}`,
    'aria-label': member?.name || (isClosed ? closed : `加入第${slot + 1}个位置`),
  });
  const content = member ? seatPicture(member) : icon(isClosed ? 'lock-keyhole' : 'plus');
  // The host gets a lock button on empty seats only. It is separate from the seat's own button, so
  // he can unlock a seat whose button is disabled.
  const hasLock = state.policy.locksEnabled && room.host === state.player && !member && !isEnded;
  // At home the player's name stands above, where he can change it.
  const hasName = !isMine || room.id !== state.homeRoom?.id;
  return markup`
    <div class="seat${isMine ? ' mine' : ''}${member?.online === false ? ' away' : ''}">
      <button type="button"${button}>${content}</button>
      ${hasName ? seatName(member) : ''}
      ${hasLock ? lockButton(room, slot, isLocked) : ''}
    </div>`;
}

function seatName(member: Member | null): Markup {
  // Strictly false: an empty seat, or a member whose `online` isn't given, doesn't count as away.
  const away = member?.online === false ? markup`<span> · 离开</span>` : '';
  return markup`<span class="seat-name" title="${seatLabel(member)}">${seatLabelMarkup(member)}${away}</span>`;
}

function lockButton({ id }: WorldRoom, slot: number, isLocked: boolean): Markup {
  // Title and icon show what a press will do, not how the seat stands now.
  const title = isLocked ? '解锁作战槽' : '锁定作战槽';
  const names = { class: 'icon-button seat-lock', title, 'aria-label': title };
  return action(
    { ...names, 'data-lock-seat': slot, 'data-room': id },
    isLocked ? 'lock-open' : 'lock-keyhole',
  );
}

/** Its battle is computed on the page of its host. */
function isDrill({ localMode, state }: WorldRoom): boolean {
  // The state alone isn't enough: a `drill` room without `localMode` can be watched like others.
  return localMode && state === 'drill';
}
