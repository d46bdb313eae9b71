import { RequestFailure } from '../../network/world/serviceRequests';
import type { AccessTicket } from '../../page/handles/sessionHandles';
import { fieldsOf } from '../../rules/outsideRecord';
import type { Lobby } from '../lobby';
import { idOf } from '../outside/members';
import { readState } from '../outside/readState';
import { request } from '../service/lobbyRequest';
import { initialize, refreshRooms } from '../service/refreshRooms';
import { enterBattle, render } from '../service/render';
import { applyDeployment } from './deploymentPush';

/** ms: whoever wants to fight doesn't wait long for a service that is away. */
const LOBBY_ANSWER_MS = 2000;

/** Starts a battle in the player's own room. It stops quietly when he no longer wants it, as `current` says. */
export async function startHome(lobby: Lobby, preferences: object, current = () => true): Promise<void> {
  await initialize(lobby);
  if (!lobby.options.online) throw new RequestFailure('世界服务未连接，请返回战前开战或加入直连房间', true);
  if (!current()) return;
  await refreshRooms(lobby, { reset: true, strict: true });
  if (!current()) return;
  const { state } = lobby;
  const home = state?.homeRoom;
  if (!home || home.host !== state.player) throw new RequestFailure('自己的房间尚未就绪，请稍后重试', true);
  if (home.localMode && home.state === 'drill') {
    const answer = await post(lobby, home.id, 'close-drill', LOBBY_ANSWER_MS);
    if (!current()) return;
    lobby.refreshEpoch += 1;
    lobby.loading = null;
    // The page closes this drill itself, by starting the next battle.
    lobby.retainedDrill = null;
    render(lobby, readState(answer));
  } else if (home.state !== 'waiting') {
    throw new RequestFailure('联机作战正在进行，请先返回战局', false);
  }
  if (!current()) return;
  await applyDeployment(lobby, preferences, LOBBY_ANSWER_MS);
  if (!current()) return;
  const answer = await post(lobby, home.id, 'start', LOBBY_ANSWER_MS);
  if (current()) await takeStart(lobby, answer, home.id);
}

/** "开战" on the card of a room. */
export async function startRoom(lobby: Lobby, id: string): Promise<void> {
  const home = lobby.state?.homeRoom;
  if (home?.id !== id) {
    const answer = await post(lobby, id, 'start');
    const { room } = fieldsOf(answer);
    await takeStart(lobby, answer, idOf(room) || idOf(fieldsOf(room).id));
  } else if (lobby.options.onStartHome) await lobby.options.onStartHome(home.settings);
  else await startHome(lobby, home.settings);
}

/** Shows the room as it is now, and takes the player into its battle unless that has brought him there already. */
async function takeStart(lobby: Lobby, answer: unknown, room: string): Promise<void> {
  const { onBattle, onStart } = lobby.options;
  render(lobby, readState(answer));
  if (fieldsOf(answer).local || !onBattle) await onStart?.(answer as AccessTicket);
  else if (lobby.openedRoom !== room) enterBattle(lobby, room);
}

function post(lobby: Lobby, room: string, action: string, timeout?: number): Promise<unknown> {
  return request(lobby, `/rooms/${encodeURIComponent(room)}/${action}`, 'POST', {}, timeout);
}
