import type { DirectProvider, LobbyHandle, LobbyOptions } from '../../page/handles/lobbyHandles';
import type { AccessTicket, ConnectionEvent } from '../../page/handles/sessionHandles';
import type { GameBridge } from '../gameBridge';
import type { BattleSocket, OpenSocket } from './battleSocket';
import type { Alarm, Clock } from './clock';
import { type CommandQueue, createCommandQueue } from './commandQueue';
import { type LobbyFrame, reportInDialog } from './lobbyDialog';
import type { requestJSON } from './serviceRequests';
import { createTrafficMeter, type TrafficMeter } from './trafficMeter';

/** What lies around a session: the page's own, or what a test puts there. */
export interface Surroundings {
  clock: Clock;
  request: typeof requestJSON;
  openSocket: OpenSocket;
  isHidden(): boolean;
  panel: RecoveryPanel;
  chat: BattleChat;
  dialog: LobbyFrame;
  /** Which battle the page's address names. */
  address: RoomAddress;
}

/** Says over the map why a battle stands still. */
export interface RecoveryPanel {
  /** False when the player wants to see no such thing. */
  show(text: string): boolean;
  hide(): void;
}

/** What the players of a battle write to each other. */
export interface BattleChat {
  /** Null: there is no battle with others. */
  follow(room: string | null): void;
  refresh(): void;
}

export interface RoomAddress {
  write(room: string, spectator: boolean): void;
  clear(): void;
}

/** The page's way to battles on the world server. There is one for the life of the page. */
export interface WorldSession extends Surroundings {
  readonly bridge: GameBridge;
  readonly commands: CommandQueue;
  readonly traffic: TrafficMeter;
  readonly diagnostics: ConnectionEvent[];

  access: AccessTicket | null;
  /** A drill that was left while the page is away or its player in the lobby. */
  suspendedDrill: AccessTicket | null;
  socket: BattleSocket | null;
  /** The battle has said where commands go on, and nothing has failed since. */
  ready: boolean;
  /** The players still choose their first targets. */
  choosing: boolean;
  /** ms of the clock. */
  lastMessage: number;
  /** ms. */
  roundTrip: number;

  /** Attempts to come back since the last success. */
  attempts: number;
  /** Whether the page may come back by itself. */
  retries: boolean;
  recovering: boolean;
  /** Grow with every new attempt: what belongs to an older one is dropped. */
  connectEpoch: number;
  entryEpoch: number;
  background: boolean;
  disposed: boolean;

  lobby: LobbyHandle | null;
  /** What the lobby may do with the page. */
  lobbyOptions: LobbyOptions | null;
  /** While it is being built, and then for good. */
  loading: Promise<LobbyHandle> | null;
  direct: DirectProvider | null;
  /** Ends the wait for a lobby that direct play brings along. */
  directArrived: (() => void) | null;
  /** End the likeness of buttons to those of the lobby. */
  readonly mirrors: (() => void)[];
  /** The player's own room is starting. */
  homeStart: Promise<void> | null;
  /** A battle runs, as far as the lobby is concerned. */
  localActive: boolean;
  readonly alarms: Record<AlarmName, Alarm | null>;
}

type AlarmName = 'welcome' | 'watchdog' | 'ping' | 'reconnect' | 'chat' | 'traffic' | 'deployment';

const MOST_EVENTS = 24;

export function createWorldSession(bridge: GameBridge, surroundings: Surroundings): WorldSession {
  const { clock } = surroundings;
  const line = {
    isOpen: () => session.ready && session.socket?.isOpen() === true,
    buffered: () => session.socket?.buffered() ?? 0,
    write: (command: object) => transmit(session, command),
  };
  const session: WorldSession = {
    ...surroundings,
    bridge,
    commands: createCommandQueue(line, clock),
    traffic: createTrafficMeter(clock),
    diagnostics: [],
    access: null,
    suspendedDrill: null,
    socket: null,
    ready: false,
    choosing: false,
    lastMessage: 0,
    roundTrip: 0,
    attempts: 0,
    retries: true,
    recovering: false,
    connectEpoch: 0,
    entryEpoch: 0,
    background: false,
    disposed: false,
    lobby: null,
    lobbyOptions: null,
    loading: null,
    direct: null,
    directArrived: null,
    mirrors: [],
    homeStart: null,
    localActive: false,
    alarms: {
      welcome: null,
      watchdog: null,
      ping: null,
      reconnect: null,
      chat: null,
      traffic: null,
      deployment: null,
    },
  };
  return session;
}

/** Tells the player what becomes of his way to others. */
export function report(session: WorldSession, text: string, isConnection = false): void {
  session.bridge.status('联机', text);
  if (session.dialog.isOpen()) reportInDialog(session.dialog, session.lobby, text, isConnection);
}

/** Says over the map why the battle stands still. Whoever has closed that panel gets its news as short lines. */
export function tell(session: WorldSession, text: string): void {
  if (session.panel.show(text)) return;
  report(session, session.retries ? '正在重新连接' : '连接已关闭');
}

export function diagnose(session: WorldSession, kind: string, detail: string): void {
  const { diagnostics, attempts } = session;
  diagnostics.push({ kind, detail, at: Date.now(), attempt: attempts });
  if (diagnostics.length > MOST_EVENTS) diagnostics.shift();
}

export function transmit({ socket, traffic }: WorldSession, packet: object): void {
  const text = JSON.stringify(packet);
  socket?.send(text);
  traffic.sent(text);
}

/** Nobody would see what comes, or it is over for good. */
export function isAway({ disposed, background, isHidden }: WorldSession): boolean {
  return disposed || background || isHidden();
}

/** A battle on the world server, in contrast to a drill of the page's own. */
export function isWorldBattle(access: AccessTicket | null): access is AccessTicket {
  return access !== null && !access.local;
}

export function ring(session: WorldSession, name: AlarmName, alarm: Alarm): void {
  session.alarms[name]?.stop();
  session.alarms[name] = alarm;
}

export function silence({ alarms }: WorldSession, ...names: AlarmName[]): void {
  for (const name of names) {
    alarms[name]?.stop();
    alarms[name] = null;
  }
}

/** The line is no longer watched, and no command leaves. */
export function restLine(session: WorldSession): void {
  silence(session, 'welcome', 'watchdog', 'ping');
  session.commands.hold();
}
