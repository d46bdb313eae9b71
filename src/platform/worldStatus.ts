import { requestJSON } from '../network/world/serviceRequests';
import type { NetworkCheck } from '../page/handles/hosts';
import { goOnline } from './leaveGame';
import { leaveSwitch, type PlatformPage } from './platformPage';

/** What the platform says of itself. It comes from outside: any of it may be missing. */
export interface PlatformStatus {
  /** Battles with others are open. */
  networkEnabled?: unknown;
  /** The build that each channel should have. */
  versions?: Readonly<Record<string, unknown>> | null;
  downloads?: unknown;
  wishes?: unknown;
}

/** What became of the way to the world service. */
export type EntryCheck = 'cancelled' | 'loading' | 'online' | 'closed' | 'offline';

interface Answer extends PlatformStatus {
  closed?: boolean;
  /** The host has found the service; the platform itself didn't answer. */
  external?: boolean;
}

const STATUS_ADDRESS = '/api/platform/status';
/** ms in which the platform answers, when there is another way to find out. */
const FIRST_TRY = 850;
const STATUS_ANSWER_MS = 2000;
const UNREACHABLE = '服务器暂未连接，可返回战前进行单机游戏';

export function platformStatus(timeout?: number): Promise<PlatformStatus> {
  return requestJSON(STATUS_ADDRESS, { timeout }) as Promise<PlatformStatus>;
}

export async function worldStatus({ modes }: PlatformPage, timeout: number): Promise<PlatformStatus> {
  if (modes.fromFolder) throw new Error('A folder has no service to ask');
  return platformStatus(timeout);
}

/**
 * Finds out whether the rooms can be entered. Only a good answer comes before `budget` ms are spent: services that
 * just start get their time. `retry`: the player has seen a failure, and asks again.
 */
export async function checkLobby(
  platform: PlatformPage,
  current: () => boolean,
  source = 'world',
  budget = STATUS_ANSWER_MS,
  retry = false,
): Promise<EntryCheck> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const spent = new Promise<null>((resolve) => {
    timer = setTimeout(resolve, budget, null);
  });
  try {
    const answer = await Promise.race([probe(platform, budget, retry).catch(() => null), spent]);
    const isOpen = answer?.networkEnabled === true;
    if (!isOpen) await spent;
    if (!current()) return 'cancelled';
    if (!isOpen) return retry && saysClosed(answer) ? 'closed' : 'offline';
    if (source === 'world' && needsOtherBuild(platform, answer)) {
      goOnline(platform, true, answer.external);
      return 'loading';
    }
    return 'online';
  } finally {
    clearTimeout(timer);
  }
}

/** Whether the page may open the rooms; if not, it has told the player why, or another page takes over. */
export async function beforeWorld(
  platform: PlatformPage,
  openPanel: (reason?: string) => void,
  current = () => true,
  quiet = false,
): Promise<boolean> {
  const refuse = (reason?: string) => {
    if (quiet) return;
    window.dispatchEvent(new CustomEvent('orv-launch-network', { detail: false }));
    openPanel(reason);
  };
  try {
    const { networkEnabled, versions } = await worldStatus(platform, STATUS_ANSWER_MS);
    if (!current()) return false;
    if (!networkEnabled) {
      refuse();
      return false;
    }
    const wanted = versions?.[platform.modes.channel];
    if (wanted === platform.modes.version || !isFirstSwitch(platform, wanted)) return true;
    goOnline(platform, true);
  } catch {
    if (current()) refuse(UNREACHABLE);
  }
  return false;
}

async function probe(platform: PlatformPage, budget: number, retry: boolean): Promise<Answer> {
  const overlay = globalThis.OrvLaunchNetwork;
  const askHost = async () => answerOf(await overlay?.check());
  if (overlay && platform.modes.offline) return askHost();
  if (!overlay || !retry) return worldStatus(platform, budget);
  const status = await worldStatus(platform, Math.min(FIRST_TRY, budget)).catch(() => null);
  return status?.networkEnabled === true ? status : askHost();
}

function answerOf(check: NetworkCheck | undefined): Answer {
  return { networkEnabled: check?.state === 'online', closed: check?.state === 'closed', external: true };
}

function saysClosed(answer: Answer | null): boolean {
  return answer?.closed === true || (answer?.networkEnabled === false && !answer.external);
}

function needsOtherBuild(platform: PlatformPage, { external, versions }: Answer): boolean {
  const { modes } = platform;
  if (modes.offline || external) return true;
  const wanted = versions?.[modes.channel];
  return wanted !== undefined && wanted !== modes.version && isFirstSwitch(platform, wanted);
}

/** A server that still gives the old build would send the page round in circles. Without a memory it is better to stay. */
function isFirstSwitch({ switchedTo }: PlatformPage, wanted: unknown): boolean {
  const build = String(wanted);
  return build !== switchedTo && leaveSwitch(build);
}
