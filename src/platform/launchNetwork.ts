/*
 * Asks at intervals whether the network is there and tells the battle page by an event. `poll` is
 * a chain of timers: a look goes through `probe` and `look` to `check`, which picks the host, the
 * app or the service, and `settle` stores the answer and announces it. The chain begins with
 * directory looks and changes to at most three saved ones after a loss. One `flight` is shared by
 * the chain, the page's own check and the opened result dialog.
 */
import type { NetworkCheck, ProbeMode } from '../page/handles/hosts';

/**
 * The mark sits on the window itself, so a second call for the same page returns before it adds
 * listeners or timers.
 */
type GameWindow = Window & typeof globalThis & { __orvNetworkOverlay?: boolean };

/** ms between two looks while all is well. */
const INTERVAL = 10_000;
const APP_ANSWER_MS = 2500;
/** A service that was lost is looked for this often. */
const ATTEMPTS = 3;

/** Keeps an eye on the way to other players, and tells the battle page. Once for each window. */
export function watchNetwork(): void {
  const host = globalThis.OrvNetworkHost;
  const game: GameWindow = host?.game?.() ?? window;
  if (game.__orvNetworkOverlay) return;
  game.__orvNetworkOverlay = true;
  const offline = new URLSearchParams(game.location.search).get('platformMode') === 'offline';
  let available = !offline;
  let mode: ProbeMode = offline ? 'saved' : 'directory';
  let attempts = 0;
  /** The page is gone. */
  let stopped = false;
  /** A result is being read: nobody looks for others now. */
  let ended = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let flight: Promise<NetworkCheck> | null = null;

  const tell = () => {
    // Made with the constructor of the window that gets the event, which need not be the one this
    // code runs in.
    game.dispatchEvent(new game.CustomEvent('orv-launch-network', { detail: available }));
  };
  const settle = (check: NetworkCheck) => {
    if (stopped) return;
    available = check.state === 'online';
    tell();
  };
  const look = async (wanted: ProbeMode): Promise<NetworkCheck> => {
    try {
      const found = await check(game, wanted);
      settle(found);
      return found;
    } catch (error) {
      settle({ state: 'offline' });
      throw error;
    } finally {
      // Comes after an await, so `probe` has stored the promise by then, and the next probe starts
      // afresh.
      flight = null;
    }
  };
  const probe = (wanted: ProbeMode) => {
    // Whoever comes while a look is under way gets that one, even if he wanted the other mode.
    flight ??= look(wanted);
    return flight;
  };

  const isResting = () => stopped || ended || game.document.hidden;
  // Drops only the planned look; one under way still ends and, unless the page is gone, is
  // announced.
  const rest = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const wait = (duration: number) => {
    timer = setTimeout(poll, duration);
  };
  const poll = async () => {
    timer = undefined;
    if (isResting()) return;
    const began = performance.now();
    if (mode === 'saved') {
      // Counted before the answer is known, so a look that fails uses up an attempt as well.
      if (attempts >= ATTEMPTS) return;
      attempts++;
    }
    const found = await probe(mode).catch((): NetworkCheck => ({ state: 'offline' }));
    // Somebody else may have begun to wait meanwhile.
    if (isResting() || timer !== undefined) return;
    if (mode === 'saved') {
      if (available || found.stopped || attempts >= ATTEMPTS) return;
    } else if (!available) {
      mode = 'saved';
      wait(0);
      return;
    }
    // The interval runs from the start of one look to the start of the next: after an answer of 3
    // s it waits 7 s, after one of 12 s not at all.
    wait(Math.max(0, INTERVAL - (performance.now() - began)));
  };
  const resume = () => {
    const isSpent = mode === 'saved' && attempts >= ATTEMPTS;
    if (!isResting() && timer === undefined && !isSpent) wait(INTERVAL);
  };

  const result = game.document.getElementById('resultDialog');
  const onResult = async () => {
    if (!result?.hasAttribute('open')) {
      ended = false;
      return;
    }
    if (isResting()) return;
    ended = true;
    rest();
    // A look begun before the result opened is let out first. `flight` is null after it, so the
    // next line asks anew instead of joining the old one.
    await flight?.catch(() => {});
    await probe('directory').catch(() => {});
  };
  const observer = new game.MutationObserver(() => void onResult());
  if (result) observer.observe(result, { attributes: true, attributeFilter: ['open'] });
  game.document.addEventListener('visibilitychange', () => (game.document.hidden ? rest() : resume()));
  game.addEventListener('orvane-native-pause', rest);
  game.addEventListener('orvane-native-resume', resume);
  game.addEventListener(
    'pagehide',
    () => {
      stopped = true;
      rest();
      observer.disconnect();
    },
    { once: true },
  );

  // Unlike `poll`, this passes a failure on to the caller; `settle` has marked the network as
  // offline by then.
  game.OrvLaunchNetwork = { check: () => probe('directory'), available: () => available };
  tell();
  wait(offline ? 0 : INTERVAL);
}

let requests = 0;

async function check(game: GameWindow, mode: ProbeMode): Promise<NetworkCheck> {
  const { OrvNetworkHost: host, OrvaneAndroid: app } = globalThis;
  if (host?.check) return host.check(mode);
  // The number keeps a late answer to a request that was given up from being taken for the answer
  // to the next one.
  if (app?.networkCheckAsync) return askApp(game, `network_${++requests}`, mode);
  if (app?.networkCheck) return JSON.parse(app.networkCheck());
  const answer = await fetch(`/api/platform/network-check?mode=${mode}`, { cache: 'no-store' });
  return answer.json();
}

function askApp(game: GameWindow, id: string, mode: ProbeMode): Promise<NetworkCheck> {
  return new Promise((resolve, reject) => {
    const onAnswer = (event: Event) => {
      const { detail } = event as CustomEvent<NetworkCheck & { id?: unknown }>;
      if (detail?.id !== id) return;
      settle();
      resolve(detail);
    };
    const timer = setTimeout(() => {
      settle();
      reject(new Error('The app has not looked for the network in time'));
    }, APP_ANSWER_MS);
    const settle = () => {
      clearTimeout(timer);
      game.removeEventListener('orv-network-check-result', onAnswer);
    };
    // Listens before it asks, or an answer given during the call would be lost.
    game.addEventListener('orv-network-check-result', onAnswer);
    globalThis.OrvaneAndroid?.networkCheckAsync?.(id, mode);
  });
}
