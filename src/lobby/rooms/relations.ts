/*
 * Reads the list of social relations, in which each entry goes one way, from `player` to `target`.
 * Entries from the player say whom he follows or has as a friend; entries towards him with a
 * pending state are requests he can answer. From these come the nearness of a room, the buttons
 * for its host and the list of requests.
 */
import type { LobbyState, Relation, WorldRoom } from '../lobbyTypes';
import { icon, type Markup, markup, nameMarkup } from '../markup';

const MOST_REQUESTS = 8;
/** Rooms without anybody whom the player knows. */
export const STRANGERS = 3;

/** How near the people in a room are to the player: 0 for the nearest. */
export function relationPriority({ player, social, homeRoom }: LobbyState, room: WorldRoom): number {
  if (room.id === homeRoom?.id) return 0;
  // The host counts even when he has no seat.
  const members = [room.host, ...room.seats.map((seat) => seat?.player)];
  // Only the player's own side counts: being followed by somebody doesn't bring a room nearer.
  const near = social.filter((relation) => relation.player === player && members.includes(relation.target));
  // Both must hold for the same person. A friend he doesn't follow beside a followed stranger
  // gives 1, not 0; the followed stranger alone gives 2.
  if (near.some((relation) => relation.following && isFriend(relation))) return 0;
  if (near.some(isFriend)) return 1;
  return near.some(({ following }) => following) ? 2 : STRANGERS;
}

/** What the player may do about the host of a room. */
export function socialButtons({ player, social }: LobbyState, host: string): Markup {
  // Undefined when he has no relation to the host yet, which leads to the buttons for following
  // and asking.
  const own = social.find((relation) => relation.player === player && relation.target === host);
  const isAsked = social.some(
    (relation) =>
      relation.player === host && relation.target === player && relation.friend_state === 'pending',
  );
  const follow = own?.following
    ? (['unfollow', '取消关注', 'star-off'] as const)
    : (['follow', '关注', 'star'] as const);
  const buttons = [
    socialButton(host, '关注', follow),
    socialButton(host, '好友', friendAction(own, isAsked)),
  ];
  return markup`<span class="social-actions">${buttons}</span>`;
}

type Action = readonly [action: string, title: string, image: string, look?: string];

function friendAction(own: Relation | undefined, isAsked: boolean): Action {
  // Comes first, so a request from the host is offered for acceptance even if the player has asked
  // him too.
  if (isAsked) return ['accept', '同意好友', 'user-check'];
  if (own && isFriend(own)) return ['remove', '移除好友', 'user-minus'];
  // Still the action `request`; only the title and the look `sent` tell that it is under way.
  if (own?.friend_state === 'pending') return ['request', '已发送好友请求', 'user-plus', 'sent'];
  return ['request', '添加好友', 'user-plus'];
}

/**
 * `label` is the fixed name for screen readers, while `title` changes with the state.
 */
function socialButton(player: string, label: string, [action, title, image, look = '']: Action): Markup {
  return markup`
    <button type="button" class="icon-button ${look}" data-social="${action}" data-player="${player}"
      title="${title}" aria-label="${label}">${icon(image)}</button>`;
}

/** Who wants to be the player's friend. */
export function friendRequests({ player, social }: LobbyState): Markup {
  // Limited to the first eight in the order of the list; the rest move up as these are answered.
  const asking = social.filter(({ target, friend_state }) => target === player && friend_state === 'pending');
  return markup`${asking.slice(0, MOST_REQUESTS).map(({ player: who, name }) => {
    const accept = socialButton(who, '同意好友', ['accept', '同意好友', 'user-check']);
    const reject = socialButton(who, '拒绝好友', ['reject', '拒绝好友', 'x']);
    return markup`<div class="friend-request">${nameMarkup(name || '玩家')}${accept}${reject}</div>`;
  })}`;
}

function isFriend({ friend_state }: Relation): boolean {
  return friend_state === 'accepted';
}
