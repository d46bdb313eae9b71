/*
 * Plays a muted, looping film behind the launch dialog and lets the caller wait briefly for it.
 * Either the playing event settles the wait and swaps the body's class, or a failure, an expired
 * wait, a closed dialog or a page going out of sight runs stop. Both ways resolve the same
 * promise, so waiting for it never rejects. Once stopped, the film can't be started again through
 * this handle.
 */
import { isOpen } from '../page/dialogs';
import { findElement } from '../page/pageElements';
import type { PlatformPage } from './platformPage';

/** A film behind the launch dialog, which waits a moment for it. */
export interface LaunchIntro {
  /** Done when the film plays, or won't. */
  whenReady(): Promise<void>;
  stop(): void;
}

const ADDRESS = './assets/launch-intro.mp4';
/** ms that the dialog waits. */
const FILM_START_MS = 5000;
const PENDING = 'launch-intro-pending';
const PLAYING = 'launch-intro-playing';

export function prepareIntro({ modes }: PlatformPage): LaunchIntro {
  const launch = findElement('launchDialog');
  const wantsCalm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  if (!launch || typeof AbortController !== 'function' || wantsCalm) {
    return { whenReady: async () => {}, stop() {} };
  }
  const { classList } = document.body;
  const reading = new AbortController();
  const film = makeFilm();
  let budget: ReturnType<typeof setTimeout> | undefined;
  let [started, ready, stopped] = [false, false, false];
  let source = '';
  let release = () => {};
  const whenSettled = new Promise<void>((resolve) => {
    release = resolve;
  });

  // Runs once and for good. It reads observer and listeners, which are declared further down, so
  // nothing may call it before both exist.
  const stop = () => {
    if (stopped) return;
    stopped = true;
    clearTimeout(budget);
    release();
    reading.abort();
    observer.disconnect();
    for (const [target, type, listener] of listeners) target.removeEventListener(type, listener);
    film.pause();
    film.removeAttribute('src');
    // With src gone, load() makes the element let go of the film it held.
    film.load();
    film.remove();
    if (source) URL.revokeObjectURL(source);
    classList.remove(PENDING, PLAYING);
  };
  const start = async () => {
    // A page that opens hidden leaves started false, so its first return to sight can still begin
    // the film.
    if (started || stopped || document.hidden) return;
    started = true;
    try {
      // A page from a folder can read nothing, but play it.
      if (!modes.fromFolder) source = await readFilm(reading.signal);
      // If stop ran during the read, source was still empty then and stop had no URL to revoke.
      if (stopped) URL.revokeObjectURL(source);
      else {
        film.src = source || ADDRESS;
        await film.play();
      }
    } catch {
      // The game goes without: it is only a picture.
      stop();
    }
  };
  const onPlaying = () => {
    if (ready || stopped) return;
    ready = true;
    clearTimeout(budget);
    classList.replace(PENDING, PLAYING);
    release();
  };
  const onVisibility = () => {
    if (!document.hidden) void start();
    else if (started) stop();
  };

  // Taking the open attribute away fires no close event by itself, so the attribute is watched as
  // well.
  const observer = new MutationObserver(() => {
    if (!isOpen('launchDialog')) stop();
  });
  observer.observe(launch, { attributes: true, attributeFilter: ['open'] });
  const listeners: [EventTarget, string, () => void][] = [
    [film, 'playing', onPlaying],
    [film, 'error', stop],
    [launch, 'close', stop],
    [window, 'pagehide', stop],
    [document, 'visibilitychange', onVisibility],
  ];
  for (const [target, type, listener] of listeners) target.addEventListener(type, listener);
  classList.add(PENDING);
  document.body.append(film);
  void start();

  return {
    stop,
    whenReady() {
      // The 5000 ms run from the first call, and later calls share that timer.
      if (!ready && !stopped) budget ??= setTimeout(stop, FILM_START_MS);
      return whenSettled;
    },
  };
}

/**
 * The caller owns the returned object URL and has to revoke it.
 */
async function readFilm(signal: AbortSignal): Promise<string> {
  const answer = await fetch(ADDRESS, { signal });
  if (!answer.ok) throw new Error(`The film can't be read: ${answer.status}`);
  return URL.createObjectURL(new Blob([await answer.arrayBuffer()], { type: 'video/mp4' }));
}

function makeFilm(): HTMLVideoElement {
  const film = document.createElement('video');
  film.id = 'launchIntro';
  film.muted = true;
  film.defaultMuted = true;
  film.loop = true;
  film.playsInline = true;
  film.setAttribute('aria-hidden', 'true');
  return film;
}
