import { failureWords } from '../../direct/client/failureWords';
import type { DirectProvider } from '../../page/handles/lobbyHandles';
import type { Lobby } from '../lobby';
import { show } from '../notice';

/** Runs one operation of the player's device at a time: a second press is dropped. */
export async function directAction(
  lobby: Lobby,
  action: (provider: DirectProvider) => unknown,
): Promise<void> {
  const { directProvider } = lobby;
  if (!directProvider || lobby.directBusy) return;
  lobby.directBusy = true;
  lobby.display.direct();
  try {
    await action(directProvider);
  } catch (failure) {
    show(lobby, failureWords(failure) || '直连操作失败');
  } finally {
    lobby.directBusy = false;
    lobby.display.direct();
  }
}
