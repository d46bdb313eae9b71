import type { Alarm, Clock } from '../network/world/clock';
import type { requestJSON } from '../network/world/serviceRequests';
import type { TextStorage } from '../page/deviceStorage';
import type {
  DirectProvider,
  DirectProviderState,
  DrillName,
  LobbyOptions,
} from '../page/handles/lobbyHandles';
import type { ChatMessage, DirectCard, LobbyState, SeatPlace } from './lobbyTypes';

/** One lobby in a page, which may hold several. */
export interface Lobby extends SessionState, RoomListState, ChatState, DirectSide {
  readonly options: LobbyOptions & Questions;
  readonly surroundings: Surroundings;
  readonly display: LobbyDisplay;
  readonly voice: TeamVoiceControls;
  suspended: boolean;
  disposed: boolean;
}

/** What the page lends to the lobby, or a test. */
export interface Surroundings {
  clock: Clock;
  request: typeof requestJSON;
  isHidden(): boolean;
  storage: TextStorage;
}

/** How the page is asked; without an answer the lobby is in sight and no battle runs. */
export type Questions = Required<
  Pick<LobbyOptions, 'apiBase' | 'online' | 'isVisible' | 'isDirectVisible' | 'isBattleActive' | 'hasHosted'>
>;

/** What the player sees of the lobby. It reads the record when it paints. */
export interface LobbyDisplay {
  notice(text: string): void;
  rooms(): void;
  /** The side of direct rooms, and everything that depends on the chosen source. */
  direct(): void;
  chat(messages: readonly ChatMessage[]): void;
  forgetChat(): void;
  /** What is heard in the lobby itself is silent during a battle. */
  voiceOutput(): void;
  /** Whatever waits for the player's finger or voice is given up. */
  rest(): void;
  dispose(): void;
}

export interface TeamVoiceControls {
  readonly running: boolean;
  listen(): Promise<void>;
  /** Paints the microphone's button, which other voices use as well. */
  paint(): void;
  stop(): void;
  dispose(): void;
}

interface SessionState {
  /** As it is painted; while an action is under way it shows what the player expects. */
  state: LobbyState | null;
  confirmedState: LobbyState | null;
  /** Where the page begins that is shown; empty for the first. */
  cursor: string;
  loading: Promise<boolean | undefined> | null;
  /** Grows with whatever makes older answers about rooms worthless. */
  refreshEpoch: number;
  /** An action runs. */
  busy: boolean;
  /** The seat that the player asked for, and the one that the service doesn't know of yet. */
  seatIntent: SeatPlace | null;
  seatPending: SeatPlace | null;
  seatRunning: boolean;
  worldConnection: WorldConnection;
  connectionNotice: boolean;
  /** ms of the clock before which a missing home room isn't asked for again. */
  repairAfter: number;
  renewingSession: Promise<LobbyState | null> | null;
  initialized: Promise<void> | null;
  initializationFailed: boolean;
  deploymentChain: Promise<unknown>;
  pollTimer: Alarm | null;
  chatTimer: Alarm | null;
}

export type WorldConnection = 'pending' | 'closed' | 'ready' | 'missing' | 'failed';

interface RoomListState {
  /** Room → the seat that the player has picked there; one at most. */
  readonly selection: Map<string, number>;
  readonly latencies: Map<string, Latency>;
  readonly measuring: Set<string>;
  probeIndex: number;
  roomOrder: string[];
  readonly roomRanks: Map<string, number>;
  recentRooms: string[];
  /** Each battle is handed to the page once. */
  openedRoom: string;
  observedRoom: string;
  retainedDrill: DrillName | null;
  country: string;
  /** A finger is on a button, which therefore stays where it is. */
  pressing: boolean;
  deferredRender: { next: LobbyState; preview: boolean; epoch: number } | null;
  directDeferred: boolean;
}

export interface Latency {
  ms: number;
  /** "worker" for the way to the battle itself. */
  kind: string;
  /** ms of the clock. */
  at: number;
}

interface ChatState {
  chatRoom: string | null;
  chatRooms: string[];
  readonly chatCursors: Map<string, number>;
  chatEpoch: number;
  chatLoading: boolean;
  /** The voices of others are switched off. */
  muted: boolean;
  inBattle: boolean;
}

interface DirectSide {
  directProvider: DirectProvider | null;
  unsubscribeDirect: (() => void) | null;
  directState: Partial<DirectProviderState>;
  /** The player's own room among them, checked. */
  directOwn: DirectCard | null;
  directSelected: boolean;
  worldSelected: boolean;
  directBusy: boolean;
  moreConnections: boolean;
  sourceGeneration: number;
  sourceEpoch: number;
  /** ms of the clock; 0 when no attempt to come back runs. */
  reconnectUntil: number;
  reconnectToken: number;
  advert: Advert | null;
  publicRooms: DirectCard[];
  listingBusy: boolean;
  joining: boolean;
}

/** The player's own device, offered to everybody. */
export interface Advert {
  code: string;
  offer: string;
  seats: string;
  /** ms of the clock. */
  until: number;
}

/** `connect` makes what the player sees of it. */
export function createLobby(
  options: LobbyOptions,
  surroundings: Surroundings,
  voice: TeamVoiceControls,
  connect: (lobby: Lobby) => LobbyDisplay,
): Lobby {
  const { online = true, isVisible = () => true } = options;
  const lobby: Lobby = {
    options: {
      ...options,
      online,
      isVisible,
      apiBase: options.apiBase ?? '/api/lobby',
      isDirectVisible: options.isDirectVisible ?? isVisible,
      isBattleActive: options.isBattleActive ?? (() => false),
      hasHosted: options.hasHosted ?? (() => false),
    },
    surroundings,
    get display() {
      return display;
    },
    voice,
    suspended: false,
    disposed: false,
    state: null,
    confirmedState: null,
    cursor: '',
    loading: null,
    refreshEpoch: 0,
    busy: false,
    seatIntent: null,
    seatPending: null,
    seatRunning: false,
    worldConnection: online ? 'pending' : 'closed',
    connectionNotice: false,
    repairAfter: 0,
    renewingSession: null,
    initialized: null,
    initializationFailed: false,
    deploymentChain: Promise.resolve(),
    pollTimer: null,
    chatTimer: null,
    selection: new Map(),
    latencies: new Map(),
    measuring: new Set(),
    probeIndex: 0,
    roomOrder: [],
    roomRanks: new Map(),
    recentRooms: [],
    openedRoom: '',
    observedRoom: '',
    retainedDrill: null,
    country: 'all',
    pressing: false,
    deferredRender: null,
    directDeferred: false,
    chatRoom: null,
    chatRooms: [],
    chatCursors: new Map(),
    chatEpoch: 0,
    chatLoading: false,
    muted: false,
    inBattle: false,
    directProvider: null,
    unsubscribeDirect: null,
    directState: {},
    directOwn: null,
    directSelected: false,
    worldSelected: true,
    directBusy: false,
    moreConnections: false,
    sourceGeneration: 0,
    sourceEpoch: 0,
    reconnectUntil: 0,
    reconnectToken: 0,
    advert: null,
    publicRooms: [],
    listingBusy: false,
    joining: false,
  };
  const display = connect(lobby);
  return lobby;
}

/** Nobody looks at it now, or it is gone: nothing is painted and nothing is asked. */
export function isResting({ disposed, suspended, surroundings }: Lobby): boolean {
  return disposed || suspended || surroundings.isHidden();
}
