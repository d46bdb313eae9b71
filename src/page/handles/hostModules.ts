/**
 * Modules that the host brings along, or that the page does not always have. They are looked up under their
 * published names when they are used; absent is a normal case: `globalThis.OrvaneRiVoMobile?.enabled`.
 */

import type { BattleState, MapClickPlacement, Point } from '../../records/battleTypes';
import type { Packet } from '../../records/orderPackets';
import type { DeviceProfile } from './deviceProfile';
import type { LobbyModule, SpaceModule } from './lobbyHandles';
import type { NetworkSessionApi } from './sessionHandles';

export interface DirectClient {
  readonly active: boolean;
  readonly ready: boolean;
  depart(): void;
}

/** Where direct play attaches itself to the page. */
export interface DirectGame {
  direct?: { client?: DirectClient };
  api?: NetworkSessionApi;
  /** How others drive the battle on display. */
  bridge?: unknown;
  /** Fields of an actor by the columns of frames. */
  keys?: readonly string[];
  /** Turns a tap on the map into a command for `send`. */
  order?(
    send: (packet: Packet) => boolean,
    state: BattleState,
    point: Point,
    placement?: MapClickPlacement,
  ): { kind: string } & Record<string, unknown>;
}

/** The page's way to whatever shows or serves it. */
export interface HostIntegration {
  /** There is no service to ask: the player has chosen so, or the page was opened from a folder. */
  readonly offline?: boolean;
  /** A program of this machine serves the page. */
  readonly nativeWindows?: boolean;
  mountInfo?(bridge: unknown): void;
  /** In place of a session: entries to other players lead to a panel that says why there are none. */
  mountOffline?(bridge: unknown): Partial<NetworkSessionApi>;
  /** Whether the player may go to the rooms now. `current`: whether he still wants to. */
  beforeWorld?(current?: () => boolean, quiet?: boolean): Promise<boolean>;
  /** Where the way to the rooms leads now. */
  checkLobby?(...question: unknown[]): unknown;
  openOfflinePanel?(reason?: string): void;
  updateGame?(): void;
  /** Paints how many players wish for battles with others, wherever the page says so. */
  refreshCounts?(): void;
  whenLaunchIntroReady(): Promise<void>;
  stopLaunchIntro(): void;
  returnPlatform(): void;
  exitPlatform(): void;
  /** `open` leads to the rooms, and is done when they are there. */
  bindLaunchWorld(open: (source: string, checked?: unknown) => unknown): void;
  bindPanelSwipe(): void;
}

declare global {
  var OrvaneRiVoMobile: DeviceProfile | undefined;
  var OrvaneRiVoPlatform: HostIntegration | undefined;
  /** The loadout rules, and the platform's account where there is one. */
  var OrvaneRiVoPersonal:
    | {
        accountId?(): string;
        /** Tells the platform of what it hasn't confirmed yet. */
        flushAccount?(): unknown;
        accountPanel?(): unknown;
        /** The account of this page. */
        getAccount?(): {
          currentMatch: { key: string } | null;
          career: { rank: number };
          /** He plays with a faction that he made himself. */
          useFaction?: boolean;
        };
      }
    | undefined;
  var OrvDirectGame: DirectGame | undefined;
  var OrvLegacyLobby: LobbyModule | undefined;
  var OrvLegacySpace: SpaceModule | undefined;
  var OrvCareer: { show(tab: 'medal'): void } | undefined;
  /** The battle on display goes on under the computer while the player is in a room. */
  var orvHosting: boolean | undefined;
}
