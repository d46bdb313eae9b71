import type { IDBPDatabase } from 'idb';
import type { BattleState, FactionId, Point } from '../../records/battleTypes';
import type { ReplayReturn } from './replayReturn';

export type MatchAction = 'new' | 'surrender';

/** What the player is asked to confirm, with the battle he was asked about and its pause before that. */
export interface PendingMatchAction {
  action: MatchAction;
  state: BattleState;
  paused: boolean;
}

/** Where the regiments will stand, as dots beside their number, with what they were last drawn for. */
export interface OpeningPreview {
  canvas: HTMLCanvasElement;
  key: string;
  regiments: readonly { number: number | null; places: readonly Point[] }[];
  stamp: string;
}

/** From the choice of a battle to its settlement. */
export interface MatchState {
  setupCount: number | null;
  setupFaction: FactionId | null;
  startingBattle: boolean;
  startNoticeTimer: ReturnType<typeof setTimeout> | undefined;
  deploymentCueTimer: ReturnType<typeof setTimeout> | undefined;
  /** The countdown last shown, empty when there is none. */
  networkOpeningLabel: string;
  openingPreview: OpeningPreview | null;
  pendingMatchAction: PendingMatchAction | null;
  resultPresented: boolean;
  /** The battle on display goes on under the computer while its player is in a room. Pages know it as `orvHosting`. */
  keptForRoom: boolean;
  /** Ties the battle to the player's account; settled once. */
  rewardToken: string | null;
  rewardIdentity: string | null;
  /** The last claim on a saved battle when this page got its own: a later one is another page's. */
  matchClaim: string | null;
  disconnectTimer: ReturnType<typeof setTimeout> | undefined;
  saveDB: IDBPDatabase | null;
  savedSolo: boolean;
  /** What is saved could not be restored; it stays where it is. */
  saveRefused: boolean;
  saveBusy: boolean;
  /** The battle behind a replay. */
  replayReturn: ReplayReturn | null;
}

export function matchState(): MatchState {
  return {
    setupCount: null,
    setupFaction: null,
    startingBattle: false,
    startNoticeTimer: undefined,
    deploymentCueTimer: undefined,
    networkOpeningLabel: '',
    openingPreview: null,
    pendingMatchAction: null,
    resultPresented: false,
    keptForRoom: false,
    rewardToken: null,
    rewardIdentity: null,
    matchClaim: null,
    disconnectTimer: undefined,
    saveDB: null,
    savedSolo: false,
    saveRefused: false,
    saveBusy: false,
    replayReturn: null,
  };
}
