import { isOpen } from '../page/dialogs';
import { findElement } from '../page/pageElements';
import type { PlatformPage } from './platformPage';
import { followWorld, type WorldSign } from './worldSign';
import { checkLobby } from './worldStatus';

/** Leads to the rooms of a source, and is done when they are there. */
export type OpenRooms = (source: string, checked?: unknown) => unknown;

/** One dialog with ways to other players. The player takes one at a time. */
interface Entrance {
  readonly dialog: string;
  /** Rises with every attempt, and with every one that is given up. */
  attempt: number;
  pending: HTMLElement | null;
}

type Source = 'world' | 'direct';

const LAUNCH = 'launchDialog';
const BUTTONS: readonly [dialog: string, button: string, source: Source][] = [
  [LAUNCH, 'launchWorldBattle', 'world'],
  [LAUNCH, 'launchNearby', 'direct'],
  ['deploymentDialog', 'worldBattleButton', 'world'],
  ['deploymentDialog', 'nearbyBattleButton', 'direct'],
];
/** ms that a way to others may take; devices that find each other by themselves need longer. */
const BUDGET = 2000;
const DIRECT_BUDGET = 5000;
const TOURNAMENT_REST = 2000;

/** Lets the buttons of both dialogs find out whether there is a way to other players, and take it. */
export function bindLaunchWorld(platform: PlatformPage, open: OpenRooms): void {
  const sign = followWorld(platform);
  const entrances = new Map<string, Entrance>();
  for (const [dialog, id, source] of BUTTONS) {
    const button = findElement(id);
    if (!button) continue;
    const entrance = entrances.get(dialog) ?? { dialog, attempt: 0, pending: null };
    entrances.set(dialog, entrance);
    // Whatever presses the button can wait for what comes of it.
    button.onclick = () => enter(platform, { entrance, button, source, sign, open });
  }
  const giveUp = () => {
    for (const entrance of entrances.values()) cancel(entrance, sign);
  };
  for (const entrance of entrances.values())
    findElement(entrance.dialog)?.addEventListener('close', () => cancel(entrance, sign));
  document.addEventListener('visibilitychange', () => document.hidden && giveUp());
  window.addEventListener('orvane-native-pause', giveUp);
  bindTournament();
}

interface Way {
  entrance: Entrance;
  button: HTMLElement;
  source: Source;
  sign: WorldSign;
  open: OpenRooms;
}

async function enter(platform: PlatformPage, { entrance, button, source, sign, open }: Way): Promise<void> {
  const isInSight = () => isOpen(entrance.dialog) && !document.hidden;
  if (!isInSight() || entrance.pending === button) return;
  cancel(entrance, sign);
  const { attempt } = entrance;
  const isFront = entrance.dialog === LAUNCH;
  entrance.pending = button;
  button.setAttribute('aria-busy', 'true');
  if (isFront) sign.beginCheck();
  const current = () => entrance.attempt === attempt && isInSight();
  try {
    const result = await findWay(platform, current, source);
    if (!current()) return;
    if (source === 'world') sign.show(result !== 'offline');
    if (result === 'loading') return;
    const stays = isFront && source === 'world' && result !== 'online' && !hasDirectPlay();
    if (!stays) await open(source, result);
  } finally {
    if (entrance.attempt === attempt) cancel(entrance, sign);
  }
}

async function findWay(platform: PlatformPage, current: () => boolean, source: Source): Promise<string> {
  if (!hasDirectPlay()) return checkLobby(platform, current, source, BUDGET);
  if (source === 'direct') return platform.modes.offline ? 'offline' : 'online';
  return checkLobby(platform, current, source, DIRECT_BUDGET);
}

function cancel(entrance: Entrance, sign: WorldSign): void {
  entrance.attempt++;
  entrance.pending?.removeAttribute('aria-busy');
  entrance.pending = null;
  if (entrance.dialog === LAUNCH) sign.endCheck();
}

/** There are none yet. */
function bindTournament(): void {
  const button = findElement('launchTournament');
  if (!button) return;
  button.dataset.offline = '';
  button.onclick = () => {
    if (button.hasAttribute('aria-busy')) return;
    button.setAttribute('aria-busy', 'true');
    setTimeout(() => button.removeAttribute('aria-busy'), TOURNAMENT_REST);
  };
}

function hasDirectPlay(): boolean {
  return globalThis.OrvDirectGame?.direct !== undefined;
}
