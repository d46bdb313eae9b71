import type { BattleState, PersonalProfile } from '../../records/battleTypes';

/** What the platform has confirmed of its account: other players see the player so. */
export interface ConfirmedProfile {
  policyRevision: number | undefined;
  /** He has left too many battles before their end. */
  warning: boolean;
  revision: number;
  name: string;
  /** Career rank, 0 to 9. */
  rank: number;
  /** Emblem → direction → decoration. */
  decorations: Readonly<Record<string, Readonly<Record<string, string>>>>;
  appearance: PersonalProfile;
}

declare global {
  var orvConfirmed: ConfirmedProfile | undefined;
}

/** The player's account, as far as a battle needs it. */
export interface PlayerAccount {
  /** Every change does so first: takes over what another page of this device has stored meanwhile. */
  catchUp(): void;
  /** The match that counts for the player now. */
  readonly currentMatch: { readonly key: string; readonly token: string } | null;
  /** What he brings into a battle. */
  loadout(): PersonalProfile;
  /** Opens a match and answers its token, by which it is settled once. */
  beginMatch(identity?: string | null, competitive?: boolean, mode?: string): string | false;
  /** Keeps what an escape from the current match would be charged by. */
  rememberProgress(token: string, battle: BattleState): boolean;
  settle(token: string, settlement: MatchSettlement): SettlementAwards | false;
}

/** How a match ended for the player of this device. */
export interface MatchSettlement {
  outcome: 'victory' | 'defeat' | 'draw';
  /** Seconds. */
  elapsed: number;
  ownLosses?: unknown;
  enemyLosses?: unknown;
  playerName?: unknown;
  abandoned?: boolean;
  opponentLeft?: boolean;
  disconnected?: boolean;
  /** The player kept all three laboratories researching. */
  protectedResearch?: boolean;
}

export interface SettlementAwards {
  /** Coins for promotions. */
  reward: number;
  /** 0 for a solo match that was abandoned, else 1. */
  completed: number;
  protected: number;
  fast: number;
  /** Points gained; an escape loses them. */
  experience: number;
  merit: number;
}
