/*
 * Sets up the battle page for play without a session. `mountInfo` ties the bridge to the platform
 * and starts the counters; `mountOffline` builds on it, turns the entries to other players into
 * ways to the offline panel, and returns a session object that reports no players and no traffic.
 * Commands given to that object go to the bridge as local ones, so the page can use it much like a
 * real session.
 */
import type { GameBridge } from '../network/gameBridge';
import type { NetworkSessionApi } from '../page/handles/sessionHandles';
import { iconButton } from '../page/iconButton';
import { bindButton, findElement } from '../page/pageElements';
import { writeReadout } from '../page/writeChanges';
import type { Packet } from '../records/orderPackets';
import { takeDeployment } from './deploymentHandover';
import { goOnline } from './leaveGame';
import { interestBlock, NO_NOTICES, openOfflinePanel } from './offlinePanel';
import type { PlatformPage } from './platformPage';
import { openCounter, wish } from './wishCounter';

const ENTRIES = ['networkEntry', 'worldBattleButton', 'returnLobby', 'chatEntry'];
const NO_SERVER = '服务器暂未连接，可返回战前进行单机游戏';

/** The battle page stands: it gets the choices that another page has left, and the counters run. */
export function mountInfo(platform: PlatformPage, bridge: GameBridge): void {
  // Comes before anything can open the offline panel, which reads the bridge from the platform.
  platform.bridge = bridge;
  takeDeployment(platform);
  document.body.classList.toggle('orv-offline', platform.modes.offline);
  // One listener on the document also serves the wish buttons that are built later, in the rooms
  // and in the panel. A second call of `mountInfo` would add another, and a click would then call
  // `wish` twice.
  document.addEventListener('click', ({ target }) => {
    if (target instanceof Element && target.closest('[data-orv-interest]')) void wish(platform);
  });
  void openCounter(platform);
}

/** In the place of a session: whatever leads to other players says why there are none. */
export function mountOffline(platform: PlatformPage, bridge: GameBridge): Partial<NetworkSessionApi> {
  mountInfo(platform, bridge);
  showRooms(platform);
  for (const id of ENTRIES) bindButton(id, () => openOfflinePanel(platform));
  writeReadout('networkEntryText', '世界之战');
  writeReadout('serverLatency', '单机');
  // From a folder no other build can be opened, so the button is left as the page has it.
  if (!platform.modes.fromFolder) {
    bindButton('updateGame', () => goOnline(platform, false));
    findElement('updateGame')?.removeAttribute('hidden');
  }
  addVoiceButton();
  // A drill that was saved before goes on here: it needs nobody else.
  const send = (command: Packet) => bridge.sendLocal(command);
  return {
    active: false,
    ready: false,
    getState: () => ({ status: 'offline' }),
    open: () => openOfflinePanel(platform, NO_SERVER),
    send,
    clearSignal: (markerId) => send({ type: 'battle.clear-map', markerId }),
    // Without a handler, or when it returns nothing, the tap counts as ignored, so the caller gets
    // an object either way.
    order: (...tap) => globalThis.OrvDirectGame?.order?.(send, ...tap) ?? { kind: 'ignored' },
    // `room` stands after the spread, so it replaces a room that `access` may bring.
    replayLocal: (access) => void bridge.startLocal({ ...access, room: 'local-rematch' }),
    getTraffic: () => ({ uploadBytesPerSecond: 0, downloadBytesPerSecond: 0, bufferedBytes: 0 }),
    getPlayer: () => null,
    tick() {},
    syncDeployment() {},
    leaveBattle() {},
    // Takes the panel out of the page; a later opening would build a new one.
    dispose: () => findElement('offlineWorld')?.remove(),
  };
}

function showRooms(platform: PlatformPage): void {
  const rooms = findElement('deploymentRooms');
  // The attribute counts by being there, even when it is empty.
  if (rooms?.dataset.messagesOnly !== undefined) {
    rooms.textContent = '暂无房间消息';
  } else if (rooms) {
    rooms.classList.add('orv-offline-room');
    rooms.replaceChildren(interestBlock());
  }
  const notices = findElement('deploymentDialog')?.querySelector<HTMLElement>('.panel-messages');
  // Assigned, not added: it takes the place of an earlier `onclick`.
  if (notices) notices.onclick = () => openOfflinePanel(platform, NO_NOTICES);
}

function addVoiceButton(): void {
  // A button that is there already is left alone, so a second call adds no twin. Without a sound
  // toggle to stand before, the new one doesn't get into the page.
  if (findElement('teamVoiceButton')) return;
  const button = iconButton({ id: 'teamVoiceButton', icon: 'mic-off', title: '单机 · 语音未开启' });
  button.classList.add('icon-only');
  button.disabled = true;
  button.setAttribute('aria-pressed', 'false');
  findElement('soundToggle')?.before(button);
}
