/*
 * Builds a chat panel over the map and keeps it filled with the lines of the room being followed.
 * Reading asks the service for what came after the highest id seen, and `paint` appends what isn't
 * shown yet. Sending posts a line and then reads, so the player's own line arrives the same way as
 * everyone else's. All of it shares one `Chat` record, which `follow` resets when the room
 * changes. Nothing here repeats by itself: the owner has to call `refresh`.
 */
import { iconButton } from '../../page/iconButton';
import { newElement } from '../../page/newElement';
import { element } from '../../page/pageElements';
import { fieldsOf, listOf } from '../../rules/outsideRecord';
import { createDictation, type Dictation } from './dictation';
import { requestJSON } from './serviceRequests';
import type { BattleChat } from './worldSession';

const ADDRESS = '/api/lobby/chat';
const LONGEST = 240;
const MOST_SHOWN = 60;

export interface ChatPanel extends BattleChat {
  /** Shows the panel, or hides it again. */
  toggle(): void;
  remove(): void;
}

interface Chat {
  panel: HTMLElement;
  list: HTMLElement;
  input: HTMLInputElement;
  dictation: Dictation;
  report(text: string): void;
  room: string | null;
  /** The last message that was read. */
  after: number;
  /**
   * Ids already painted. Two reads under way at once may ask with the same `after` and bring the
   * same lines.
   */
  shown: Set<string>;
}

/** What the players of a battle write to each other, over the map. */
export function createBattleChat(report: (text: string) => void): ChatPanel {
  const input = newElement('input', { type: 'text', maxLength: LONGEST, placeholder: '输入消息' });
  const dictation = createDictation(report, (text) => {
    input.value += text;
    input.focus();
  });
  const list = newElement('div', { className: 'game-chat-messages' });
  // Lets screen readers announce new lines without interrupting.
  list.setAttribute('aria-live', 'polite');
  const panel = newElement('section', { id: 'gameChatPanel', hidden: true });
  const chat: Chat = { panel, list, input, dictation, report, room: null, after: 0, shown: new Set() };
  input.setAttribute('autocomplete', 'off');
  input.setAttribute('aria-label', '输入消息');
  panel.append(headerOf(chat), list, formOf(chat));
  element('mapShell').append(panel);

  const refresh = () => void readMessages(chat);
  return {
    follow(room) {
      if (room === null) {
        dictation.stop();
        panel.hidden = true;
      }
      // Following the same room again keeps its lines and the place reached in them.
      if (room === chat.room) return;
      Object.assign(chat, { room, after: 0, shown: new Set() });
      list.replaceChildren();
      refresh();
    },
    refresh,
    toggle() {
      panel.hidden = !panel.hidden;
      if (panel.hidden) return;
      refresh();
      input.focus();
    },
    remove: () => panel.remove(),
  };
}

function headerOf({ panel }: Chat): HTMLElement {
  const close = newElement('button', { type: 'button', className: 'quiet icon-only' }, '×');
  close.setAttribute('aria-label', '关闭聊天');
  close.addEventListener('click', () => {
    panel.hidden = true;
  });
  return newElement('header', {}, newElement('h2', {}, '战局聊天'), close);
}

function formOf(chat: Chat): HTMLElement {
  const microphone = iconButton({ icon: 'mic-2', title: '语音输入转文字', press: chat.dictation.toggle });
  const send = newElement('button', { type: 'submit' }, '发送');
  const form = newElement('form', {}, microphone, chat.input, send);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void sendMessage(chat);
  });
  return form;
}

async function readMessages(chat: Chat): Promise<void> {
  const { room, panel, after } = chat;
  // A hidden panel or page asks for nothing. `after` stays where it was, so the next read still
  // asks from there.
  if (!room || panel.hidden || document.hidden) return;
  try {
    const answer = await requestJSON(`${ADDRESS}?room=${encodeURIComponent(room)}&after=${after}`);
    // The room may have changed while the answer was on its way; its lines would then land in the
    // wrong list.
    if (chat.room === room) paint(chat, listOf(fieldsOf(answer).messages));
  } catch {
    // The next look brings them.
  }
}

async function sendMessage(chat: Chat): Promise<void> {
  const { room, input } = chat;
  const text = input.value.trim();
  if (!room || !text) return;
  try {
    // Whether it was taken is all that counts: there may be nothing to read in the answer.
    const headers = { 'Content-Type': 'application/json' };
    const { ok } = await fetch(ADDRESS, { method: 'POST', headers, body: JSON.stringify({ room, text }) });
    if (!ok) throw new Error('The service refuses the line');
    // Emptied only once the service has accepted the line, so a refused one stays in the field to
    // be sent again.
    input.value = '';
    await readMessages(chat);
  } catch {
    chat.report('聊天发送失败');
  }
}

/** Names and texts come from others: they are shown as they stand, and nothing in them works. */
function paint(chat: Chat, messages: readonly unknown[]): void {
  const { list, shown } = chat;
  for (const message of messages.map(fieldsOf)) {
    const id = String(message.id);
    if (shown.has(id)) continue;
    shown.add(id);
    // An id that is no number counts as 0 and leaves the mark alone. With the mark at 41, the ids
    // 42 and 40 move it to 42.
    chat.after = Math.max(chat.after, Number(message.id) || 0);
    // `bdi` keeps a name written from right to left from reordering the text beside it.
    const name = newElement('bdi', {}, String(message.name ?? ''));
    list.append(newElement('p', {}, newElement('b', {}, name), ` ${String(message.text ?? '')}`));
  }
  // The oldest lines go first. Their ids stay in `shown`, so they don't come back.
  while (list.childElementCount > MOST_SHOWN) list.firstElementChild?.remove();
  list.scrollTop = list.scrollHeight;
}
