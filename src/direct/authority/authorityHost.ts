/*
 * Runs a battle for the players of a direct room, with one Host record as the state that all
 * functions here share. Starting checks the room, then sets up the transport and the session;
 * players join after that, and a prepared battle also waits for activation. Commands pass the
 * checks here on their way to the session, and its packets come back through send to the
 * transport. A player whose line fails or who sends too many commands loses his seat, while the
 * battle goes on. Disposal is final.
 */
import type { BattleModel } from '../../battle/battleModel';
import type { BattlePacket } from '../../network/wire/battlePackets';
import { byteLength } from '../../network/wire/wireText';
import type { BattleState, NetworkHeader } from '../../records/battleTypes';
import { ownEntry, recordOf } from '../../rules/outsideRecord';
import type { DirectRoom, PersonalAppearance, SaveHeader } from '../directRoom';
import { type DirectRules, MAX_COMMAND } from '../directRules';
import type { CreateBattle } from './battleSession';
import { type CheckedRoom, checkRoom } from './roomChecks';
import {
  createTransport,
  type PacketMessage,
  type SeatTransport,
  type SendFault,
  type WireCodec,
} from './seatTransport';
import type { BattleSession, DirectCheckpoint, SeatCommand, SessionContext, SessionOptions } from './session';

/** The battle that a host is asked to run. */
export interface AuthorityRoom extends DirectRoom {
  /**
   * By player id. They are applied to a new battle only; a saved one is restored as it is.
   */
  appearances?: Record<string, PersonalAppearance | undefined>;
  /** A saved battle to go on with. */
  resume?: DirectCheckpoint | null;
  saveHeader?: SaveHeader;
}

export type SeatFault = SendFault | 'command-rate-exceeded';

/** The ways of a host to the players' devices. */
export interface AuthorityIo {
  /** Differences in place of values, in the frames of distant players. */
  losslessRows: boolean;
  /** Poses only every other frame. */
  sparsePoses: boolean;
  /**
   * If this throws, the player whom the message was for is given up, and the others play on.
   */
  send(message: PacketMessage): void;
  started(rules: DirectRules): void;
  finished(): void;
  /** The host has given a player up. */
  disconnected(player: string, reason: SeatFault): void;
}

/** What a page asks of the battle that it hosts. Whatever can't be done throws its reason. */
export interface Authority {
  /** Prepared, the battle stands at its opening until it is activated. */
  start(room: unknown, prepareOpening?: boolean, localFramesPlayer?: string): void;
  activate(): void;
  join(player: string): void;
  command(player: string, text: unknown): void;
  delivered(id: number): void;
  leave(player: string): void;
  /**
   * Null before the battle is active and after disposal.
   */
  checkpoint(): DirectCheckpoint | null;
  dispose(): void;
}

/** What is kept of a player while he is there. */
interface Seat {
  /** The opening that his page shows, if nothing but its progress has to follow. */
  opening: NetworkHeader | null;
  /** He has brought his units. */
  configured: boolean;
  /** His commands in the second that began then. */
  since: number;
  commands: number;
}

/**
 * Battle and transport are null both before the start and after disposal; the disposed flag tells
 * the two apart.
 */
interface Host {
  readonly model: BattleModel;
  readonly createSession: CreateBattle;
  readonly wire: WireCodec;
  readonly identity: DirectRules;
  readonly io: AuthorityIo;
  battle: BattleSession | null;
  transport: SeatTransport | null;
  members: string[];
  /** In the order in which they came. */
  readonly online: Map<string, Seat>;
  disposed: boolean;
  preparing: boolean;
  /** ms; null until then. */
  activatedAt: number | null;
}

/**
 * The thirty-first command within one RATE_TIME costs a player his seat.
 */
const MOST_COMMANDS = 30;
const RATE_TIME = 1000;

/** Runs one battle for the players of a direct room. It knows neither threads nor connections. */
export function createAuthority(
  model: BattleModel,
  createSession: CreateBattle,
  wire: WireCodec,
  identity: DirectRules,
  io: AuthorityIo,
): Authority {
  const host: Host = {
    model,
    createSession,
    wire,
    identity,
    io,
    battle: null,
    transport: null,
    members: [],
    online: new Map(),
    disposed: false,
    preparing: false,
    activatedAt: null,
  };
  return {
    start: (room, prepareOpening = false, localPlayer) => start(host, room, prepareOpening, localPlayer),
    activate: () => activate(host),
    join: (player) => join(host, player),
    command: (player, text) => command(host, player, text),
    // A receipt may still come in after disposal. It is ignored then, where the other calls throw.
    delivered: (id) => host.transport?.delivered(id),
    leave(player) {
      battleOf(host);
      removeSeat(host, player);
    },
    checkpoint: () => (isActive(host) ? (host.battle?.checkpoint() ?? null) : null),
    dispose: () => dispose(host),
  };
}

/**
 * All checks come before the first change to the host, so a refused room leaves nothing behind and
 * another may follow.
 */
function start(host: Host, value: unknown, prepareOpening: boolean, localPlayer?: string): void {
  if (host.disposed || host.battle) throw new Error('Direct authority already started or disposed');
  const { io, identity } = host;
  const checked = checkRoom(value as Partial<DirectRoom>, identity);
  const room = value as AuthorityRoom;
  if (localPlayer !== undefined && localPlayer !== checked.roster[0].player) {
    throw new Error('Invalid direct local display seat');
  }
  const [x, y, z, heading] = host.model.network.frameKeys;
  // Sparse poses count on these four being the first frame columns, in this order. Any other
  // layout stops the start here.
  if (io.sparsePoses && [x, y, z, heading].join() !== 'x,y,z,heading') {
    throw new Error('Direct pose columns need review');
  }
  host.preparing = prepareOpening;
  host.members = checked.roster.map(({ player }) => player);
  host.transport = createTransport({
    wire: host.wire,
    losslessRows: io.losslessRows,
    sparsePoses: io.sparsePoses,
    localPlayer: localPlayer ?? null,
    post: (message) => io.send(message),
  });
  // Members and transport have to be in place by now: the session's context takes the members as
  // they are, and send drops every packet while there is no transport.
  createBattle(host, room, checked);
  // This empties the field in the caller's own object, so the room no longer keeps the saved
  // battle in memory.
  room.resume = null;
  io.started(identity);
}

function createBattle(host: Host, room: AuthorityRoom, checked: CheckedRoom): void {
  const { model } = host;
  const { resume, appearances } = room;
  let s: BattleState | null = null;
  // Takes the place of the model's own start: it restores the saved battle if there is one, and
  // keeps hold of the state so that looks can be applied to it below.
  const begin: BattleModel['network']['start'] = (...battle) => {
    s = resume ? model.restoreCheckpoint(resume.model) : model.network.start(...battle);
    return s;
  };
  // With neither a saved battle nor looks, the session gets the model itself and not a copy.
  const isWatched = resume != null || appearances !== undefined;
  const ownModel = isWatched ? { ...model, network: { ...model.network, start: begin } } : model;
  host.battle = host.createSession(ownModel, contextOf(host, checked), optionsOf(host, resume));
  if (resume || !s) return;
  for (const { player, team } of checked.roster) {
    const looks = ownEntry(appearances, player);
    if (!looks) continue;
    const { paint, roster, factionIcon } = looks;
    model.applyPersonal(s, team, player, { paint, roster, factionIcon }, true);
  }
}

function contextOf(host: Host, { id, seed, settings, roster }: CheckedRoom): SessionContext {
  const { identity, online, members, io } = host;
  return {
    roomId: id,
    members,
    metadata: { version: identity.version, seed, settings, roster },
    players: () => [...online.keys()],
    sendTo: (player, packet) => send(host, player, packet),
    broadcast(packet) {
      // Goes through a copy of the names, because a send that fails takes its player out of the
      // map during the loop.
      for (const player of [...online.keys()]) send(host, player, packet);
    },
    finished: () => io.finished(),
    isBehind: (player) => host.transport?.isBehind(player) === true,
  };
}

function optionsOf(host: Host, resume: AuthorityRoom['resume']): SessionOptions {
  if (!host.preparing) return { resume };
  return {
    resume,
    // Battle time stands at 0 until activation. Activated at 5000 ms, the clock shows 200 at 5200
    // ms.
    now: () => (host.activatedAt === null ? 0 : performance.now() - host.activatedAt),
    directOpening: (player) => host.online.get(player)?.opening,
  };
}

/**
 * An unprepared battle is active as soon as it exists; a prepared one needs its activation as
 * well.
 */
function isActive({ battle, preparing, activatedAt }: Host): boolean {
  return battle !== null && (!preparing || activatedAt !== null);
}

function battleOf({ battle }: Host): BattleSession {
  if (!battle) throw new Error('No active direct authority');
  return battle;
}

/** Everybody sees the opening: from now on time passes. */
function activate(host: Host): void {
  battleOf(host);
  const isReady = host.preparing && host.activatedAt === null;
  // Whoever joined and left again counts as missing, so everybody has to be there at this moment.
  if (!isReady || !host.members.every((player) => host.online.has(player))) {
    throw new Error('Direct opening is not prepared');
  }
  host.activatedAt = performance.now();
}

function join(host: Host, player: string): void {
  const battle = battleOf(host);
  if (!host.members.includes(player)) throw new Error('Not an authenticated seat');
  if (host.online.has(player)) throw new Error('Seat already connected');
  // The seat has to exist before the session hears of the player, or send would drop the packets
  // that greet him. A start at minus infinity makes his first command open a new second.
  host.online.set(player, { opening: null, configured: false, since: Number.NEGATIVE_INFINITY, commands: 0 });
  try {
    battle.onJoin(player);
  } catch (error) {
    // A failed join leaves no seat behind, so the player can try again.
    removeSeat(host, player);
    throw error;
  }
}

function removeSeat(host: Host, player: string, reason?: SeatFault): void {
  // The seat goes first: whatever the session sends while it handles the leaving no longer reaches
  // this player, and a second removal ends here.
  if (!host.online.delete(player)) return;
  host.transport?.forget(player);
  host.battle?.onLeave(player);
  // Without a reason he went by himself or never got in, and the page isn't told.
  if (reason) host.io.disconnected(player, reason);
}

function send(host: Host, player: string, packet: BattlePacket): void {
  const seat = host.online.get(player);
  if (!seat || !host.transport) return;
  const isProgress = packet.type === 'battle.frame' || packet.type === 'battle.opening';
  // Progress is dropped before activation, not kept for later; snapshots and other packets go
  // through.
  if (isProgress && !isActive(host)) return;
  if (host.preparing && packet.type === 'battle.snapshot') {
    const { elapsed, phase, networkOpening, network } = packet.state;
    const isOpening = elapsed === 0 && phase === 'running' && networkOpening;
    // Only a snapshot from the very start of a running battle counts as an opening. Any later one
    // clears it, so that the session no longer relies on it.
    seat.opening = isOpening ? { ...network } : null;
  }
  const fault = host.transport.send(player, packet);
  if (fault) removeSeat(host, player, fault);
}

function command(host: Host, player: string, text: unknown): void {
  const battle = battleOf(host);
  const seat = host.online.get(player);
  if (!seat) throw new Error('Seat disconnected');
  // UTF-8 never has fewer bytes than the string has characters, so the cheap test of the length
  // comes first and spares counting the bytes of huge texts.
  const fits = typeof text === 'string' && text.length <= MAX_COMMAND && byteLength(text) <= MAX_COMMAND;
  if (!fits) throw new Error('Direct command limit');
  // Counted before parsing, so pings and malformed texts use up the allowance too.
  if (!countCommand(seat)) {
    removeSeat(host, player, 'command-rate-exceeded');
    throw new Error('Direct command rate exceeded');
  }
  const packet = recordOf(JSON.parse(text));
  if (typeof packet?.type !== 'string') throw new Error('Invalid direct command');
  const isPing = packet.type === 'battle.ping';
  if (!isPing && !isActive(host)) throw new Error('Direct displays are not prepared');
  // It was on its way when the battle ended. An error would close the room before everybody has seen the result.
  if (!isPing && battle.getResult()) return;
  if (host.preparing && packet.type === 'battle.deploy' && packet.personal && !seat.configured) {
    seat.configured = true;
    // His units look different now: he has to see the whole battle once more.
    seat.opening = null;
  }
  battle.onCommand(player, packet as SeatCommand);
}

/**
 * The second begins with a command, not with the clock: after one at 0 ms, thirty fit in up to 999
 * ms, and one at 1000 ms starts again from one.
 */
function countCommand(seat: Seat): boolean {
  const now = performance.now();
  if (now - seat.since >= RATE_TIME) {
    seat.since = now;
    seat.commands = 0;
  }
  return ++seat.commands <= MOST_COMMANDS;
}

function dispose(host: Host): void {
  if (host.disposed) return;
  // Set before the battle is disposed of, so that a second call in the meantime returns at once.
  host.disposed = true;
  host.battle?.dispose();
  host.transport?.clear();
  host.battle = null;
  host.transport = null;
  host.members = [];
  host.online.clear();
}
