import { RequestFailure, statusOf } from '../../network/world/serviceRequests';
import type { Lobby } from '../lobby';
import type { LobbyState } from '../lobbyTypes';
import { readState } from '../outside/readState';

const RENEWAL = 3000;

/**
 * Asks the lobby service. When it has forgotten the player, his session is renewed: a question about rooms has its
 * answer then, everything else he has to do again, because the rooms may look different.
 */
export async function request(
  lobby: Lobby,
  route: string,
  method = 'GET',
  data?: unknown,
  timeout?: number,
): Promise<unknown> {
  const { apiBase, online } = lobby.options;
  if (!online) throw new RequestFailure('世界服务未连接，请使用直连或返回单机', true);
  try {
    return await lobby.surroundings.request(apiBase + route, { method, data, timeout });
  } catch (failure) {
    if (statusOf(failure) !== 401 || route === '/session' || lobby.disposed) throw failure;
    const state = await renewSession(lobby, timeout ?? RENEWAL);
    if (route.startsWith('/rooms') && method === 'GET') return state;
    throw new RequestFailure('大厅已恢复，请重新选择房间或席位', false, 409);
  }
}

/** One request at a time, whoever needs it. Nothing when the lobby is gone by then. */
export function renewSession(lobby: Lobby, timeout = RENEWAL): Promise<LobbyState | null> {
  lobby.renewingSession ??= openSession(lobby, timeout).finally(() => {
    lobby.renewingSession = null;
  });
  return lobby.renewingSession;
}

async function openSession(lobby: Lobby, timeout: number): Promise<LobbyState | null> {
  const { options, surroundings } = lobby;
  const answer = await surroundings.request(`${options.apiBase}/session`, {
    method: 'POST',
    data: {},
    timeout,
  });
  if (lobby.disposed) return null;
  void globalThis.OrvaneRiVoPersonal?.flushAccount?.();
  const state = readState(answer);
  if (lobby.state && lobby.state.player !== state.player) forgetPlayer(lobby);
  return state;
}

function forgetPlayer(lobby: Lobby): void {
  lobby.cursor = '';
  lobby.seatIntent = null;
  lobby.seatPending = null;
  lobby.selection.clear();
  lobby.openedRoom = '';
  lobby.observedRoom = '';
  lobby.voice.stop();
}
