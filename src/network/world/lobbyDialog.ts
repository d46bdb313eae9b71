import { openDialogs } from '../../page/dialogs';
import type { LobbyHandle } from '../../page/handles/lobbyHandles';
import { iconButton } from '../../page/iconButton';
import { newElement } from '../../page/newElement';

/** The dialog of the rooms: first says how the way there goes, then belongs to the lobby. */
export interface LobbyFrame {
  readonly dialog: HTMLDialogElement;
  readonly container: HTMLElement;
  readonly voiceToolbar: HTMLElement;
  readonly returnButton: HTMLButtonElement;
  isOpen(): boolean;
  open(): void;
  /** The player leaves the rooms, and whatever he has opened there. */
  close(): void;
  /** An entry is under way. */
  isPending(): boolean;
  setPending(pending: boolean): void;
  showsLobby(): boolean;
  /** The lobby, or else the word on how the way there goes. */
  showLobby(shown: boolean): void;
  notice(text: string): void;
}

export const LOBBY_DIALOG = 'gameLobbyDialog';

export function createLobbyFrame(returnToDeployment: () => void, closed: () => void): LobbyFrame {
  const notice = newElement('p', { className: 'lobby-notice' });
  notice.setAttribute('role', 'status');
  const returnButton = iconButton({
    icon: 'arrow-left',
    title: '返回战前面板',
    text: '返回',
    press: returnToDeployment,
  });
  const title = newElement('h2', { id: 'gameLobbyTitle' }, '世界之战 作战大厅');
  const header = newElement('header', { className: 'lobby-entry' }, title, notice, returnButton);
  const container = newElement('div', { className: 'lobby-scroll', hidden: true });
  const voiceToolbar = newElement('span', { id: 'gameVoiceToolbar' });
  const dialog = newElement('dialog', { id: LOBBY_DIALOG }, header, container, voiceToolbar);
  dialog.setAttribute('aria-labelledby', title.id);
  dialog.tabIndex = -1;
  document.body.append(dialog);
  // Escape leads back to where the player came from; by itself it would leave him on an empty field.
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    returnToDeployment();
  });
  dialog.addEventListener('close', () => {
    // By the time that this is heard it may be open once more.
    if (!dialog.open) closed();
  });
  return {
    dialog,
    container,
    voiceToolbar,
    returnButton,
    isOpen: () => dialog.open,
    open() {
      if (!dialog.open) dialog.showModal();
      dialog.focus({ preventScroll: true });
    },
    close() {
      if (dialog.open) for (const each of openDialogs()) each.close();
    },
    isPending: () => dialog.dataset.pending === 'true',
    setPending(pending) {
      if (pending) dialog.dataset.pending = 'true';
      else delete dialog.dataset.pending;
    },
    showsLobby: () => !container.hidden,
    showLobby(shown) {
      container.hidden = !shown;
      header.hidden = shown;
    },
    notice(text) {
      notice.textContent = text;
      notice.title = text;
    },
  };
}

/** Where the player looks while he is among the rooms. */
export function reportInDialog(
  frame: LobbyFrame,
  lobby: LobbyHandle | null,
  text: string,
  isConnection: boolean,
): void {
  if (lobby && frame.showsLobby()) lobby.showNotice(text, isConnection);
  else frame.notice(text);
}
