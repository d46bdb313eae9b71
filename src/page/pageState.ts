import type { IDBPDatabase } from 'idb';
import type { BattleModel } from '../battle/battleModel';
import type { BattleState, FactionId } from '../battle/state/battleTypes';
import { type BadgeState, badgeState } from '../map/badges/badgeState';
import { type GestureState, gestureState } from '../map/gestures/gestureState';
import { type OrderState, orderState } from '../map/orders/orderState';
import { type DrawingState, drawingState } from '../map/overview/drawingState';
import type { OrderPlacement } from '../map/placement/orderPlacement';
import { type SignalState, signalState } from '../map/signals/signalState';
import { type ViewState, viewState } from '../map/view/viewState';
import type { TerminalAccount } from '../profile/account/terminalAccount';
import type { QuickDefense } from '../profile/tactics/quickDefense';
import type { HistoryUIHandle } from '../replay/library/historyHandles';
import type { Terrain } from '../rules/battlefield/terrainModule';
import type { RenderOptions } from '../screens/performance/renderOptions';
import type { Camera } from '../view3d/camera/camera';
import type { Director } from '../view3d/camera/cameraDirector';
import type { FramePump } from './frame/framePump';
import type { Telemetry } from './frame/telemetry';
import type { ControlsHandle, DebriefHandle, SetupHandle, TacticalUIHandle } from './handles/panelHandles';
import type { SceneHandle, SoundHandle } from './handles/sceneHandles';
import type { NetworkMotion, NetworkSessionApi } from './handles/sessionHandles';
import type { Scheduler } from './hosting/scheduler';
import { type HudState, hudState } from './hud/hudState';
import type { PendingMatchAction } from './matchActions';
import type { OpeningPreview } from './openingPreview';
import type { PresentationModule } from './presentationModule';
import type { ReplayReturn } from './replayReturn';
import type { SceneArt } from './sceneArt';

/** The battle on display and its clock. Page times in ms. */
export interface BattleClock {
  /** Replaced as a whole by another battle: read it when you run, never keep it. */
  state: BattleState;
  paused: boolean;
  /** Suspended: no frames, no sound. Only `activateBattle` ends it. */
  battleQuiet: boolean;
  /** The suspended battle that the resume button continues. */
  quietState: BattleState | null;
  /** The battle was active when the page went out of sight, and how its pause stood then. */
  backgroundBattle: boolean;
  backgroundPaused: boolean;
  /** Page time of the last frame. */
  previous: number;
  /** Battle seconds not stepped yet. */
  accumulator: number;
  lastRender: number;
  lastUI: number;
  lastSceneDetails: number;
  nextSave: number;
  /** When the annotations of the map were last shown in full. */
  markerShownAt: number;
  /** Start of the finale that the camera last turned to. */
  finalBase: number | null;
}

/** From the choice of a battle to its settlement. */
export interface MatchState {
  setupCount: number | null;
  setupFaction: FactionId | null;
  setupDifficulty: string;
  startingBattle: boolean;
  startNoticeTimer: ReturnType<typeof setTimeout> | undefined;
  deploymentCueTimer: ReturnType<typeof setTimeout> | undefined;
  /** The countdown last shown, empty when there is none. */
  networkOpeningLabel: string;
  openingPreview: OpeningPreview | null;
  pendingMatchAction: PendingMatchAction | null;
  resultPresented: boolean;
  /** Ties the battle to the player's account; settled once. */
  rewardToken: string | null;
  rewardIdentity: string | null;
  disconnectTimer: ReturnType<typeof setTimeout> | undefined;
  saveDB: IDBPDatabase | null;
  savedSolo: boolean;
  saveBusy: boolean;
  /** The battle behind a replay. */
  replayReturn: ReplayReturn | null;
}

/** What the page is made of. Null is what this page does not have, or does not have yet. */
export interface PageHandles {
  readonly M: BattleModel;
  readonly T: Terrain;
  readonly account: TerminalAccount;
  readonly renderOptions: RenderOptions;
  readonly presentation: PresentationModule;
  /** Small pieces of the 3D view that the flat map draws with. */
  readonly sceneArt: SceneArt;
  readonly camera: Camera;
  readonly cameraDirector: Director;
  readonly telemetry: Telemetry;
  readonly framePump: FramePump;
  readonly quickDefense: QuickDefense;
  readonly orderPlacement: OrderPlacement;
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
  networkMotion: NetworkMotion | null;
  performanceControls: ControlsHandle | null;
  lobbyUI: NetworkSessionApi | null;
  tacticalUI: TacticalUIHandle | null;
  debrief: DebriefHandle | null;
  historyUI: HistoryUIHandle | null;
  hosting: Scheduler | null;
}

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

export function pageValues(state: BattleState, model: Pick<BattleModel, 'WIDTH' | 'HEIGHT'>): PageValues {
  const now = performance.now();
  return {
    state,
    paused: false,
    battleQuiet: true,
    quietState: null,
    backgroundBattle: false,
    backgroundPaused: false,
    previous: now,
    accumulator: 0,
    lastRender: 0,
    lastUI: 0,
    lastSceneDetails: 0,
    nextSave: 0,
    markerShownAt: now,
    finalBase: null,
    setupCount: null,
    setupFaction: null,
    setupDifficulty: 'normal',
    startingBattle: false,
    startNoticeTimer: undefined,
    deploymentCueTimer: undefined,
    networkOpeningLabel: '',
    openingPreview: null,
    pendingMatchAction: null,
    resultPresented: false,
    rewardToken: null,
    rewardIdentity: null,
    disconnectTimer: undefined,
    saveDB: null,
    savedSolo: false,
    saveBusy: false,
    replayReturn: null,
    ...viewState({ x: model.WIDTH / 2, y: model.HEIGHT / 2 }),
    ...gestureState(),
    ...orderState(),
    ...signalState(),
    ...badgeState(),
    ...drawingState(),
    ...hudState(),
  };
}
