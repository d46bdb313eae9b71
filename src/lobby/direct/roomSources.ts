import type { DirectProvider, DirectProviderState } from '../../page/handles/lobbyHandles';
import type { Lobby } from '../lobby';
import { show } from '../notice';
import { cardRoom } from '../outside/cardRoom';
import { deviceMode, syncDirectVisibility } from './directVisibility';

/** Attaches what brings the rooms of other devices, or takes it away. */
export function setDirect(lobby: Lobby, provider: DirectProvider | null = null): void {
  if (provider === lobby.directProvider) return;
  lobby.unsubscribeDirect?.();
  lobby.directProvider?.setVisible(false);
  lobby.directProvider = provider;
  takeState(lobby, provider?.getState());
  lobby.unsubscribeDirect =
    provider?.subscribe((state) => {
      takeState(lobby, state ?? provider.getState());
      lobby.display.direct();
    }) ?? null;
  provider?.setDiscovery(lobby.directSelected);
  syncDirectVisibility(lobby);
  lobby.display.direct();
}

function takeState(lobby: Lobby, state: DirectProviderState | undefined): void {
  lobby.directState = state ?? {};
  lobby.directOwn = cardRoom(state?.ownRoom);
}

/** Shows the rooms of the service ("world") or of other devices ("direct"). */
export function selectSource(lobby: Lobby, source: string): void {
  const { state, options, directProvider } = lobby;
  const isForced = state?.peerOnly || !options.online || deviceMode(lobby);
  const chosen = isForced ? 'direct' : source;
  if (chosen !== 'direct' && chosen !== 'world') return;
  const isDirect = chosen === 'direct';
  if (isDirect !== lobby.directSelected) cancelReconnect(lobby);
  lobby.sourceEpoch += 1;
  lobby.directSelected = isDirect;
  lobby.worldSelected = !isDirect;
  if (lobby.connectionNotice) show(lobby, '');
  if (!isDirect) lobby.country = 'all';
  directProvider?.setDiscovery(isDirect);
  syncDirectVisibility(lobby);
  lobby.display.direct();
}

function cancelReconnect(lobby: Lobby): void {
  lobby.reconnectToken += 1;
  lobby.reconnectUntil = 0;
}

/** The player goes elsewhere: neither a check of the source nor a way back into the world matters any more. */
export function cancelSourceWork(lobby: Lobby): void {
  lobby.sourceEpoch += 1;
  cancelReconnect(lobby);
}
