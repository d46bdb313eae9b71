/*
 * Keeps the player's wish for battles with others, and shows it with the totals. Every read or
 * change goes through storedInterest, which picks the place where the record is kept, and its
 * answer replaces platform.interest; refreshCounts then draws from that. A wish is stored first
 * and sent to the service afterwards, so a failed sending leaves a record that openCounter can
 * send on a later visit.
 */
import { requestJSON } from '../network/world/serviceRequests';
import { deviceStorage } from '../page/deviceStorage';
import { type InterestRecord, withInterest } from './interestRecord';
import type { PlatformPage } from './platformPage';
import { platformStatus } from './worldStatus';

const KEY = 'orv-interest';
const HOST_ADDRESS = '/api/offline/interest';

/** Shows the totals, and sends a wish that no service has counted yet. */
export async function openCounter(platform: PlatformPage): Promise<void> {
  try {
    platform.interest = await storedInterest(platform);
  } catch {
    // Without a record there is nothing to show or to merge into, so the service isn't asked
    // either.
    return;
  }
  refreshCounts(platform);
  if (platform.modes.offline) return;
  try {
    // The service's totals are merged into the stored record, so they can still be shown when a
    // later visit is offline.
    platform.interest = await storedInterest(platform, await platformStatus());
    refreshCounts(platform);
    if (platform.interest.pending) await sendWish(platform);
  } catch {
    // Whatever was stored before the failure stays in place and is shown.
    refreshCounts(platform);
  }
}

/** The player wishes for battles with others; it counts once. */
export async function wish(platform: PlatformPage): Promise<void> {
  const { modes, interest } = platform;
  // Three cases are turned away: a wish being stored right now, one waiting to be sent, and one
  // counted since the page opened.
  if (platform.busy || interest.pending || platform.submitted) return;
  // Set before the first await, so that a second click meanwhile finds it.
  platform.busy = true;
  refreshCounts(platform);
  try {
    // Must come before sendWish, which takes the id from the record this returns.
    platform.interest = await storedInterest(platform, { wish: true });
    if (!modes.offline) await sendWish(platform);
    tell(platform, modes.offline ? '已记录期望联机，联网后同步' : '已登记期望联机');
  } catch (error) {
    tell(platform, (error as Error).message);
  } finally {
    platform.busy = false;
    refreshCounts(platform);
  }
}

export function refreshCounts({ interest, busy, submitted, modes }: PlatformPage): void {
  write('[data-orv-wishes]', `${interest.wishes ?? 0}`);
  write('[data-orv-downloads]', `${interest.downloads ?? 0}`);
  const recorded = interest.pending ? '已记录 · 待联网同步' : '上次同步统计';
  write('[data-orv-count-status]', modes.offline ? recorded : '累计统计');
  for (const button of document.querySelectorAll<HTMLButtonElement>('[data-orv-interest]')) {
    button.disabled = busy || interest.pending === true || submitted;
    if (interest.pending) button.title = '已记录，联网后同步';
    else button.title = submitted ? '已登记' : '期望联机对战';
  }
}

async function sendWish(platform: PlatformPage): Promise<void> {
  const data = { kind: 'wishes', id: platform.interest.id };
  // The message is what wish shows to the player; the real failure travels along as the cause.
  const counted = await requestJSON('/api/platform/interest', { method: 'POST', data }).catch((cause) => {
    throw new Error('统计暂不可用，已保留记录', { cause });
  });
  // synced comes last, so no field of the reply can override it. Only when this has been stored is
  // the wish marked as submitted.
  platform.interest = await storedInterest(platform, { ...(counted as object), synced: true });
  platform.submitted = true;
  refreshCounts(platform);
}

/** Reads the record, or changes it, where this page keeps it. */
async function storedInterest(platform: PlatformPage, change?: object): Promise<InterestRecord> {
  const app = globalThis.OrvaneAndroid;
  // The app is asked before the desktop host, and answers within the call; an empty text means
  // reading without a change.
  if (app?.interest) return JSON.parse(app.interest(change ? JSON.stringify(change) : ''));
  if (platform.modes.nativeWindows) {
    const request = change ? { method: 'POST', data: change } : {};
    return requestJSON(HOST_ADDRESS, request).catch((cause) => {
      throw new Error('本地统计读取失败', { cause });
    }) as Promise<InterestRecord>;
  }
  // Spreading an undefined change gives {}, so plain reading takes the same path and also writes
  // the record back.
  const record = withInterest(ownRecord(), { ...change });
  try {
    deviceStorage.setItem(KEY, JSON.stringify(record));
  } catch {
    // It holds for as long as the page is open.
  }
  return record;
}

function ownRecord(): Record<string, unknown> {
  try {
    // Spreading turns a stored null into an empty record; text that can't be parsed ends in the
    // catch with the same result.
    return { ...JSON.parse(deviceStorage.getItem(KEY) ?? '{}') };
  } catch {
    return {};
  }
}

/** Notices lie under every dialog, so the panel says it too. */
function tell({ bridge }: PlatformPage, text: string): void {
  // Until the battle page stands there is no bridge, and only the panel gets the text.
  bridge?.notice(text);
  write('#offlineWorld .orv-offline-status', text);
}

function write(selector: string, text: string): void {
  for (const place of document.querySelectorAll(selector)) place.textContent = text;
}
