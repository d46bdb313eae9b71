/*
 * Shows the lobby in a dialog of its own on a page without a lobby service. Dialog and lobby are
 * built together on the first open and kept for later ones, until dispose removes both. Opening
 * suspends the battle before the dialog is shown and wakes the lobby after it; going back closes
 * the dialog and leads to the deployment or into the battle, as the client's state says. The
 * provider is told each time whether the rooms are visible.
 */
import type { GameBridge } from '../../../network/gameBridge';
import { LOBBY_DIALOG } from '../../../network/world/lobbyDialog';
import { closeDialogs } from '../../../page/dialogs';
import type { LobbyHandle } from '../../../page/handles/lobbyHandles';
import { newElement } from '../../../page/newElement';
import type { DirectGameClient } from '../game/clientTypes';
import type { DirectPlayProvider } from '../provider/directProvider';

/** The rooms of devices on a page that has no lobby service. */
export interface OfflineLobby {
  open(source?: string, checked?: unknown): void;
  dispose(): void;
}

const COVERING = ['offlineWorld', 'launchDialog', 'deploymentDialog', 'resultDialog', 'matchActionDialog'];

export function createOfflineLobby(
  bridge: GameBridge,
  client: DirectGameClient,
  provider: DirectPlayProvider,
): OfflineLobby {
  let built: { dialog: HTMLDialogElement; lobby: LobbyHandle } | null = null;

  const build = () => {
    const container = newElement('div', { className: 'lobby-scroll' });
    const voiceToolbar = newElement('span', { id: 'gameVoiceToolbar' });
    const dialog = newElement('dialog', { id: LOBBY_DIALOG, tabIndex: -1 }, container, voiceToolbar);
    document.body.append(dialog);
    const back = () => {
      dialog.close();
      provider.setVisible(false);
      // Without a battle the player returns to the deployment. A battle that is active but not yet
      // ready is not resumed here.
      if (!client.active) bridge.returnDeployment();
      else if (client.ready) bridge.resumeNetwork();
    };
    const isOpen = () => dialog.open;
    const lobby = provider.mountLobby?.({
      container,
      voiceToolbar,
      direct: provider,
      online: false,
      checkWorld: (...question: unknown[]) =>
        (globalThis.OrvaneRiVoPlatform?.checkLobby as ((...all: unknown[]) => unknown) | undefined)?.(
          ...question,
        ),
      isVisible: isOpen,
      isDirectVisible: isOpen,
      isBattleActive: () => client.active,
      onDeployment: back,
      onHistory: bridge.openHistory,
      onHosted() {
        // Whoever chooses nothing in the list is among the rooms again.
        if (!dialog.open) dialog.showModal();
        bridge.openHosted();
      },
      hasHosted: bridge.hasHosted,
    });
    if (!lobby) throw new Error('The page has no lobby');
    dialog.addEventListener('cancel', (event) => {
      // Escape would otherwise only close the dialog, and the player would miss the way to
      // deployment or battle that back chooses.
      event.preventDefault();
      back();
    });
    dialog.addEventListener('close', () => {
      // The close event comes some time after the closing. If the dialog has been opened again by
      // then, suspending would put a visible lobby to sleep.
      if (dialog.open) return;
      provider.setVisible(false);
      lobby.suspend();
    });
    return { dialog, lobby };
  };
  return {
    open(source, checked) {
      built ??= build();
      const { dialog, lobby } = built;
      if (source) lobby.selectSource(source);
      bridge.suspendBattle();
      closeDialogs(...COVERING);
      if (!dialog.open) dialog.showModal();
      lobby.wake();
      provider.setVisible(true);
      dialog.focus({ preventScroll: true });
      if (source) void lobby.refreshSource(source, checked);
    },
    dispose() {
      built?.lobby.dispose();
      built?.dialog.remove();
    },
  };
}
