/*
 * Puts a lobby together: frame and toolbar first, then the voice that uses both, then the lobby
 * object that display, listeners and handle share. The methods of the handle are thin and mostly
 * pass that one object to functions elsewhere, so its fields are the common state. Page events
 * suspend and wake it, and a timer looks for other devices. What the wiring opens is gathered in
 * `letGo`, which `dispose` runs first.
 */
import { pageClock } from '../network/world/clock';
import { requestJSON } from '../network/world/serviceRequests';
import { deviceStorage } from '../page/deviceStorage';
import type { LobbyHandle, LobbyOptions } from '../page/handles/lobbyHandles';
import { applyDeployment } from './clicks/deploymentPush';
import { startHome } from './clicks/homeStart';
import { refreshSource } from './direct/refreshSource';
import { selectSource, setDirect } from './direct/roomSources';
import { createDisplay } from './frame/display';
import { buildFrame } from './frame/lobbyFrame';
import { wireFrame } from './frame/wireFrame';
import { createLobby, type Lobby, type Surroundings } from './lobby';
import { show } from './notice';
import { listPlayers, withdraw } from './pairing/worldAdverts';
import { suspend, wake } from './service/lobbyLife';
import { readRecentRooms } from './service/recentRooms';
import { initialize, refreshRooms } from './service/refreshRooms';
import { TeamVoice } from './voice/teamVoice';
import { buildVoiceToolbar, catchRoomVoice, followVoices, wireSpeaker } from './voice/voiceToolbar';

/** ms between two looks for other devices, in rooms of the world. */
const ADVERTS = 2400;

/** Builds a lobby into the page. It is awake at once. */
export function mountLobby(options: LobbyOptions): LobbyHandle & { getVoice(): TeamVoice } {
  const frame = buildFrame(options);
  const toolbar = buildVoiceToolbar(options.voiceToolbar);
  // Before the team's voice, which listens to the same button.
  catchRoomVoice(toolbar, () => lobby);
  const voice = new TeamVoice({
    button: toolbar.microphone,
    status: toolbar.status,
    audioParent: frame.audio,
    transportURL: `${options.apiBase ?? '/api/lobby'}/voice`,
  });
  // The display is made from the new lobby inside a callback, because the constant `lobby` cannot
  // be read before `createLobby` has returned.
  const lobby: Lobby = createLobby(options, pageSurroundings, voice, (made) =>
    createDisplay(made, frame, toolbar),
  );
  lobby.recentRooms = readRecentRooms(lobby.surroundings);
  wireSpeaker(lobby, toolbar);
  const letGo = [...wirePage(lobby), wireFrame(lobby, frame), followVoices(lobby, frame)];

  // Whoever waits for the lobby hears of a failure; here it only shows.
  initialize(lobby).catch(() => {});
  if (!lobby.options.online) selectSource(lobby, 'direct');
  setDirect(lobby, options.direct);
  lobby.display.direct();
  wake(lobby);
  return {
    suspend: (rest) => suspend(lobby, rest),
    wake: () => wake(lobby),
    setDirect: (provider) => setDirect(lobby, provider),
    selectSource: (source) => selectSource(lobby, source),
    refreshSource: (source, checked) => refreshSource(lobby, source, checked),
    showNotice: (text, connection) => show(lobby, text, connection),
    refresh: () => refreshRooms(lobby, { reset: true, strict: true }),
    startHome: (preferences, current) => startHome(lobby, preferences, current),
    applyDeployment: (preferences, timeout) => applyDeployment(lobby, preferences, timeout),
    get ready() {
      // A getter, so each reading calls `initialize` again; unlike the call during mounting, it
      // hands a failure on to whoever awaits it.
      return initialize(lobby);
    },
    requests: frame.requests,
    getState: () => lobby.state,
    getVoice: () => voice,
    dispose() {
      // The listeners go first: a page that is shown again halfway through would otherwise wake a
      // lobby that is being taken apart. `disposed` is set before `suspend`, so whatever that call
      // sets off already finds the mark.
      for (const release of letGo) release();
      withdraw(lobby);
      lobby.disposed = true;
      suspend(lobby);
      lobby.unsubscribeDirect?.();
      for (const card of frame.directCards.values()) card.remove();
      voice.dispose();
      lobby.display.dispose();
    },
  };
}

const pageSurroundings: Surroundings = {
  clock: pageClock,
  request: requestJSON,
  // A function and not a value, because the page can be hidden or shown at any time after
  // mounting.
  isHidden: () => document.hidden,
  storage: deviceStorage,
};

/** The lobby rests whenever nobody can look at it. */
function wirePage(lobby: Lobby): (() => void)[] {
  const adverts = lobby.surroundings.clock.every(ADVERTS, () => void listPlayers(lobby));
  // Gives back the release for what it adds. Both calls need the same `work`, since a listener is
  // removed only by the very function that was added.
  const listen = (target: EventTarget, type: string, work: () => void) => {
    target.addEventListener(type, work);
    return () => target.removeEventListener(type, work);
  };
  return [
    adverts.stop,
    listen(window, 'orv-room-source', () => void listPlayers(lobby)),
    listen(document, 'visibilitychange', () => (document.hidden ? suspend(lobby) : wake(lobby))),
    listen(window, 'orvane-native-pause', () => suspend(lobby)),
    listen(window, 'orvane-native-resume', () => wake(lobby)),
  ];
}
