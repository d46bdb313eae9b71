/*
 * Connects the page's buttons with the lobby, the battle chat, the update and the personal space,
 * and adds a microphone button, a traffic total and a button back to the last world battle. The
 * function that bindEntries returns removes just these three new elements; listeners on the
 * buttons that were there before stay. Most presses lead through openLobby or loadLobby, so the
 * lobby is built on demand if it isn't there yet.
 */
import type { SpaceModule } from '../../page/handles/lobbyHandles';
import { iconButton } from '../../page/iconButton';
import { newElement } from '../../page/newElement';
import { bindButton, element, findElement } from '../../page/pageElements';
import { reasonOf } from '../../rules/reasonOf';
import type { ChatPanel } from './battleChat';
import { openLobby, returnToLobby } from './lobbyEntry';
import { loadLobby } from './lobbyLoading';
import { rejoinWorld } from './rejoinWorld';
import { PREVIOUS_WORLD, rememberedWorld } from './rememberedWorld';
import { requestJSON } from './serviceRequests';
import { isWorldBattle, report, type WorldSession } from './worldSession';

/** Gives the page's buttons for other players their meaning. Answers what takes the new ones away. */
export function bindEntries(session: WorldSession, chat: ChatPanel): () => void {
  const world = () => void openLobby(session, 'world');
  bindButton('networkEntry', world);
  bindButton('worldBattleButton', world);
  bindButton('returnLobby', () => returnToLobby(session));
  bindButton('updateGame', updateGame);
  bindButton('personalSpaceButton', () => void openSpace(session));
  // The chat panel belongs to a world battle. Outside of one, a drill included, the same button
  // leads to the lobby.
  bindButton('chatEntry', () => (isWorldBattle(session.access) ? chat.toggle() : void openLobby(session)));
  element('networkEntryText').textContent = '世界之战';
  const messages = findElement('deploymentDialog')?.querySelector('.panel-messages');
  messages?.addEventListener('click', () => void openMessages(session));

  // Holds the place until the lobby is built. shareVoiceButtons then removes the element with this
  // id and puts the lobby's own microphone before the sound button under the same id, so id and
  // place must agree in both files.
  const microphone = iconButton({
    id: 'teamVoiceButton',
    icon: 'mic-off',
    title: '队伍麦克风',
    press: () => void openLobby(session),
  });
  microphone.classList.add('icon-only');
  element('soundToggle').before(microphone);
  const total = newElement('span', { id: 'serverTrafficTotal' });
  element('serverTraffic').after(total);
  const previous = newElement('button', { id: PREVIOUS_WORLD, type: 'button' }, '重连世界对战');
  // rememberWorld finds this button by its id and keeps it shown or hidden from now on. The first
  // state has to be set here, as the button didn't exist for earlier calls.
  previous.hidden = rememberedWorld() === null;
  previous.addEventListener('click', () => void pressPrevious(session, previous));
  element('deploymentTitle').after(previous);
  return () => {
    for (const made of [microphone, total, previous]) made.remove();
  };
}

async function openMessages(session: WorldSession): Promise<void> {
  await openLobby(session);
  const { dialog } = session;
  // The button hides what is shown already.
  if (dialog.isOpen()) {
    dialog.container.querySelector<HTMLElement>('.system-messages[aria-expanded="false"]')?.click();
  }
}

async function pressPrevious(session: WorldSession, button: HTMLButtonElement): Promise<void> {
  // Disabled so that a second press can't start another rejoin meanwhile. rejoin reports its
  // failures itself instead of throwing, so the button is enabled again after those too; without a
  // remembered room the awaited value is null and this ends at once.
  button.disabled = true;
  await rejoinWorld(session);
  button.disabled = false;
}

function updateGame(): void {
  const { OrvaneAndroid: app, OrvaneRiVoPlatform: platform, OrvaneRiVoMobile: device } = globalThis;
  if (app?.updateGame) app.updateGame();
  else if (platform?.nativeWindows && platform.updateGame) platform.updateGame();
  else location.href = `/?channel=${device?.enabled ? 'mobile' : 'desktop'}&refresh=${Date.now()}`;
}

async function openSpace(session: WorldSession): Promise<void> {
  try {
    // Loading comes first: the player is taken from the lobby's state, and the space module is
    // looked up only afterwards.
    const lobby = await loadLobby(session);
    const rooms: SpaceModule | undefined = globalThis.OrvLegacySpace;
    if (!rooms) throw new Error('空间连接失败');
    await rooms.openSpace(lobby.getState()?.player ?? '', requestSpace);
  } catch (error) {
    // Without the space the player gets the medal view, where there is one, along with the reason.
    globalThis.OrvCareer?.show('medal');
    report(session, reasonOf(error));
  }
}

async function requestSpace(route: string, method = 'GET', data?: unknown): Promise<unknown> {
  try {
    return await requestJSON(`/api/lobby${route}`, { method, data });
  } catch (error) {
    // requestJSON uses the general text for a refusal that gives no reason, so it is replaced by
    // one that names the space. Other reasons pass through. The new error has no status of its
    // own; that stays on its cause.
    throw new Error(reasonOf(error) === '连接失败' ? '空间连接失败' : reasonOf(error), { cause: error });
  }
}
