import type { AccessTicket } from '../../page/handles/sessionHandles';
import { setRoomMode } from '../../page/roomMode';
import { writeReadout } from '../../page/writeChanges';
import type { Packet } from '../../records/orderPackets';
import { reasonOf } from '../../rules/reasonOf';
import { BATTLE_CLOSED, NEXT_BATTLE, REPLACED } from '../closeCodes';
import { takePacket } from './battleMessages';
import type { BattleSocket } from './battleSocket';
import { startBattleTimers } from './battleTimers';
import { CROWDED } from './commandQueue';
import { startDrill } from './drillEntry';
import { reportPresence } from './presenceReports';
import { statusOf } from './serviceRequests';
import {
  diagnose,
  isAway,
  isWorldBattle,
  report,
  restLine,
  ring,
  silence,
  tell,
  transmit,
  type WorldSession,
} from './worldSession';

/** ms in which the battle has to greet the page. */
const WELCOME = 12_000;
/** ms without a word after which the line counts as broken, and how often that is looked at. */
const SILENCE = 20_000;
const WATCH = 2000;
/** ms after which a page that comes back no longer trusts its line. */
const STALE = 12_000;
/** ms before the first attempt to come back; each failure adds as much again, up to the longest. */
const RETRY = 1500;
const LONGEST_RETRY = 10_000;

/** A page closes its line with this code to get the whole battle anew. */
const REFRESH = 4000;

/** What the end of a line means to the player. */
interface LineEnd {
  /** Over the map, and beside the connection. */
  panel: string;
  line: string;
  /** ms after which the page comes back by itself; null where it must not. */
  retry: number | null;
}

const LOST: LineEnd = {
  panel: '连接中断。检查 Wi-Fi / 移动网络，确认服务器运行；正在自动重连。',
  line: '连接中断，正在恢复',
  retry: RETRY,
};

/** By the code with which the server closes it. */
const LINE_ENDS: ReadonlyMap<number, LineEnd> = new Map([
  [BATTLE_CLOSED, { panel: '战局已关闭，请返回大厅。', line: '战局已关闭', retry: null }],
  [
    REPLACED,
    { panel: '战局已在另一个窗口中继续。点“重试连接”可在此窗口接着打。', line: '连接已断开', retry: null },
  ],
  // The server has refused this page.
  [1008, { panel: '服务器断开了连接。点“重试连接”可回到战局。', line: '连接已断开', retry: null }],
  [NEXT_BATTLE, { panel: '房间开始了新的一局，正在进入。', line: '房间开始了新的一局', retry: 0 }],
]);

const FINAL_STATUS: readonly unknown[] = [403, 404, 409];

/** Asks for a ticket and goes in. Fails with the service's refusal. */
export async function joinRoom(session: WorldSession, room: string, spectator = false): Promise<void> {
  if (isAway(session)) return;
  const epoch = ++session.connectEpoch;
  const way = spectator ? 'spectate' : 'battle';
  const url = `/api/lobby/rooms/${encodeURIComponent(room)}/${way}`;
  const answer = await session.request(url, { method: 'POST', data: {} });
  if (isAway(session) || session.connectEpoch !== epoch) return;
  await connect(session, { ...(answer as AccessTicket), room });
}

/** Goes into the battle that the ticket is for. Throws when it leads nowhere. */
export function connect(session: WorldSession, ticket: AccessTicket): void | Promise<void> {
  if (isAway(session)) return;
  if (ticket.local) return startDrill(session, ticket);
  const { commands, clock, traffic, chat } = session;
  silence(session, 'reconnect');
  restLine(session);
  commands.reconnect(session.access?.room === ticket.room);
  session.ready = false;
  session.retries = true;
  session.socket?.drop();
  session.socket = null;
  session.access = ticket;
  session.suspendedDrill = null;
  setRoomMode('world');
  reportPresence();
  startBattleTimers(session);
  traffic.follow(ticket.room);
  chat.follow(ticket.room);
  openLine(session, ticket);
  diagnose(session, 'connect', ticket.spectator ? 'observer' : 'player');
  session.roundTrip = 0;
  session.lastMessage = clock.now();
}

function openLine(session: WorldSession, ticket: AccessTicket): void {
  const { clock, openSocket } = session;
  const socket: BattleSocket = openSocket(ticket, {
    heard(bytes) {
      session.lastMessage = clock.now();
      session.traffic.received(bytes);
    },
    packet: (packet) => take(session, socket, packet),
    damaged(error) {
      diagnose(session, 'decode', reasonOf(error));
      refresh(session, socket, '同步数据不完整，正在重新获取当前战局。');
    },
    failed: () => report(session, '服务器连接失败'),
    closed: (code, reason) => onClosed(session, code, reason),
  });
  session.socket = socket;
  ring(
    session,
    'welcome',
    clock.after(WELCOME, () => refresh(session, socket, '服务器未完成连接，正在重新获取当前战局。')),
  );
  ring(
    session,
    'watchdog',
    clock.every(WATCH, () => {
      const isSilent = clock.now() - session.lastMessage > SILENCE;
      if (session.ready && !session.isHidden() && isSilent) {
        refresh(session, socket, '战局同步中断，正在恢复连接。');
      }
    }),
  );
}

function take(session: WorldSession, socket: BattleSocket, packet: Packet): void {
  try {
    takePacket(session, packet);
  } catch (error) {
    if (packet.type !== 'battle.snapshot' && packet.type !== 'battle.frame') throw error;
    console.error(error);
    diagnose(session, `apply-${packet.type}`, reasonOf(error));
    refresh(session, socket, '战局数据应用失败，正在重新获取当前战局。');
  }
}

/** Gets the whole battle anew, by way of another connection. */
function refresh(session: WorldSession, socket: BattleSocket, text: string): void {
  if (session.disposed || session.socket !== socket) return;
  diagnose(session, 'refresh', text);
  session.ready = false;
  session.bridge.disconnected();
  tell(session, text);
  socket.close(REFRESH, 'Refresh battle snapshot');
}

function onClosed(session: WorldSession, code: number, reason: string): void {
  if (session.disposed) return;
  session.socket = null;
  session.ready = false;
  restLine(session);
  writeReadout('serverLatency', '联机断开');
  diagnose(session, 'close', `${code} ${reason}`);
  const { panel, line, retry } = LINE_ENDS.get(code) ?? LOST;
  session.retries = retry !== null;
  if (code === BATTLE_CLOSED) session.address.clear();
  // It has the room of the last one, but none of its orders: a late surrender would end it at once.
  if (code === NEXT_BATTLE) session.commands.forget();
  session.bridge.disconnected();
  tell(session, panel);
  if (retry !== null) recoverAfter(session, retry);
  report(session, line);
}

/** Whether a ticket that was refused will not be given later either. */
export function isFinal(error: unknown): boolean {
  return FINAL_STATUS.includes(statusOf(error));
}

function recoverAfter(session: WorldSession, delay: number): void {
  ring(
    session,
    'reconnect',
    session.clock.after(delay, () => void recover(session)),
  );
}

/** Comes back into the battle that the connection was lost to. */
async function recover(session: WorldSession): Promise<void> {
  const { access } = session;
  if (isAway(session) || !access || session.recovering) return;
  session.recovering = true;
  const { room } = access;
  const epoch = session.connectEpoch + 1;
  session.attempts++;
  tell(session, `正在重连（第${session.attempts}次）。请检查网络和服务器；未确认指令会在序号校验后重发。`);
  const isCurrent = () => session.connectEpoch === epoch;
  try {
    await joinRoom(session, room, access.spectator);
  } catch (error) {
    if (!session.disposed && session.access?.room === room && isCurrent()) {
      session.retries = !isFinal(error);
      tell(session, `${reasonOf(error)}。请检查网络，或返回大厅查看房间状态。`);
      if (session.retries) recoverAfter(session, Math.min(LONGEST_RETRY, RETRY * session.attempts));
    }
  } finally {
    session.recovering = false;
    const isLeftAlone = !isCurrent() && session.retries && !session.socket;
    if (isLeftAlone && session.access?.room === room && !isAway(session)) wakeConnection(session);
  }
}

/** The network is back, or the page: the line may have broken without anybody having noticed. */
export function wakeConnection(session: WorldSession): void {
  const { access, socket, clock, ready, retries, lastMessage } = session;
  if (session.disposed || !isWorldBattle(access) || session.isHidden() || !retries) return;
  if (!socket || socket.isEnding()) {
    silence(session, 'reconnect');
    void recover(session);
  } else if (socket.isOpen()) {
    if (clock.now() - lastMessage > STALE) socket.close(REFRESH, 'Resume battle snapshot');
    else if (ready && socket.buffered() < CROWDED)
      transmit(session, { type: 'battle.ping', at: clock.now() });
  }
}

/** The player wants it, whatever stood against it before. */
export function retryNow(session: WorldSession): void {
  silence(session, 'reconnect');
  session.attempts = 0;
  void recover(session);
}
