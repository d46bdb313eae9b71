/*
 * Builds the fixed skeleton of a lobby inside the page's container and collects its parts once, so
 * that painters and listeners need no search of their own for them. buildFrame writes the markup
 * first and then looks up each part by class; a required part that is missing stops the build with
 * an error. The class names in the markup are therefore a contract with the lookups here and with
 * the code that wires the buttons.
 */
import type { LobbyOptions } from '../../page/handles/lobbyHandles';
import { chatMarkup } from '../chat/chatMarkup';
import { action, type Markup, markup, setMarkup } from '../markup';

/** The fixed parts of a lobby. Their names are classes: a page can hold two lobbies. */
export interface LobbyFrame {
  container: HTMLElement;
  /**
   * Null when the page gives no preview container; users of the frame must allow for that.
   */
  preview: HTMLElement | null;
  /** Where the player can write: the lobby, and the choices before a battle. */
  chatRoots: readonly HTMLElement[];
  heading: HTMLElement;
  search: HTMLInputElement;
  /**
   * Null unless the options bring onHosted, as the button is then left out of the markup.
   */
  hosted: HTMLButtonElement | null;
  /**
   * Null when the lobby is offline or the page had no account panel while the frame was built.
   */
  account: HTMLButtonElement | null;
  connection: HTMLElement;
  notice: HTMLElement;
  roomCount: HTMLElement;
  /**
   * Its data-focus holds the index of the widened column as text, "0" to "2"; without it none is
   * widened.
   */
  columns: HTMLElement;
  /**
   * Shown and hidden by the system messages button, whose aria-expanded has to follow.
   */
  friendRequests: HTMLElement;
  socialRooms: HTMLElement;
  homeSlot: HTMLElement;
  retry: HTMLButtonElement;
  /**
   * Holds both source buttons; one listener here serves them and reads data-source-filter from the
   * one pressed.
   */
  sources: HTMLElement;
  worldTitle: HTMLElement;
  /**
   * Its width is watched, and the countries are fitted anew when that changes.
   */
  countryBar: HTMLElement;
  countries: HTMLElement;
  firstPage: HTMLButtonElement;
  worldRooms: HTMLElement;
  more: HTMLButtonElement;
  requests: HTMLElement;
  /** Holds what is heard of the team. */
  audio: HTMLElement;
  /** Card → its element, of the service's rooms and of other devices. */
  cards: Map<string, HTMLElement>;
  /**
   * Kept apart from cards, so that equal keys of the two sources can't replace each other.
   */
  directCards: Map<string, HTMLElement>;
}

/**
 * Fills the container and, if there is one, the preview. The order matters: markup, then lookups,
 * then the voice toolbar, whose slot exists only once the markup is in.
 */
export function buildFrame(options: LobbyOptions): LobbyFrame {
  const { container, previewContainer = null } = options;
  setMarkup(container, frameMarkup(options));
  // Without a preview container this is true as well, so chatRoots then holds the container alone.
  // With one, the attribute data-messages-only decides: present, the preview only shows messages;
  // absent, the player can write there too and it becomes a second chat root.
  const isMessagesOnly = previewContainer?.hasAttribute('data-messages-only') ?? true;
  if (previewContainer) setMarkup(previewContainer, previewMarkup(isMessagesOnly));
  // Searches inside this container only, since the same classes occur again in a second lobby on
  // the page.
  const find = <Kind extends HTMLElement = HTMLElement>(name: string) => part<Kind>(container, name);
  // Moves the page's own toolbar element into the slot; append doesn't copy it, so it leaves any
  // place it had before.
  find('lobby-voice-slot').append(options.voiceToolbar);
  return {
    container,
    preview: previewContainer,
    chatRoots: previewContainer && !isMessagesOnly ? [container, previewContainer] : [container],
    heading: find('lobby-heading-label'),
    search: find<HTMLInputElement>('room-search'),
    hosted: container.querySelector<HTMLButtonElement>('.panel-hosted'),
    account: container.querySelector<HTMLButtonElement>('.panel-account'),
    connection: find('connection-state'),
    notice: find('lobby-notice'),
    roomCount: find('room-count'),
    columns: find('lobby-columns'),
    friendRequests: find('friend-requests'),
    socialRooms: find('social-rooms'),
    homeSlot: find('home-room-slot'),
    retry: find<HTMLButtonElement>('world-retry'),
    sources: find('room-source-filters'),
    worldTitle: find('world-title'),
    countryBar: find('country-options'),
    countries: find('country-list'),
    firstPage: find<HTMLButtonElement>('first-page'),
    worldRooms: find('world-rooms'),
    more: find<HTMLButtonElement>('more'),
    requests: find('join-requests'),
    audio: find('lobby-audio'),
    cards: new Map(),
    directCards: new Map(),
  };
}

/**
 * Throws at once and names the class, so a renamed part shows up while the frame is built and not
 * as a null in some later paint. Parts that may rightly be absent, such as panel-hosted, are
 * looked up with querySelector instead.
 */
export function part<Kind extends HTMLElement = HTMLElement>(root: ParentNode, name: string): Kind {
  const found = root.querySelector<Kind>(`.${name}`);
  if (!found) throw new Error(`The lobby has no ${name}`);
  return found;
}

function frameMarkup({ online = true, onHosted, onHistory }: LobbyOptions): Markup {
  // Decided once, while the frame is built: an account panel that the page adds later gets no
  // button.
  const hasAccounts = online && globalThis.OrvaneRiVoPersonal?.accountPanel !== undefined;
  // Each section of lobby-columns has its h3, which focusColumn takes for the heading to press.
  // The "附近" and "世界" buttons carry the values that chooseRoomSource compares, so a change of
  // either needs the other.
  return markup`
    <header class="rooms-heading">
      <div class="lobby-heading-label"><strong>世界之战 作战大厅</strong></div>
      <input type="search" class="room-search" placeholder="搜索玩家" aria-label="搜索玩家姓名">
      <div class="panel-toolbar" role="toolbar" aria-label="面板工具">
        <div class="lobby-voice-slot"></div>
        ${onHosted ? action({ class: 'panel-hosted', title: '托管' }, 'monitor', '托管') : ''}
        ${onHistory ? action({ class: 'panel-history' }, 'history', '回看') : ''}
        ${hasAccounts ? markup`<button type="button" class="panel-account">账号</button>` : ''}
        ${action({ class: 'system-messages', title: '系统消息', 'aria-label': '系统消息', 'aria-expanded': 'true' }, 'bell', '通知')}
        ${action({ class: 'deployment-back panel-close', title: '返回战前' }, 'arrow-left', '返回')}
      </div>
    </header>
    <div class="identity-bar">
      <span class="connection-state" role="status">连接大厅</span>
      <span class="lobby-notice" role="status" hidden></span>
      <span class="room-count"></span>
    </div>
    <div class="rooms-band">
      <div class="lobby-columns">
        <section class="social-column">
          <h3>好友 · 关注</h3>
          <div class="friend-requests"></div>
          <div class="social-rooms"></div>
        </section>
        <section class="lobby-chat">
          <div class="home-room-slot"></div>
          ${chatMarkup()}
          <button type="button" class="world-retry" hidden>连续连接世界之战10秒</button>
        </section>
        <section class="world-column">
          <header class="world-heading">
            <div class="room-source-filters" role="group" aria-label="房间来源">
              <button type="button" data-source-filter="direct" aria-pressed="false">附近</button>
              <button type="button" data-source-filter="world" aria-pressed="true">世界</button>
            </div>
            <h3 class="world-title">世界之战</h3>
            <div class="country-options" role="group" aria-label="房间地区">
              <div class="country-list"></div>
              ${action({ class: 'icon-button first-page', title: '回到首页', 'aria-label': '回到首页', hidden: true }, 'skip-back')}
            </div>
          </header>
          <div class="world-rooms"></div>
          <button type="button" class="more" hidden>查看更多房间</button>
        </section>
      </div>
    </div>
    <div class="join-requests"></div>
    <div class="lobby-audio" hidden></div>`;
}

/**
 * The short form has no field to write in, in keeping with chatRoots, which leaves such a preview
 * out.
 */
function previewMarkup(isMessagesOnly: boolean): Markup {
  const messages = markup`<div class="chat-messages" aria-live="polite"></div>`;
  if (isMessagesOnly) return markup`<section class="preview-chat">${messages}</section>`;
  return markup`
    <div class="preview-home"></div>
    <div class="preview-room-list"></div>
    <section class="preview-chat">${chatMarkup()}</section>`;
}
