/*
 * Sets up battles between devices on a battle page that already stands. installNative makes an
 * owner from the app and passes it to install, which checks the page and the owner's info before
 * it changes anything there. createInstallation then keeps the session's former members and builds
 * the client, the provider and the offline lobby around them, and only after that does
 * patchSession overwrite the session. Opening, listening and disposing share the one Installation
 * object that comes out of this.
 */
import type { GameBridge } from '../../../network/gameBridge';
import { OrvaneRiVoWire } from '../../../network/wire/wireModule';
import { LOBBY_DIALOG } from '../../../network/world/lobbyDialog';
import { isOpen } from '../../../page/dialogs';
import type { DirectGame } from '../../../page/handles/hostModules';
import type { NetworkSessionApi } from '../../../page/handles/sessionHandles';
import { newElement } from '../../../page/newElement';
import { findElement } from '../../../page/pageElements';
import { roomMode, setRoomMode } from '../../../page/roomMode';
import { type DirectOwner, isAllowed } from '../directOwner';
import { type Environment, pageEnvironment } from '../environment';
import type { DirectGameClient } from '../game/clientTypes';
import { createDirectClient } from '../game/directGameClient';
import { createDirectProvider, type DirectPlayProvider } from '../provider/directProvider';
import { createNearbyBridge } from '../provider/nearbyBridge';
import { createResume } from '../resume/resumeHelper';
import { clientListener } from './clientListener';
import { directAppearance, directProfile, directSettings, isOccupied } from './directPreferences';
import { nativeOwner } from './nativeOwner';
import { createOfflineLobby, type OfflineLobby } from './offlineLobby';
import { keepOwn, type OwnSession, patchSession } from './sessionPatch';
import { createStoppedBattle, type StoppedBattle } from './stoppedBattle';

export interface InstalledDirect {
  client: DirectGameClient;
  /** Leads the player to the rooms. */
  open: NetworkSessionApi['open'];
  owner: DirectOwner;
  provider: DirectPlayProvider;
}

export interface InstallOptions {
  owner: DirectOwner;
  /** Where the files of direct play are; it ends with a slash. */
  base: string;
  environment?: Environment;
}

interface Installation extends Omit<InstalledDirect, 'open'> {
  /**
   * The session's members as they were before patchSession; calls that belong to the page's former
   * session go through here.
   */
  own: OwnSession;
  bridge: GameBridge;
  environment: Environment;
  /** The page has no services to ask. */
  offline: boolean;
  lobby: OfflineLobby;
  stopped: StoppedBattle;
  /**
   * Set by api.dispose and read by openRooms, so a press that comes later opens nothing.
   */
  disposed: boolean;
}

/** Engines up to this one need another build of the battle. */
const OLD_ENGINE = 84;

/** The app calls it once the battle page stands. */
export function installNative(base: string): InstalledDirect | null | undefined {
  const app = globalThis.OrvaneAndroid;
  const owner = nativeOwner(app);
  if (!owner) return null;
  // The app is told before install runs, so the preference is set even when install then returns
  // null or undefined.
  app?.directPreference?.('true');
  return install({ base, owner });
}

/** Attaches battles between devices to the battle page. Nothing happens on a page without one, or twice. */
export function install({
  owner,
  base,
  environment = pageEnvironment,
}: InstallOptions): InstalledDirect | null | undefined {
  const game = globalThis.OrvDirectGame as (DirectGame & { direct?: InstalledDirect }) | undefined;
  const { api, bridge } = game ?? {};
  // undefined means that the page lacks the game, its api or its bridge; null, two lines on, means
  // that the owner doesn't report direct play as available.
  if (!game || !api || !bridge) return undefined;
  // A second call gets the first installation back, and the owner and base it was given are
  // ignored.
  if (game.direct) return game.direct;
  if (owner.info().available !== true) return null;

  const styles = newElement('link', { rel: 'stylesheet', href: `${base}direct.css` });
  document.head.append(styles);
  const page = createInstallation(owner, base, environment, game, api, bridge as GameBridge);
  const { client, provider, own, lobby } = page;
  const open: NetworkSessionApi['open'] = (source, checked) => openRooms(page, source, checked);
  const hide = () => {
    page.stopped.hide();
    provider.setVisible(false);
  };
  // Must come after createInstallation, where keepOwn binds the former members. In the other order
  // own.open would be the new open, and openRooms would call itself without end.
  patchSession(api, { game, client, own, open, hide });
  const stopListening = listen(page);
  // Replaces the session's dispose. own.dispose was bound before this assignment, so the call at
  // the end reaches the former one and not this function again.
  api.dispose = () => {
    page.disposed = true;
    provider.dispose();
    lobby.dispose();
    page.stopped.hide();
    client.dispose();
    page.nearby.dispose();
    styles.remove();
    stopListening();
    own.dispose?.();
  };
  bindEntries(page, open);
  game.direct = { client, open, owner, provider };
  return game.direct;
}

function createInstallation(
  owner: DirectOwner,
  base: string,
  environment: Environment,
  game: DirectGame,
  api: NetworkSessionApi,
  bridge: GameBridge,
): Installation & { nearby: ReturnType<typeof createNearbyBridge> } {
  const own = keepOwn(api);
  // Only a strict true counts; a page without the platform object is taken to be online.
  const offline = globalThis.OrvaneRiVoPlatform?.offline === true;
  const occupied = () => isOccupied(own);
  const nearby = owner.nearby ?? createNearbyBridge(globalThis.OrvaneAndroid, environment);
  const resume = createResume();
  // api.open is looked up when the button is pressed. By then patchSession has replaced it, so the
  // way back runs through openRooms, to the direct rooms if no mode is set.
  const stopped = createStoppedBattle(() => void api.open(roomMode() ?? 'direct'));
  // True only while beforeStart runs. The replaced provider.stopVoice reads it and then leaves the
  // voice on.
  let isStarting = false;
  const client: DirectGameClient = createDirectClient({
    resume,
    saveFailed: () => bridge.status('直连', '本机无法保存直连进度'),
    bridge,
    keys: game.keys ?? [],
    wire: OrvaneRiVoWire,
    rules: owner.info().rules,
    environment,
    appearance: () => directAppearance(bridge, offline),
    // The owner's permission is needed in each case. An occupied page refuses only a client that
    // is not active, so a running direct battle isn't stopped by that check.
    permitted: () => isAllowed(owner.info()) && (client.active || !occupied()),
    hmac: owner.hmac,
    decodeFrames: true,
    codecWorker: () => new Worker(`${base}codec.js`),
    authorityWorker: () => new Worker(`${base}${authorityFile(navigator.userAgent)}`),
    // As they were before: the members of today would close the room that is just beginning.
    beforeStart() {
      // The flag covers what the next two calls do before they return. Work they put off until
      // later would find it false again and could end the voice.
      isStarting = true;
      own.suspend?.(false);
      own.leaveBattle?.();
      isStarting = false;
    },
    prepareDisplay: () => bridge.prepareNetwork(),
    listener: clientListener(bridge, offline, stopped, () => provider),
  });
  // The client needs the provider and the provider needs the client. The client's listener
  // therefore gets a function that returns the provider; calling it before this line has run would
  // throw.
  const provider = createDirectProvider({
    resume,
    client,
    nearby,
    owner,
    profile: () => directProfile(bridge),
    settings: () => directSettings(bridge, environment.crypto),
    occupied,
    environment,
  });
  // Taken out before the member is replaced, because the new function would otherwise call itself.
  const { stopVoice } = provider;
  // The lobby silences whoever leaves it. Players who go into battle together go on talking.
  provider.stopVoice = () => {
    if (!isStarting) stopVoice();
  };
  // The offline lobby calls provider.mountLobby when it is first opened and throws if that gives
  // nothing, so the page's own function has to be in place by then.
  const mountLobby = globalThis.OrvLegacyLobby?.mountLobby;
  if (mountLobby) provider.mountLobby = mountLobby;
  api.setDirect?.(provider);
  const lobby = createOfflineLobby(bridge, client, provider);
  const parts = { client, owner, provider, own, bridge, environment, offline, lobby, stopped, nearby };
  return { ...parts, disposed: false };
}

/**
 * Picks the worker file from the major version in the user agent. "Chrome/84.0" gives 84 and the
 * legacy file, "Chrome/85.0" the ordinary one. A text without Chrome or Chromium in it also gets
 * the ordinary file.
 */
export function authorityFile(userAgent: string): string {
  const version = /Chrom(?:e|ium)\/(\d+)\./.exec(userAgent)?.[1];
  return version && Number(version) <= OLD_ENGINE ? 'authority-legacy.js' : 'authority.js';
}

async function openRooms(page: Installation, source?: string, checked?: unknown): Promise<void> {
  const { client, provider, offline, lobby, own, owner, environment } = page;
  if (page.disposed || environment.isHidden()) return;
  page.stopped.hide();
  // A page without services has no world rooms, so 'world' is treated there like any other source
  // and the mode becomes 'direct'.
  const isWorld = source === 'world' && !offline;
  // A room with company is not offered to the whole world by a press that was meant for other rooms.
  const stays = isWorld && roomMode() !== 'world' && provider.hasCompany();
  // With the mode at 'direct', company in the room and 'world' pressed, stays is true and the mode
  // remains 'direct'. Otherwise the event goes out last, so its listeners already read the new
  // mode.
  if (!stays) {
    setRoomMode(isWorld ? 'world' : 'direct');
    provider.setWorld?.(isWorld);
    environment.events.dispatchEvent(new Event('orv-room-source'));
  }
  if (offline) {
    lobby.open(source, checked);
  } else {
    await own.open?.(source, checked);
    // Read from the page after the wait, because own.open can end without the dialog being open.
    provider.setVisible(isOpen(LOBBY_DIALOG));
    if (stays && !client.active) own.report?.('请先离开当前房间再切换');
  }
  // A press for the direct rooms asks for no new policy; other sources do so after the rooms have
  // been opened, so a slow answer doesn't hold them up.
  if (source === 'direct' || !owner.refresh) return;
  try {
    await owner.refresh();
    if (!isAllowed(owner.info())) provider.revoke();
  } catch {
    // What was allowed stays so until somebody says otherwise.
  }
}

/** Whoever looks away closes his waiting room; a battle is saved and goes on. */
function listen({ client, provider, environment }: Installation): () => void {
  const pause = () => {
    // A pause that arrives while audio is still pending changes nothing: voice, room and battle
    // stay as they are.
    if (provider.getState().audio?.pending) return;
    provider.stopVoice();
    provider.setVisible(false);
    if (client.active) client.checkpoint();
    else client.leaveBattle();
  };
  const hidden = () => environment.isHidden() && pause();
  // When the page goes away the battle is left in any case, without the checkpoint that pause
  // makes.
  const leave = () => client.leaveBattle();
  const { events } = environment;
  events.addEventListener('orvane-native-pause', pause);
  events.addEventListener('pagehide', leave);
  document.addEventListener('visibilitychange', hidden);
  // Removal works only with the same function objects that were added, so they are held in this
  // closure. api.dispose calls the result.
  return () => {
    events.removeEventListener('orvane-native-pause', pause);
    events.removeEventListener('pagehide', leave);
    document.removeEventListener('visibilitychange', hidden);
  };
}

function bindEntries({ client, offline }: Installation, open: NetworkSessionApi['open']): void {
  for (const id of ['launchNearby', 'nearbyBattleButton']) findElement(id)?.removeAttribute('hidden');
  for (const id of ['networkEntry', 'returnLobby']) {
    const button = findElement(id);
    if (button) button.onclick = () => void open('world');
  }
  const chat = findElement('chatEntry');
  // Read before the handler is replaced, so that the chat entry still does its former work while
  // no direct battle is on.
  const previous = chat?.onclick;
  if (!chat) return;
  // An ordinary function and not an arrow, so that the former handler gets the same this. open
  // without a source leads to the direct rooms.
  chat.onclick = function (this: GlobalEventHandlers, event) {
    if (client.active || offline) void open();
    else previous?.call(this, event);
  };
}
