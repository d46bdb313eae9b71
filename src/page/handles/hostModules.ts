/**
 * Modules that the host brings along, or that the page does not always have. They are looked up under their
 * published names when they are used; absent is a normal case: `globalThis.OrvaneRiVoMobile?.enabled`.
 */

import type { BattleModel } from '../../battle/battleModel';
import type { BattleState, MapClickPlacement, PersonalPaint, Point } from '../../records/battleTypes';
import type { RenderOptions } from '../renderOptions';
import type { DeviceProfile } from './deviceProfile';
import type { LobbyModule, SpaceModule } from './lobbyHandles';
import type { NetworkSessionApi, Packet } from './sessionHandles';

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

export interface HostIntegration {
  /** The player has chosen to play without the platform. */
  readonly offline?: boolean;
  /** A program of this machine serves the page. */
  readonly nativeWindows?: boolean;
  mountInfo?(bridge: unknown): void;
  /** In place of a session: entries to other players lead to a panel that says why there are none. */
  mountOffline?(bridge: unknown): Partial<NetworkSessionApi>;
  /** Whether the player may go to the rooms now. `current`: whether he still wants to. */
  beforeWorld?(current: () => boolean): Promise<boolean>;
  checkLobby?(...question: unknown[]): unknown;
  openOfflinePanel?(reason?: string): void;
  updateGame?(): void;
  /** Paints how many players wish for battles with others, wherever the page says so. */
  refreshCounts?(): void;
  whenLaunchIntroReady(): Promise<void>;
  stopLaunchIntro(): void;
  returnPlatform(): void;
  exitPlatform(): void;
  bindLaunchWorld(open: (source: string, checked?: unknown) => void): void;
  bindPanelSwipe(): void;
}

export interface AndroidHost {
  deviceLabel?(): string;
  updateGame?(): void;
  /** As JSON text: the pixels that the app's bars leave free. */
  viewport?(): string;
  setGameOrientation?(orientation: 'landscape' | 'portrait'): void;
  longPressFeedback?(): void;
  replayRequest?(ticket: string, request: string): boolean;
  /** Texts of the platform accounts: answers what is stored, or stores a text and answers nothing if it can't. */
  accountRecord?(key: string, text: string | null): unknown;
  /** As JSON text: the login that the player chose in the launcher. Each is handed out once. */
  consumeAccount?(): string | null;
  /** Puts a name into the launcher's list of accounts, in the place of a former one. */
  replaceName?(name: string, previous: string): void;
  rememberName?(name: string): void;
}

/** An embedding shell that turns and fills its screen by itself. */
export interface ScreenHost {
  toggleFullscreen?(): void | Promise<void>;
  setOrientation?(orientation: 'landscape' | 'portrait'): void;
}

declare global {
  var OrvaneRiVoMobile: DeviceProfile | undefined;
  /** The page's own; the rules of the guns look up here how they are drawn. */
  var OrvaneRiVoRenderOptions: RenderOptions | undefined;
  var OrvaneRiVoPlatform: HostIntegration | undefined;
  /** A battle of this device in which the player has the right side. `saved` is what its `checkpoint` answered. */
  var OrvaneRiVoLocalSide:
    | { create(model: BattleModel, access: unknown, preferences: unknown, saved?: unknown): BattleState }
    | undefined;
  /** The loadout rules, and the platform's account where there is one. */
  var OrvaneRiVoPersonal:
    | {
        accountId?(): string;
        cleanPaint?(paint: unknown): PersonalPaint | null;
        /** Tells the platform of what it hasn't confirmed yet. */
        flushAccount?(): unknown;
        accountPanel?(): unknown;
        /** The account of this page. */
        getAccount?(): { currentMatch: { key: string } | null; career: { rank: number } };
      }
    | undefined;
  var OrvDirectGame: DirectGame | undefined;
  var OrvLegacyLobby: LobbyModule | undefined;
  var OrvLegacySpace: SpaceModule | undefined;
  var OrvCareer: { show(tab: 'medal'): void } | undefined;
  var OrvaneAndroid: AndroidHost | undefined;
  var OrvScreenHost: ScreenHost | undefined;
  /** Plays an advert to its end; the account service pays for it. */
  var OrvRewardedAds: { show(unit: unknown, claim: unknown): Promise<unknown> } | undefined;
  var OrvTerminalReplay: boolean | undefined;
  /** The live readouts; on unless it is exactly false. */
  var OrvaneRiVoTelemetryEnabled: boolean | undefined;
  /** The battle on display goes on under the computer while the player is in a room. */
  var orvHosting: boolean | undefined;
  var orvRoomMode: string | undefined;
}
