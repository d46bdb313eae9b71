import { syncDirectVisibility } from '../direct/directVisibility';
import { isResting, type Lobby } from '../lobby';
import type { LobbyState } from '../lobbyTypes';
import { readState } from '../outside/readState';
import { renewSession, request } from './lobbyRequest';
import { render } from './render';

export interface RefreshOptions {
  /** The page after the one that is shown. */
  advance?: boolean;
  /** The first page. */
  reset?: boolean;
  /** The caller waits for this very answer, and wants to know of a failure. */
  strict?: boolean;
  /** Whether it still matters. */
  current?: () => boolean;
  /** ms. */
  timeout?: number;
}

const FIRST_SESSION = 2000;
const USUAL_LOAD = 4500;
const REPAIR_PAUSE = 8000;
/** While the player wants to come back into his room at once. */
const QUICK_REPAIR_PAUSE = 1800;

/** The player's first session. Fails when the service does: whoever starts a battle then does so without it. */
export function initialize(lobby: Lobby): Promise<void> {
  if (!lobby.options.online) {
    lobby.display.direct();
    return Promise.resolve();
  }
  if (!lobby.initialized || lobby.initializationFailed) {
    lobby.initializationFailed = false;
    lobby.initialized = openFirstSession(lobby);
  }
  return lobby.initialized;
}

async function openFirstSession(lobby: Lobby): Promise<void> {
  const epoch = lobby.refreshEpoch;
  try {
    const state = await renewSession(lobby, FIRST_SESSION);
    if (state && !lobby.disposed && lobby.refreshEpoch === epoch) render(lobby, state);
  } catch (failure) {
    lobby.initializationFailed = true;
    if (!lobby.disposed) loseConnection(lobby);
    throw failure;
  }
}

/**
 * Loads a page of rooms and shows it. Answers whether the player has his home room; nothing when the answer came too
 * late to count.
 */
export function refreshRooms(lobby: Lobby, options: RefreshOptions = {}): Promise<boolean | undefined> {
  if (isResting(lobby)) return Promise.resolve(undefined);
  syncDirectVisibility(lobby);
  if (!lobby.options.online) {
    lobby.display.direct();
    return Promise.resolve(undefined);
  }
  const { reset = false, strict = false } = options;
  if (lobby.loading && !strict && (!reset || lobby.busy)) return lobby.loading.catch(() => undefined);
  const load = loadPage(lobby, options).finally(() => {
    if (lobby.loading === load) lobby.loading = null;
  });
  lobby.loading = load;
  return load;
}

async function loadPage(lobby: Lobby, options: RefreshOptions): Promise<boolean | undefined> {
  const {
    advance = false,
    reset = false,
    strict = false,
    current = () => true,
    timeout = FIRST_SESSION,
  } = options;
  const cursor = reset ? '' : (advance && lobby.state?.next) || lobby.cursor;
  lobby.refreshEpoch += 1;
  const epoch = lobby.refreshEpoch;
  const counts = () => !lobby.disposed && lobby.refreshEpoch === epoch && current();
  try {
    const query = cursor ? `?before=${encodeURIComponent(cursor)}` : '';
    const answer = await request(lobby, `/rooms${query}`, 'GET', undefined, strict ? timeout : USUAL_LOAD);
    const page = readState(answer);
    const repaired = !page.homeRoom && counts() ? await repairHome(lobby, timeout) : null;
    if (!counts()) return undefined;
    const state = repaired ?? page;
    if (!repaired && cursor && state.rooms.length === 0 && !state.next) {
      // The player has gone on to a page that is no more. This load must not wait for itself.
      lobby.loading = null;
      return await refreshRooms(lobby, { reset: true, strict, current, timeout });
    }
    lobby.cursor = repaired ? '' : cursor;
    render(lobby, state);
    return state.homeRoom !== null;
  } catch (failure) {
    if (counts()) loseConnection(lobby);
    if (strict) throw failure;
    return undefined;
  }
}

/** A new session brings a home room that the service has lost. */
async function repairHome(lobby: Lobby, timeout: number): Promise<LobbyState | null> {
  const { worldSelected, suspended, options, surroundings, reconnectUntil } = lobby;
  const now = surroundings.clock.now();
  if (!worldSelected || !options.isDirectVisible() || suspended || now < lobby.repairAfter) return null;
  lobby.repairAfter = now + (reconnectUntil ? QUICK_REPAIR_PAUSE : REPAIR_PAUSE);
  if (lobby.worldConnection !== 'missing') {
    lobby.worldConnection = 'missing';
    lobby.display.direct();
  }
  const state = await renewSession(lobby, timeout).catch(() => null);
  return state?.homeRoom ? state : null;
}

function loseConnection(lobby: Lobby): void {
  lobby.worldConnection = 'failed';
  lobby.display.direct();
}
