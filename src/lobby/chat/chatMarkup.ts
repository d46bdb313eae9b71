import type { ChatMessage } from '../lobbyTypes';
import { action, type Markup, markup, nameMarkup } from '../markup';

const TIME = { hour: '2-digit', minute: '2-digit' } as const;

/** What players write, and the line in which one writes oneself. */
export function chatMarkup(): Markup {
  const title = '语音输入转文字';
  return markup`
    <div class="chat-messages" aria-live="polite"></div>
    <form class="chat-form">
      ${action({ class: 'icon-button chat-mic', title, 'aria-label': title }, 'mic-2')}
      <input type="text" class="chat-input" maxlength="240" placeholder="输入消息" aria-label="输入消息" autocomplete="off">
      <button type="submit">发送</button>
    </form>`;
}

/** `isFromHome`: from the player's own room, while he sits in another one. */
export function messageMarkup(
  { id, room, name, text, created_at }: ChatMessage,
  isFromHome: boolean,
): Markup {
  const clock = Number.isNaN(created_at) ? '' : new Date(created_at).toLocaleTimeString([], TIME);
  return markup`
    <b>${nameMarkup(name)}</b>
    <small>${isFromHome ? '我的房间 · ' : ''}${clock}</small>
    <p dir="auto">${text}</p>
    <button type="button" class="reply" title="回复" data-reply-name="${name}" data-chat-room="${room}" data-reply-id="${id}">回复</button>`;
}
