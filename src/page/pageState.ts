import type { IDBPDatabase } from 'idb';
import type { BattleModel } from '../battle/battleModel';
import type { QuickDefense } from '../map/orders/quickDefense';
import type { OrderPlacement } from '../map/placement/orderPlacement';
import type { TerminalAccount } from '../profile/account/terminalAccount';
import type { BattleState, FactionId } from '../records/battleTypes';
import type { Terrain } from '../rules/battlefield/terrainModule';
import type { FramePump } from '../session/frame/framePump';
import type { Telemetry } from '../session/frame/telemetry';
import type { Scheduler } from '../session/hosting/scheduler';
import type { PendingMatchAction } from '../session/matchActions';
import type { OpeningPreview } from '../session/openingPreview';
import type { PresentationModule } from '../session/presentationModule';
import type { SceneArt } from '../session/sceneArt';
import type { Camera } from '../view/camera/camera';
import type { Director } from '../view/camera/cameraDirector';
import type { HistoryUIHandle } from './handles/historyHandles';
import type { ControlsHandle, DebriefHandle, SetupHandle, TacticalUIHandle } from './handles/panelHandles';
import type { SceneHandle, SoundHandle } from './handles/sceneHandles';
import type { NetworkMotion, NetworkSessionApi } from './handles/sessionHandles';
import type { RenderOptions } from './renderOptions';
import { type BadgeState, badgeState } from './state/badgeState';
import { type DrawingState, drawingState } from './state/drawingState';
import { type GestureState, gestureState } from './state/gestureState';
import { type HudState, hudState } from './state/hudState';
import { type OrderState, orderState } from './state/orderState';
import type { ReplayReturn } from './state/replayReturn';
import { type SignalState, signalState } from './state/signalState';
import { type ViewState, viewState } from './state/viewState';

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
