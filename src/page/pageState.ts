/*
 * Defines the one object that the page's functions share, and builds the part of it that holds
 * plain values. Handles are the services and panels the page works through; values are the
 * changing state of battle, view, input and readouts. Both are merged flat, so a function reads
 * either kind straight from the page it is given. The value parts come from separate factories,
 * and only the clock's is handed the battle.
 */
import type { BattleState } from '../records/battleTypes';
import { HEIGHT, WIDTH } from '../rules/battlefield/battlefieldLayout';
import type { Camera } from '../view/camera/camera';
import type { Director } from '../view/camera/cameraDirector';
import type { PlayerAccount } from './handles/accountHandles';
import type { FramePumpHandle, TelemetryHandle } from './handles/frameHandles';
import type { HistoryUIHandle } from './handles/historyHandles';
import type { HostingHandle } from './handles/hostingHandles';
import type { OrderOverlay, QuickDefenseHandle } from './handles/orderHandles';
import type { ControlsHandle, DebriefHandle, SetupHandle, TacticalUIHandle } from './handles/panelHandles';
import type { SceneHandle, SoundHandle } from './handles/sceneHandles';
import type { NetworkMotion, NetworkSessionApi } from './handles/sessionHandles';
import type { RenderOptions } from './renderOptions';
import { type BadgeState, badgeState } from './state/badgeState';
import { type BattleClock, battleClock } from './state/battleClock';
import { type DrawingState, drawingState } from './state/drawingState';
import { type GestureState, gestureState } from './state/gestureState';
import { type HudState, hudState } from './state/hudState';
import { type MatchState, matchState } from './state/matchState';
import { type OrderState, orderState } from './state/orderState';
import { type SignalState, signalState } from './state/signalState';
import { type ViewState, viewState } from './state/viewState';

/** What the page is made of. Null is what this page does not have, or does not have yet. */
export interface PageHandles {
  /**
   * Readonly stops the reference from being replaced, not the object behind it from changing. The
   * handles without it can be filled in or dropped while the page lives, so code must test the
   * nullable ones at each use.
   */
  readonly account: PlayerAccount;
  readonly renderOptions: RenderOptions;
  readonly camera: Camera;
  readonly cameraDirector: Director;
  readonly telemetry: TelemetryHandle;
  /**
   * Frames are better asked for through `wake` in pageActivity, which holds them back while a
   * battle is suspended; calling the pump directly skips that check.
   */
  readonly framePump: FramePumpHandle;
  readonly quickDefense: QuickDefenseHandle;
  readonly orderPlacement: OrderOverlay;
  readonly networkMotion: NetworkMotion;
  /** The canvases `actorsCanvas` and `fogCanvas`. */
  readonly ctx: CanvasRenderingContext2D;
  readonly fog: CanvasRenderingContext2D;
  readonly mobileQuery: MediaQueryList;
  readonly cameraMotionPreference: MediaQueryList;
  /** The 3D view is off or not to be had. */
  threeDisabled: boolean;
  threeDisplayMode: 'normal' | 'auto' | 'off';
  setup: SetupHandle | null;
  scene: SceneHandle | null;
  audio: SoundHandle | null;
  performanceControls: ControlsHandle | null;
  lobbyUI: NetworkSessionApi | null;
  /**
   * While this is null, officers get no update from the player's map marks, since the loadout is
   * read from its account.
   */
  tacticalUI: TacticalUIHandle | null;
  debrief: DebriefHandle | null;
  historyUI: HistoryUIHandle | null;
  hosting: HostingHandle | null;
}

/**
 * All parts share one namespace. Two parts declaring the same field with different types fail to
 * compile, but with identical types they would silently share it.
 */
export interface PageValues
  extends BattleClock,
    MatchState,
    ViewState,
    GestureState,
    OrderState,
    SignalState,
    BadgeState,
    DrawingState,
    HudState {}

/** Everything that the battle page knows. There is one; functions take it first. */
export interface BattlePage extends PageHandles, PageValues {}

/**
 * Gives the starting values without any handles, so the result is not yet a whole `BattlePage`.
 * Spreading copies the top-level fields once: later writes to the page do not reach the objects
 * the factories returned, and for a repeated name the later spread wins. The view starts at the
 * middle of the battlefield, half of `WIDTH` and half of `HEIGHT`.
 */
export function pageValues(state: BattleState): PageValues {
  return {
    ...battleClock(state),
    ...matchState(),
    ...viewState({ x: WIDTH / 2, y: HEIGHT / 2 }),
    ...gestureState(),
    ...orderState(),
    ...signalState(),
    ...badgeState(),
    ...drawingState(),
    ...hudState(),
  };
}
