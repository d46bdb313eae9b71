/*
 * Runs watchNetwork against a made-up battle page on fake timers and checks when it asks for the
 * network and what it tells the page. `open` builds the page, puts it behind a stubbed
 * OrvNetworkHost and starts the watch; each question lands in `asked` with its mode and second.
 * The tests steer the answers through `state` and `delay`, which are set back before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchNetwork } from './launchNetwork';

/** A battle page, as far as the overlay touches it. */
class FakeGame extends EventTarget {
  readonly CustomEvent = CustomEvent;
  /**
   * No result dialog is found here, so the watch doesn't call `observe`, and the observer below
   * can do without it.
   */
  readonly document = Object.assign(new EventTarget(), { hidden: false, getElementById: () => null });
  readonly MutationObserver = class {
    disconnect() {}
  };
  readonly location: { search: string };
  OrvLaunchNetwork?: { check(): Promise<unknown>; available(): boolean };

  constructor(search: string) {
    super();
    this.location = { search };
  }
}

/** What is asked, with its second. */
let asked: string[];
let state: string;
/** ms that an answer takes. */
let delay: number;

beforeEach(() => {
  vi.useFakeTimers();
  [asked, state, delay] = [[], 'online', 0];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function open(search = ''): FakeGame {
  const game = new FakeGame(search);
  const began = Date.now();
  const check = async (mode: string) => {
    asked.push(`${mode} ${Math.round((Date.now() - began) / 1000)}`);
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
    return { state };
  };
  vi.stubGlobal('OrvNetworkHost', { game: () => game, check });
  watchNetwork();
  return game;
}

test('a network that works is looked at every ten seconds, and one that is lost three times more', async () => {
  const game = open();
  const heard: unknown[] = [];
  // Added after `open`, so the announcement made at the start isn't heard: the six entries belong
  // to the six looks.
  game.addEventListener('orv-launch-network', (event) => heard.push((event as CustomEvent).detail));
  await vi.advanceTimersByTimeAsync(21_000);
  state = 'offline';
  await vi.advanceTimersByTimeAsync(100_000);
  const saved = ['saved 30', 'saved 40', 'saved 50'];
  // The loss at second 30 brings the first saved look at once, so 30 stands there twice.
  expect(asked).toEqual(['directory 10', 'directory 20', 'directory 30', ...saved]);
  expect(heard).toEqual([true, true, false, false, false, false]);
  // The three saved looks are spent, so coming back plans no other.
  game.dispatchEvent(new Event('orvane-native-resume'));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(asked).toHaveLength(6);
});

test('an answer that takes longer is followed by the next look at once, and shared by whoever asks', async () => {
  delay = 12_000;
  const game = open();
  await vi.advanceTimersByTimeAsync(11_000);
  const check = game.OrvLaunchNetwork?.check();
  await vi.advanceTimersByTimeAsync(12_000);
  expect(await check).toEqual({ state: 'online' });
  // The check at second 11 joins the look begun at 10. Its answer comes at 22, past the ten
  // seconds, so the next look follows without a pause.
  expect(asked).toEqual(['directory 10', 'directory 22']);
});

test('a page that plays alone looks at once; a hidden one waits, and a second overlay does nothing', async () => {
  const game = open('?platformMode=offline');
  expect(game.OrvLaunchNetwork?.available()).toBe(false);
  watchNetwork();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toEqual(['saved 0']);

  const hidden = open();
  hidden.document.hidden = true;
  hidden.document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toEqual(['saved 0']);
});
