import type { LobbyHandle, MountLobby } from '../../page/handles/lobbyHandles';
import { element, findElement } from '../../page/pageElements';
import { roomMode } from '../../page/roomMode';
import { RequestFailure } from './serviceRequests';
import type { WorldSession } from './worldSession';

/** ms that direct play has to bring a lobby of its own along. */
const OWN_LOBBY = 350;

/** Builds the lobby into its dialog, and waits until its service has answered. */
export async function loadLobby(session: WorldSession): Promise<LobbyHandle> {
  const lobby = await mountedLobby(session);
  await lobby.ready;
  return lobby;
}

/** Builds the lobby, once. Other devices can be found in it without any service. */
export function mountedLobby(session: WorldSession): Promise<LobbyHandle> {
  session.loading ??= mount(session).catch((error) => {
    session.loading = null;
    throw error;
  });
  return session.loading;
}

async function mount(session: WorldSession): Promise<LobbyHandle> {
  const mountLobby = session.direct?.mountLobby ?? (await findLobby(session));
  const { lobbyOptions, direct, dialog } = session;
  if (!lobbyOptions || session.disposed) throw new RequestFailure('连接已取消', true);
  const lobby = mountLobby({ ...lobbyOptions, ...(direct && { direct }) });
  session.lobby = lobby;
  element('mapShell').append(lobby.requests);
  shareVoiceButtons(session);
  if (direct && dialog.isOpen() && roomMode()) {
    lobby.selectSource('direct');
    dialog.showLobby(true);
  }
  return lobby;
}

async function findLobby(session: WorldSession): Promise<MountLobby> {
  await new Promise<void>((resolve) => {
    session.directArrived = resolve;
    session.clock.after(OWN_LOBBY, resolve);
  });
  const found = session.direct?.mountLobby ?? globalThis.OrvLegacyLobby?.mountLobby;
  if (!found) throw new RequestFailure('网络连接失败', true);
  return found;
}

/** The lobby's buttons for the team's voice also show in the battle and beside the choices before it. */
function shareVoiceButtons(session: WorldSession): void {
  const { voiceToolbar } = session.dialog;
  const microphone = voiceToolbar.querySelector<HTMLButtonElement>('.microphone');
  const mirrorButton = globalThis.OrvLegacyLobby?.mirrorButton;
  if (!microphone || !mirrorButton) return;
  const mirror = (source: HTMLElement | null, target: Element | null | undefined) => {
    if (!source || !(target instanceof HTMLElement)) return;
    session.mirrors.push(mirrorButton(source, target));
    target.hidden = false;
  };
  const inLobby = microphone.cloneNode() as HTMLButtonElement;
  inLobby.className = 'panel-microphone';
  inLobby.removeAttribute('id');
  microphone.before(inLobby);
  mirror(microphone, inLobby);
  const panel = findElement('deploymentDialog')?.querySelector('.panel-toolbar');
  mirror(microphone, panel?.querySelector('.panel-microphone'));
  mirror(voiceToolbar.querySelector<HTMLElement>('.speaker'), panel?.querySelector('.panel-speaker'));
  findElement('teamVoiceButton')?.remove();
  microphone.id = 'teamVoiceButton';
  element('soundToggle').before(microphone);
}
