/*
 * Shows the chat of a lobby and wires the form in which a player writes. Messages are merged into
 * the list on the page, which is itself the record of what has been shown, and the finished list
 * is then copied into the preview. Sending goes through the lobby's request and fetches the chat
 * again, so one's own message comes back the same way as everybody else's.
 */
import type { LobbyFrame } from '../frame/lobbyFrame';
import { part } from '../frame/lobbyFrame';
import type { Lobby } from '../lobby';
import type { ChatMessage } from '../lobbyTypes';
import { setMarkup } from '../markup';
import { act } from '../service/lobbyActions';
import { request } from '../service/lobbyRequest';
import { messageMarkup } from './chatMarkup';
import type { Dictation } from './dictation';
import { refreshChat } from './refreshChat';

const MOST_MESSAGES = 80;

/** Adds what is new, in the order in which it was written, whichever room it comes from. */
export function paintChat(lobby: Lobby, frame: LobbyFrame, messages: readonly ChatMessage[]): void {
  const list = part(frame.container, 'chat-messages');
  const entries = () => [...list.children] as HTMLElement[];
  // Ids already on the page are skipped, so overlapping batches can be painted again without
  // doubling anything.
  const shown = new Set(entries().map(({ dataset }) => dataset.chatId));
  for (const message of messages) {
    if (shown.has(message.id)) continue;
    shown.add(message.id);
    const entry = document.createElement('article');
    entry.className = 'chat-message';
    entry.dataset.chatId = message.id;
    const home = lobby.state?.homeRoom?.id;
    setMarkup(entry, messageMarkup(message, message.room === home && home !== lobby.chatRoom));
    // Ids are compared as numbers, since as text "10" would come before "9". Without a later
    // entry, null puts the message at the end.
    const later = entries().find(({ dataset }) => Number(dataset.chatId) > Number(message.id));
    list.insertBefore(entry, later ?? null);
  }
  while (list.childElementCount > MOST_MESSAGES) list.firstElementChild?.remove();
  if (messages.length > 0) list.scrollTop = list.scrollHeight;
  const copy = frame.preview?.querySelector('.chat-messages');
  if (!copy || messages.length === 0) return;
  // Clones carry no listeners of their own; presses on reply buttons are caught by the list around
  // them, which stays in place.
  copy.replaceChildren(...entries().map((entry) => entry.cloneNode(true)));
  copy.scrollTop = copy.scrollHeight;
}

/** The player is in other rooms now. */
export function forgetChat({ container, preview }: LobbyFrame): void {
  for (const root of [container, preview]) root?.querySelector('.chat-messages')?.replaceChildren();
}

export interface ChatForm {
  /** The message that was to be answered is no longer there. */
  forgetReply(): void;
}

/** Wires one place to write in. */
export function bindChatForm(lobby: Lobby, root: HTMLElement, dictation: Dictation): ChatForm {
  const form = part<HTMLFormElement>(root, 'chat-form');
  const input = part<HTMLInputElement>(form, 'chat-input');
  const microphone = part<HTMLButtonElement>(form, 'chat-mic');
  let reply: { room: string; id: string } | null = null;

  form.addEventListener('submit', (event) => {
    event.preventDefault();
    const text = input.value.trim();
    if (!text || !lobby.chatRoom) return;
    // An answer goes to the room of the message it answers, even when the player is now writing in
    // another one.
    const room = reply?.room ?? lobby.chatRoom;
    const replyTo = reply ? Number(reply.id) : null;
    void act(lobby, async () => {
      await request(lobby, '/chat', 'POST', { room, text, replyTo });
      // Reached only once the request has succeeded: if it throws, the text and the reply are kept
      // for another try.
      input.value = '';
      reply = null;
      await refreshChat(lobby, true);
    });
  });
  part(root, 'chat-messages').addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-reply-id]') : null;
    if (!button) return;
    const { replyName = '', chatRoom = '', replyId = '' } = button.dataset;
    reply = { room: chatRoom, id: replyId };
    input.value = `@${replyName} `;
    input.focus();
  });
  // The dictation is shared, so a press here while another field is listening only stops that one.
  microphone.addEventListener('click', () => dictation.toggle(microphone, input));
  return {
    forgetReply() {
      reply = null;
    },
  };
}
