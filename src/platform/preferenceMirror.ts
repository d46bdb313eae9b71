import { deviceStorage } from '../page/deviceStorage';
import type { PlatformPage } from './platformPage';

/** Texts by key, as the host keeps them. */
export type HostTexts = Readonly<Record<string, unknown>>;

/** Where a page leaves the player's choices for the one that takes its place. */
export const HANDOVER = 'orv-platform-deployment-v1';
const ACCOUNT = 'orv-tactical-points-v1';
/** What the host keeps of the page's storage, so that a player finds it again after every update. */
const MIRRORED = [
  'orvane-deployment-forces-v2',
  'orvane-deployment-selections-v1',
  'orvane-player-name-v1',
  'orv-mobile-orientation',
  'orv-mobile-hand',
  HANDOVER,
  ACCOUNT,
];
const CHOICES = ['deploymentDialog', 'mobileOrientation', 'mobileHand'];
/** Left by a page that could not wait for the host: what this browser has is newer. */
const UNCONFIRMED = 'orv-preferences-unconfirmed';
/** ms after the last choice. */
const CALM = 150;
const ADDRESS = '/api/offline/preferences';

/** Brings back what the host has kept, and gives it every later change. */
export function openMirror(platform: PlatformPage): void {
  restore(platform);
  globalThis.OrvSaveTerminalPreferences = (synchronous) => saveAccount(platform, synchronous);
  if (!hasStore(platform)) return;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const onChoice = ({ target }: Event) => {
    if (!(target instanceof Element)) return;
    if (!CHOICES.some((id) => document.getElementById(id)?.contains(target))) return;
    clearTimeout(timer);
    timer = setTimeout(() => savePreferences(platform), CALM);
  };
  for (const type of ['click', 'change', 'input']) document.addEventListener(type, onChoice);
  document.addEventListener('orv-deployment-preference', () => savePreferences(platform));
  window.addEventListener('pagehide', () => setClosing(platform, true), true);
  window.addEventListener('pageshow', () => setClosing(platform, false), true);
}

/**
 * Reads the host's store, or merges a change into it; answers all that is stored then. Nothing where there is none,
 * or when nobody waits for the answer.
 */
export function preferences(
  platform: PlatformPage,
  change?: Record<string, string | null>,
  synchronous = true,
): HostTexts {
  return askHost(platform, change, synchronous) ?? {};
}

/** Null where the host refuses, and where nobody waits for it. */
function askHost(
  platform: PlatformPage,
  change: Record<string, string | null> | undefined,
  synchronous: boolean,
): HostTexts | null {
  const text = change ? JSON.stringify(change) : '';
  const app = globalThis.OrvaneAndroid;
  if (app?.preferences) return JSON.parse(app.preferences(text));
  if (!platform.modes.nativeWindows) return null;
  if (change && platform.closing) return sendLastWord(text) ? change : null;
  const request = new XMLHttpRequest();
  request.open(change ? 'POST' : 'GET', ADDRESS, !synchronous);
  if (change) request.setRequestHeader('Content-Type', 'application/json');
  request.send(text || null);
  return synchronous && request.status === 200 ? JSON.parse(request.responseText) : null;
}

/** What the page doesn't have keeps its value there. */
export function savePreferences(platform: PlatformPage, synchronous = false): void {
  // An app answers at once. Elsewhere nobody orders what isn't waited for: an older account could arrive after a newer
  // one, and undo it.
  const inOrder = synchronous || globalThis.OrvaneAndroid?.preferences;
  const keys = inOrder ? MIRRORED : MIRRORED.filter((key) => key !== ACCOUNT);
  const change: Record<string, string> = {};
  for (const key of keys) {
    const text = deviceStorage.getItem(key);
    if (text !== null) change[key] = text;
  }
  try {
    preferences(platform, change, synchronous);
  } catch {
    // The page's own storage has it all.
  }
}

function saveAccount(platform: PlatformPage, synchronous = false): void {
  if (!hasStore(platform)) return;
  const account = deviceStorage.getItem(ACCOUNT);
  const stored = askHost(platform, { [ACCOUNT]: account }, synchronous);
  // A store may drop what is empty.
  const isSaved = stored !== null && (stored[ACCOUNT] ?? null) === account;
  if (synchronous && !isSaved) throw new Error('终端金币保存失败');
}

function restore(platform: PlatformPage): void {
  try {
    if (deviceStorage.getItem(UNCONFIRMED)) {
      savePreferences(platform, true);
      deviceStorage.removeItem(UNCONFIRMED);
    }
    const stored = preferences(platform);
    for (const key of MIRRORED) {
      const text = stored[key];
      if (typeof text === 'string') deviceStorage.setItem(key, text);
    }
  } catch {
    // The page goes on with what it has itself.
  }
}

function hasStore({ modes }: PlatformPage): boolean {
  return modes.nativeWindows || globalThis.OrvaneAndroid?.preferences !== undefined;
}

/** Browsers let no closing page wait. What they take over from it arrives, but perhaps after the next page has asked. */
function sendLastWord(text: string): boolean {
  deviceStorage.setItem(UNCONFIRMED, '1');
  return navigator.sendBeacon(ADDRESS, new Blob([text], { type: 'application/json' }));
}

function setClosing(platform: PlatformPage, closing: boolean): void {
  platform.closing = closing;
}
